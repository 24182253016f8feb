/*
 * Renders the clan game's pages and checks which action a round offers, how the scores add up and
 * how many members can play next. The fixture puts a clan of twelve into CurrentGameHolder and the
 * player into LocalPlayer; both are global, so the destructor clears them. A test collects rounds
 * as server JSON with add, wraps them with game, builds a ClanGame from the result and hands it to
 * the page.
 */
#include "core/utils.h"
#include "features/clangame/clan_game_finished_popup.h"
#include "features/clangame/clan_game_page.h"
#include "features/clangame/clan_game_participants.h"
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "support/clan_data.h"
#include "support/template_pictures.h"

using namespace velmora;

namespace {

constexpr int64_t kMe = 3;

// Both counts run from the front and are independent: results(4) gives four answers of status 1
// and six of -1, while results(0, 10) leaves all ten unanswered, as in a round that somebody has
// begun but not finished.
Json results(int correct, int open = 0) {
  Json all = Json::array();
  for (int i = 0; i < 10; ++i)
    all.add(Json::object({{"answer", i < open ? -1 : 1}, {"status", i < correct ? 1 : -1}}));
  return all;
}

struct ClanGamePages : TemplatePictures {
  Json rounds = Json::array();

  ClanGamePages() {
    LocalPlayer::GetInstance().id = kMe;
    ClanData data;
    for (int i = 1; i <= 12; ++i)
      data.members.add(
          ClanData::member(i, i % 2 ? "Abdulrahman_2027" : "نور الهدى", i == 2 ? "OWNER" : "MEMBER"));
    // Positions count from 0, so these are members 4 and 6. Without them 10 of the 12 remain, the
    // number that the participants popup must show; member 3, the local player, is not touched.
    data.members.at(3).set("allowed_play_times", 0);
    data.members.at(5).set("is_active", false);
    CurrentGameHolder::CurrentClan = std::make_shared<ClanModel>(data.reply());
  }
  ~ClanGamePages() override {
    CurrentGameHolder::CurrentClan = nullptr;
    LocalPlayer::ResetInstance();
  }
  ClanModel& clan() { return *CurrentGameHolder::CurrentClan; }

