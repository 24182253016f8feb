#pragma once
#include <algorithm>
#include <filesystem>
#include <string>

#include "core/files.h"
#include "core/json.h"
#include "support/line_program.h"
#include "temporary_folder.h"

namespace velmora {

// The real game server with its real broker, for one test: on free ports, keeping nothing, gone with this
// object. Its opponents answer at once. A client that loads `settings()` talks to it.
class LocalServer {
 public:
  explicit LocalServer(const std::string& language = "ar")
      : program_({"velmora-server", "--test", "--memory", "--port", "0", "--broker-port", "0", "--language",
                  language, "--data", folder_.path()},
                 folder_ / "server.log") {
    opponentsAnswer(0);
    sales(false);  // so that neither prices nor the main screen depend on the day
    news(false);
    adverts(false);
  }

  std::string settings() const { return folder_ / "settings.json"; }
  std::string log() const { return program_.log(); }

  // The server's own opponents move after so many milliseconds and get so many answers of each round right: 3
  // wins against anybody who errs, 0 loses against anybody who doesn't. -1 is as people do it.
  void opponentsAnswer(int delay, int correct = -1) {
    tell("set", {{"opponent_delay", delay}, {"opponent_correct", correct}});
  }
  void opponents(bool on) { tell("set", {{"opponents", on}}); }  // whether there are any
  // Tournaments open at level 8, for which there is `setPlayer`. The server's own people join, and play once
  // it has started, each after the delay above; of the questions they get as many of every three right. Step
  // by step:
  //   server.opponents(false);    whoever attends now waits
  //   server.fillTournaments();   all free seats are taken: it starts, and nobody plays yet
  //   server.opponents(true);     their results come in
  //   server.letPass(3600);       the hour is over, whoever hasn't played
  // Other people take part with PlayerClient::attend, playTournament and giveUpTournament.
  void fillTournaments() { tell("fill_tournaments", {}); }
  void opponentGivesUp(int64_t game, int64_t player) {
    tell("opponent_gives_up", {{"id", game}, {"player", player}});
  }
  void sales(bool on) { tell("set", {{"sales", on}}); }  // in the shop, by the calendar
  void news(bool on) { tell("set", {{"news", on}}); }    // cards, special events and passes
  // That fill the screen between rounds. A client hears of it when it signs in.
  void adverts(bool on) { tell("set", {{"adverts", on}}); }
  // The server's clock goes on by itself, and all that fell due meanwhile is done. Access tokens last an
  // hour.
  void letPass(double seconds) { tell("let_pass", {{"seconds", seconds}}); }
  // Whoever has the move loses the game.
  void expireGame(int64_t game) { tell("expire_game", {{"id", game}}); }

  void wheelStopsAt(int place) { tell("set", {{"wheel_prize", place}}); }  // 0 to 7

  // The next request to this path, such as "/question/submit", ends without an answer: before it is counted,
  // or after.
  void loseRequest(const std::string& path) { tell("set", {{"lose_request_to", path}}); }
  void loseReply(const std::string& path) { tell("set", {{"lose_reply_to", path}}); }
  // Every request to this path is refused; an empty path ends it.
  void refuse(const std::string& path, const std::string& message = "Refused by a test.") {
    tell("set", {{"refuse", path}, {"refuse_message", message}});
  }
  void trouble(bool on) { tell("set", {{"trouble", on}}); }  // every request fails on the server's side
  void answerAfter(double seconds) { tell("set", {{"slowness", seconds}}); }
  // To the question that is open in the player's record game.
  int rightChoice(int64_t player) { return tell("right_choice", {{"player", player}})["choice"].toInt(); }
  void endTokens() { tell("end_tokens", {}); }  // each has to be renewed
  void offerUpdate(bool forced) { tell("set", {{"new_update", true}, {"force_update", forced}}); }
  void broker(bool on) { tell("broker", {{"on", on}}); }
  void connection(bool on) {  // all of it
    tell("set", {{"unreachable", !on}});
    broker(on);
  }

  // Changes what the player has: "coins", "level", "xp", "hearts", "tickets", "record" (the best score in
  // record mode). "points" come on top of those of the week and of all time.
  void setPlayer(int64_t player, const char* what, int value) {
    tell("player", {{"id", player}, {what, value}});
  }
  // Puts the player into a clan, whatever it asks of new members; the owner before becomes an admin. "clan" 0
  // of setPlayer takes them out of theirs.
  void joinClan(int64_t player, int64_t clan, const std::string& role = "MEMBER") {
    tell("player", {{"id", player}, {"clan", clan}, {"role", role}});
  }
  // With the server's own players, until there are so many. Some hours apart others join or ask to, and
  // members give coins and chat, unless `opponents(false)`.
  void fillClan(int64_t clan, int members) { tell("clan_fill", {{"id", clan}, {"members", members}}); }
  // Games between clans. Step by step:
  //   server.opponents(false);                    nobody plays by themselves
  //   const auto clan = server.readyClan(player); ten members, led by the player, with coins and tickets
  //   ... the player starts a game, by hand or with PlayerClient::seekClanGame
  //   server.findOpponent(clan);                  the game begins
  //   server.memberPlays(clan, {.correct = 7});   another member has played a round
  //   server.memberPlays(clan, {.other = true, .number = 3, .onlyBegins = true});
  //                                               one of the other clan plays the third round now
  //   server.endClanGame(clan, 1);                it is over: 1 won, 0 tied, -1 lost
  // With opponents(true) all that goes on by itself, after the delay above, and a day ends it. People get
  // into the clan by `joinClan`, and tickets by `setPlayer`. Two clans of people who both start a game meet.
  int64_t readyClan(int64_t leader) { return tell("clan_ready", {{"player", leader}})["id"].toInt64(); }
  int64_t findOpponent(int64_t clan) {  // the game's id
    return tell("clan_opponent", {{"id", clan}})["game"].toInt64();
  }
  struct ClanRoundPlay {
    bool other = false;       // by the other clan
    int number = 0;           // of the round, from 1; 0: the first that is free
    int correct = 5;          // of ten answers
    bool onlyBegins = false;  // the next call ends it
  };
  void memberPlays(int64_t clan, const ClanRoundPlay& play) {
    tell("clan_round", {{"id", clan},
                        {"other", play.other},
                        {"number", play.number},
                        {"correct", play.correct},
                        {"begin", play.onlyBegins}});
  }
  // Whoever has to catch up for that plays some rounds first.
  void endClanGame(int64_t clan, int result) { tell("clan_end", {{"id", clan}, {"result", result}}); }
  // The next finished game brings a new level.
  void almostNextLevel(int64_t player) { tell("player", {{"id", player}, {"almost_next_level", true}}); }
  void send(int64_t player, int type, Json data) {
    tell("send", {{"player", player}, {"type", type}, {"data", std::move(data)}});
  }

  // The latest letter or text message that the server has written, such as one with a code. Empty when there
  // is none.
  std::string lastLetter() const {
    std::string latest;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder_ / "server/outbox", none))
      latest = std::max(latest, entry.path().string());
    return Files::read(latest).value_or("");
  }

  // Any other command that `velmora-server --help` names.
  Json command(const Json& command) { return program_.command(command); }

 private:
  Json tell(const char* what, std::initializer_list<Json::Member> members) {
    Json all = Json::object(members);
    return command(all.set("do", what));
  }

  TemporaryFolder folder_;
  LineProgram program_;
};

}  // namespace velmora
