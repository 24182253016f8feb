/*
 * Turns short strings of answers into the JSON of a match and opens its page on the screen. The
 * static helpers build the JSON from the inside out: results go into rounds, and rounds into the
 * game. From it, show makes both the entry in the player's list and the current game, and only
 * then opens the page. Push events can follow for that same game.
 */
#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "app/main_screen.h"
#include "features/match/pvp_navigation.h"
#include "model/games/current_game_holder.h"
#include "model/games/game_gains.h"
#include "support/main_fixture.h"

namespace velmora {

// The page of a game, without a server. Answers are written as one character each: + right, - wrong, 0 too
// late, . not given yet.
struct BoardPage : MainScreen {
  struct Round {
    std::string mine, theirs;  // empty: the server tells nothing of them
  };

  ~BoardPage() override {
    // The current game and the known gains are static, so they are cleared here to keep them out
    // of the next test.
    CurrentGameHolder::Game = nullptr;
    GameGains::Known->clear();
  }

  // "+-0." gives the statuses 1, -1, 0, 0 and the answers 2, 3, 0, -1. The last two share a status
  // and differ only in the answer. The 2 matches the correct answer that round() gives to each
  // question.
  static Json results(const std::string& answers) {
    Json all = Json::array();
    for (char answer : answers)
      all.add(Json::object({{"status", answer == '+'   ? 1
                                       : answer == '-' ? -1
                                                       : 0},
                            {"answer", answer == '+'   ? 2
                                       : answer == '-' ? 3
                                       : answer == '0' ? 0
                                                       : -1}}));
    return all;
  }
  // Ids follow from the number, so they differ between rounds: round 2 has the id 502, the
  // category 164 and the questions 20, 21 and 22.
  static Json round(int number, const Round& round) {
    Json questions = Json::array();
    for (int i = 0; i < 3; ++i)
      questions.add(Json::object({{"id", number * 10 + i},
                                  {"question", "?"},
                                  {"answer", 2},
                                  {"category_id", 161},
                                  {"type", "text"},
                                  {"time", 20}})
                        .set("choices", Json::array().add("1").add("2").add("3").add("4")));
    Json all = Json::object({{"id", 500 + number}, {"number", number}});
    all.set("category", Json::object({{"id", 160 + number * 2}, {"title", "?"}}));
    all.set("questions", questions).set("my_results", results(round.mine));
    // The key is left out altogether when nothing is known of the opponent, whereas my_results is
    // there even when empty.
    if (!round.theirs.empty()) all.set("opponent_results", results(round.theirs));
    return all;
  }
  // Counts the plus signs of one side over all rounds: "++-" and "+.." make 3. The scores thus
  // agree with the answers.
  static int right(const std::vector<Round>& rounds, std::string Round::*side) {
    int count = 0;
    for (const auto& round : rounds) count += static_cast<int>(std::ranges::count(round.*side, '+'));
    return count;
  }
  static Json gameJson(GameState state, const std::vector<Round>& rounds, bool opponent = true) {
    Json all = Json::object({{"id", 42},
                             {"state", static_cast<int>(state)},
                             {"updated_at", now - 60},
                             {"current_round_number", static_cast<int>(rounds.size())},
                             {"my_score", right(rounds, &Round::mine)},
                             {"opponent_score", right(rounds, &Round::theirs)}});
    if (opponent) all.set("opponent", Json::object({{"id", 77}, {"name", "نور الهدى"}, {"level", 9}}));
    Json list = Json::array();
    // Rounds are numbered from 1, the vector from 0.
    for (size_t i = 0; i < rounds.size(); ++i) list.add(round(static_cast<int>(i) + 1, rounds[i]));
    return all.set("rounds", list);
  }

  GameSceneController& show(GameState state, const std::vector<Round>& rounds, bool opponent = true) {
    MainScene& main = open();
    const Json json = gameJson(state, rounds, opponent);
    // A second call in the same test would otherwise leave the earlier game in the list.
    me.games.clear();
    me.AddGame(std::make_shared<AbstractGame>(json));
    CurrentGameHolder::Game = std::make_shared<PvpGame>(json);
    CurrentGameHolder::Game->LoadFromGameDB();
    wear(*CurrentGameHolder::Game->opponent.avatar, 5);
    main.mainScreenState->OpenMatch();
    player.settle();
    // The result of find is dereferenced at once, so the page must be on the stage by now.
    return *Stage::get().find<GameSceneController>();
  }
  void event(PushEventType type, Json data) {
    // 42 is the id from gameJson, which ties the event to the game that show has opened.
    MessagePipe::CreateEvent(type, data.set("game_id", 42), false);
    player.step();
  }
  void picture(const std::string& name) { player.picture(BUILD_DIR "/pictures/board/" + name + ".png"); }
};

}  // namespace velmora
