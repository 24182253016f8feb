#pragma once
#include "app/start.h"
#include "core/clock.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "features/chat/player_chat_service.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "net/mqtt.h"
#include "net/token_store.h"
#include "storage/game_db.h"
#include "ui/app_link.h"
#include "ui/scene_navigator.h"

namespace velmora {

// The game on a device, with somebody before it. The clock is held, so that waiting costs nothing.
struct Phone {
  Player player{0.5f};
  std::string settings;  // names the server

  void open() { startGame(settings); }
  // As when the player swipes the game away; what the device keeps stays.
  void close() {
    Stage::get().quit();
    MessagePipe::DestroyMessagePipe();
    Tweens::killAll();
    Stage::get().destroyEverything();
    Stage::get().pause(false);
    SceneNavigator::ClearStack();
    appLink = {};
    LocalPlayer::ResetInstance();
    Network::SetJwtToken("", "");
    player.settle();
    GameDB::GetInstance().CloseDb();
  }

  // Something else is on the device's screen meanwhile.
  void leaveFor(double seconds) {
    Stage::get().pause(true);
    Clock::advance(seconds);
    Stage::get().pause(false);
    player.step();
  }

  void press(std::string_view what) {
    player.tap(what);
    player.settle();
  }
  void seeMainScreen() {
    player.stepUntil([] { return Stage::get().sceneName() == SceneNavigator::MainSceneName; },
                     "the main scene");
    player.settle();
    if (!player.sees("Referral Popup")) return;  // greets a new guest
    player.back();
    player.settle();
  }
  void signUp() {
    open();
    player.see("Play_As_Guest");
    player.settle();
    player.tap("Play_As_Guest");
    seeMainScreen();
  }
  // Until what has been sent to the player is there: a word to oneself comes after it.
  void getOnline() {
    struct Echo : Component {
      bool heard = false;
    };
    Node& node = Stage::get().root().add("Echo");
    auto& echo = node.add<Echo>();
    MessagePipe::StartListening(PushEventType::NEW_MESSAGE, {&echo, [](Echo& self) { self.heard = true; }});
    player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the real-time channel");
    PlayerChatService::SendChatMessage("echo", me().id);
    player.waitFor([&] { return echo.heard; }, "an echo");
    MessagePipe::StopListening(&echo);
    node.destroy();
    player.settle();  // what is shown has been fetched anew
  }
  LocalPlayer& me() const { return LocalPlayer::GetInstance(); }
};

}  // namespace velmora