  // A round as the server sends it; nobody has id 0.
  void add(int64_t ours, Json myResults, int64_t theirs, Json theirResults) {
    const int number = static_cast<int>(rounds.size()) + 1;
    // The category is taken by position, so a test can't add more rounds than the table has
    // categories.
    const int category = CategoryTable().GetAllData(true).at(rounds.size()).id;
    auto round = Json::object({{"id", 100 + number}, {"number", number}, {"category_id", category}});
    if (ours)
      round.set("our_player", ClanData::player(ours, "Abdulrahman_2027")).set("my_results", myResults);
    if (theirs)
      round.set("opponent_player", ClanData::player(theirs, "نور الهدى"))
          .set("opponent_results", theirResults);
    rounds.add(round);
  }
  // What each round offers.
  std::string actions() {
    // An active play button counts before the finish text. Each entry ends with a comma and a
    // blank, so the expected strings do too.
    std::string all;
    for (const auto* round : page.allInChildren<ClanGameRoundController>())
      all += (round->playButton->node().active()  ? round->playButtonText->text()
              : round->finishButtonText->active() ? "over"
                                                  : "open") +
             std::string(", ");
    return all;
  }
  // Puts in the rounds collected so far, so the add calls come first.
  Json game(const char* state, int mine, int theirs) {
    return Json::object({{"id", 7},
                         {"updated_at", Utils::Now() - 7400},
                         {"my_score", mine},
                         {"opponent_score", theirs},
                         {"state", state},
                         {"opponent", Json::object({{"id", 8}, {"title", "Desert Falcons 1"}})},
                         {"created_at", 0},
                         {"ending_time", Utils::Now() + 80'000},
                         {"rounds", rounds}});
  }
};

}  // namespace

TEST_P(ClanGamePages, ShowEachStateOfARound) {
  // In order: played by both, opponent still playing, no opponent yet, two that our side can still
  // take, one begun by member 5 and one begun by the local player.
  add(1, results(10), 21, results(7));
  add(1, results(4), 22, results(0, 10));
  add(1, results(6), 0, {});
  add(0, {}, 23, results(8));
  add(0, {}, 24, results(0, 10));
  add(5, results(0, 10), 0, {});
  add(kMe, results(0, 10), 25, results(9));
  auto& page_ = *instantiate("clan_game", page).inChildren<ClanGamePageController>();
  auto data = Json::object({{"game", game("PLAYING", 0, 0)}});
  clan().currentGame = std::make_shared<AbstractClanGame>(data["game"], clan());
  clan().canPlay = true;
  const std::string play = text("Play") + ", ", goOn = text("Continue") + ", ";
  page_.Setup(std::make_shared<ClanGame>(data, clan()));
  picture("clan-game");
  EXPECT_EQ(actions(), "over, open, open, " + play + play + "open, " + goOn);
  // Ours is 10 + 4 + 6. The opponent gets just the 7 of the first round, because its 8 and 9
  // belong to rounds that our clan hasn't finished.
  EXPECT_EQ(page_.header->myClanScore->text() + ":" + page_.header->opponentClanScore->text(), "20:7");
  EXPECT_TRUE(player.sees("Abdulra..."));
  // Without the right to play, Play goes but Continue stays: that round already belongs to the
  // local player.
  clan().canPlay = false;
  page_.Setup(std::make_shared<ClanGame>(data, clan()));
  EXPECT_EQ(actions(), "over, open, open, open, open, open, " + goOn);
  data.set("game", game("FINISHED", 20, 24));
  page_.Setup(std::make_shared<ClanGame>(data, clan()));
  picture("clan-game-finished");
  EXPECT_EQ(actions(), "over, over, over, over, over, over, over, ");
}

TEST_P(ClanGamePages, ListThoseWhoPlayNext) {
  SceneNavigator::OpenClonedPopup<ClanGameParticipantPopup>(SceneFile::shared("clan_game_participants"),
                                                            page);
  picture("clan-game-participants");
  EXPECT_TRUE(player.sees(
      Localization::GetText("Next_Game_Participants_Status", {{"$$active", "10"}, {"$$total", "12"}})));
}

TEST_P(ClanGamePages, ListFinishedGames) {
  Node& history = instantiate("clan_game_history", page);
  picture("clan-game-history-empty");
  for (auto [mine, theirs] : {std::pair(120, 92), std::pair(77, 77), std::pair(190, 190), std::pair(60, 114)})
    clan().finishedGames.push_back(std::make_shared<AbstractClanGame>(game("EXPIRED", mine, theirs), clan()));
  // The games were added while the page was open; switching it off and on makes it read the list
  // again.
  history.setActive(false);
  history.setActive(true);
  picture("clan-game-history");
}

TEST_P(ClanGamePages, TellWhatAGameHasBrought) {
  // A win, a draw and a loss. The first numbers differ, which keeps the picture names apart.
  for (auto [mine, theirs] : {std::pair(120, 92), std::pair(77, 77), std::pair(60, 114)}) {
    auto* popup =
        SceneNavigator::OpenClonedPopup<ClanGameFinishedPopup>(SceneFile::shared("clan_game_finished"), page);
    popup->Setup(ClanGameRewards(Json::object({{"game_id", 7},
                                               {"my_score", mine},
                                               {"opponent_clan_score", theirs},
                                               {"my_clan_name", "بوم الليل"},
                                               {"opponent_clan_name", "Desert Falcons 1"},
                                               {"clan_added_score", mine > theirs ? 30 : 0},
                                               {"added_xp", 18},
                                               {"added_coins", 120}})),
                 {});
    picture("clan-game-over-" + std::to_string(mine));
    SceneNavigator::Back();
    player.settle();
  }
}

// GoogleTest runs a TEST_P only for a suite that is instantiated.
IN_EVERY_LANGUAGE(ClanGamePages);
