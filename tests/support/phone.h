#pragma once
#include "app/start.h"
#include "config/app_constants.h"
#include "core/clock.h"
#include "core/push_event_type.h"
#include "engine/player.h"
#include "engine/preferences.h"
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
#include "ui/tutorial_progress_file.h"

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
  // Closes the game and opens it again.
  virtual void restart() {
    close();
    open();
    seeMainScreen();
    player.step(1);  // a page listens from half a second on
    player.settle();
  }
  void comeBack() {
    restart();
    getOnline();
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
  void leave() {
    player.back();
    player.settle();
  }
  // What others bring about.
  void hear(std::string_view what) {
    player.waitFor([&] { return player.sees(what); }, "'" + std::string(what) + "'");
    player.settle();
  }
  void seeMainScreen() {
    player.stepUntil([] { return Stage::get().sceneName() == SceneNavigator::MainSceneName; },
                     "the main scene");
    player.settle();
    if (player.sees("Referral Popup")) leave();  // greets a new guest
  }
  void signUp() {
    open();
    player.see("Play_As_Guest");
    player.settle();
    player.tap("Play_As_Guest");
    seeMainScreen();
  }
  // On the form that makes a guest's account one's own.
  void fillInAccount(std::string_view name, std::string_view password = "secret7") {
    player.type("Username", name);
    player.type("Password", password);
    player.type("Repeat_Password", password);
  }
  // Nothing is explained any more, and the game doesn't ask how it is liked.
  void knowTheGame() {
    TutorialProgressFile::SetAll(true);
    Preferences::setText("rateUsData", R"({"shouldShow": false})");
    AppConstants::rateUsShouldShow = false;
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
  int coins() const { return me().coin->amount; }
};

}  // namespace velmora
