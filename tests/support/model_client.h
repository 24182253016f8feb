/*
 * Runs the game's model and network code against a local server and does by hand what the screens
 * would do. The constructor sets up folder, texts, settings and floors, then signs in; a test
 * starts a game, chooses a category, answers and submits. Requests are asynchronous: waitFor turns
 * frames until a callback has reported. Pushed events are queued in heard_ and applied between
 * those frames, except while a round is being sent.
 */
#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <functional>

#include "app/floors.h"
#include "core/cipher/payload_cipher.h"
#include "core/localization.h"
#include "core/main_thread.h"
#include "core/settings.h"
#include "engine/preferences.h"
#include "engine/stage.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "net/mqtt.h"
#include "net/token_store.h"
#include "storage/game_db.h"
#include "support/local_server.h"

namespace velmora {

// One run of the program without its screens, on the data folder `home`. What it leaves there the next run
// finds.
class ModelClient {
 public:
  ModelClient(const std::filesystem::path& home, const std::string& settings) {
    Files::setHome(home);
    Localization::textResource = [](std::string_view name) {
      return Files::read(SOURCE_DIR "/assets/" + std::string(name) + ".csv");
    };
    // The settings come before the paths, because the paths are set for the language that is
    // current at that moment.
    Settings::load(settings);
    AppConstants::Initialize();
    AppConstants::SetServer("international");
    AppConstants::SetPathsForLanguage(Localization::currentLanguage);
    connectFloors();
    signIn();
  }
  // The pipe goes first, since its listeners hold this object. The stage gets one more frame after
  // the destruction, while the database is still open. The data folder is left as it is, for the
  // next run.
  ~ModelClient() {
    MessagePipe::DestroyMessagePipe();
    Stage::get().destroyEverything();
    frame();
    GameDB::GetInstance().CloseDb();
    CurrentGameHolder::Game = nullptr;
    LocalPlayer::ResetInstance();
    Network::SetJwtToken("", "");
  }

  LocalPlayer& me() { return LocalPlayer::GetInstance(); }
  PvpGame& game() { return *CurrentGameHolder::Game; }

  // Sends the request and plays on until its answer is there. None when it failed.
  std::optional<Json> post(const std::string& path, const Form& form, const std::string& name) {
    return answerTo([&](Reply success, Reply failure) { request(path, form, name, success, failure); });
  }
  // Both callbacks share ownership of the results, because a late reply may still come after
  // waitFor has thrown and this call is gone.
  std::optional<Json> answerTo(const std::function<void(Reply, Reply)>& send) {
    auto answer = std::make_shared<std::optional<Json>>();
    auto failed = std::make_shared<bool>(false);
    send([answer](const Json& reply) { *answer = reply; }, [failed](const Json&) { *failed = true; });
    waitFor([&] { return answer->has_value() || *failed; });
    return *answer;
  }

  void load() {
    // value() throws when the request has failed, so a test stops here and doesn't go on with an
    // empty player.
    me().ParseUser(post("/player/load", {{"username", Network::LoadUserName()}}, "Load").value()["data"]);
  }
  void startGame() {
    auto reply = answerTo([&](Reply ok, Reply no) { me().StartRandomGame(ok, no, false); });
    const Json& json = reply.value()["data"]["game"];
    // The same reply makes two separate objects, one in the player's list and one as the current
    // game; what is played changes the second.
    me().AddGame(std::make_shared<AbstractGame>(json));
    CurrentGameHolder::Game = std::make_shared<PvpGame>(json);
    game().LoadFromGameDB();
  }
  void fetchGame(int64_t id) {
    bool fetched = false;
    me().GetGameById(id)->GameFetch([&fetched] { fetched = true; }, {});
    waitFor([&] { return fetched; });
  }
  void chooseCategory(int category) {
    auto unchanged = PayloadCipher::GetInstance().XorTransform("0", std::to_string(game().id));
    auto reply =
        post("/game/setcategory",
             {{"game_id", game().id}, {"category_id", category}, {"hint_used", unchanged}}, "set_category");
    game().CurrentRound()->hasServerData = true;
    game().AddRoundData(reply.value()["data"]["round"]);
  }
  // As the round screen does it.
  void answer(bool correctly) {
    auto& round = *game().CurrentRound();
    auto& question = *round.CurrentQuestion();
    // A wrong choice is the next one of four: 2 gives 3, and 4 gives 1, so it can't equal the
    // right one.
    question.myAnswer.choice = correctly ? question.correctAnswer : question.correctAnswer % 4 + 1;
    question.myAnswer.status = correctly ? AnswerStatus::correctAnswer : AnswerStatus::wrongAnswer;
    if (correctly) ++game().myScore;
    // Moves on only after the answer is written, since the current question depends on this index;
    // saving comes last so that it includes both.
    ++round.currentQuestion;
    round.SaveRoundState();
  }
  void submit() {
    bool complete = false;
    // Events that arrive while the round is sent stay in the queue. They are applied by a later
    // waitFor, not at the end of this call.
    sending_ = true;
    game().SubmitGameRound([&complete] { complete = true; });
    waitFor([&] { return complete; });
    sending_ = false;
  }
  // As the main screen does it, which is closed while a round is played and sent.
  void listen(PushEventType type, void (LocalPlayer::*apply)(const Json&)) {
    MessagePipe::StartListening(type, [this, apply](const Json& event) {
      // The event is copied into the queue, as the reference is good only during the callback.
      heard_.push_back([this, apply, event] { (me().*apply)(event); });
    });
  }

  void frame() {
    Stage::get().frame(0);
    Stage::get().endFrame();
  }
  template <class Condition>
  void waitFor(Condition condition) {
    // The condition is tested before anything else, so one that already holds costs no frame and
    // applies no events. After twenty seconds in vain it throws, which ends the test instead of
    // hanging it.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) throw std::runtime_error("waited in vain");
      MainThread::wait(0.02);
      frame();
      if (sending_) continue;
      // The queue is emptied before its entries run, so an event that arrives meanwhile goes into
      // the new list and doesn't disturb this loop.
      for (const auto& apply : std::exchange(heard_, {})) apply();
    }
  }

 private:
  void signIn() {
    // A token kept in the data folder means an earlier run has registered, and its player is
    // loaded. Otherwise a guest is registered, and tokens and username are saved, because load
    // asks by that name next time.
    if (Network::LoadJwtToken()) return load();
    auto data = post("/player/register/fast", {}, "fastRegister").value()["data"];
    auto refresh = data["refresh_token"].toText(), access = data["access_token"].toText();
    Network::SaveJwtToken(refresh, access);
    Network::SetJwtToken(refresh, access);
    me().ParseUser(data);
    Network::SaveUserName(me().username);
  }

  bool sending_ = false;
  // In the order of arrival, not yet applied to the player.
  std::vector<std::function<void()>> heard_;
};

}  // namespace velmora
