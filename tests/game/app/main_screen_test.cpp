/*
 * Puts games, tournaments and pages into the player's model, opens the main screen and checks what
 * can be seen and where a tap leads. The usual path is to fill the model, call open(), then change
 * the model or send an event, step the player and look again, for neither a changed model nor an
 * event is looked at before a step. MainScreenPages adds a stub page that stands in for every
 * feature's page and counts how often it is set up. Flags, handlers and resource folders are
 * static and shared between tests, so several tests put them back at their end.
 */
#include "config/server_flags.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "engine/resources.h"
#include "features/clangame/reward_row.h"
#include "features/settings/settings_main_page.h"
#include "features/tournament/tournament_game_cell.h"
#include "support/main_fixture.h"
#include "ui/app_link.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/deep_link_manager.h"
#include "ui/pages.h"

namespace velmora {
namespace {

using Names = std::vector<std::string>;

// Who stands in a section's visible rows, from above.
Names in(const char* section) {
  Names names;
  // A section that is missing or hidden gives the same empty list as one without rows, so a
  // comparison with Names() cannot tell these apart.
  if (Node* node = Stage::get().find(section); node && node->shown())
    for (auto* cell : node->allInChildren<PVPCellScript>(false)) names.push_back(cell->_username->text());
  return names;
}
// Callers step the player before they look at the screen, since the rows are only expected to
// follow the event after a step.
void send(PushEventType type, Json data) { MessagePipe::CreateEvent(type, std::move(data), false); }

TEST_F(MainScreen, ListsGamesByWhoseTurnItIs) {
  // The last number is the age that the rows are sorted by. Layla with 90000 therefore stands
  // above the games with 500 and 400 in the player's own section.
  add(GameState::CAN_PLAY_FIRST, "أحمد", 3, 5, 500);
  add(GameState::SYNCHRONIZE, "Omar", 3, 5, 400);
  add(GameState::CAN_PLAY_SECOND, "Layla", 9, 7, 90000);
  add(GameState::WAITING_FOR_OPPONENT_PLAYER, "عبد الرحمن", 12, 10, 3661);
  add(GameState::WAITING_FOR_ACCEPTION, "محمد", 0, 0, 59);
  add(GameState::REJECTED, "Nadia", 0, 0, 4000);
  add(GameState::FINISHED, "نور الهدى", 14, 9, 200000);
  add(GameState::OPPONENT_EXPIRED, "يوسف", 2, 9, 300000);
  add(GameState::GIVE_UP, "Sara", 2, 9, 100000);
  open();
  picture("games");
  EXPECT_EQ(in("Your Turn"), (Names{"Layla", "أحمد", "Omar"}));  // who has waited longest comes first
  // Here and among the finished games the order is the other way round, the smallest age first:
  // 59, 3661, 4000 and then 100000, 200000, 300000. A rejected invitation stays with the
  // opponents' games and does not count as finished.
  EXPECT_EQ(in("Opponents' Turn"), (Names{"محمد", "عبد الرحمن", "Nadia"}));
  EXPECT_EQ(in("Finished"), (Names{"Sara", "نور الهدى", "يوسف"}));
  // Three finished games are fewer than the four that are shown at first, so there is no button
  // for more, and sections without a row stay away altogether.
  EXPECT_FALSE(player.sees("Waiting for Results") || player.sees("No Games") || player.sees("More Games"));
}

TEST_F(MainScreen, KnowsNoLevelBeforeSomebodyHasJoined) {
  // Level 0 stands for a level that is not known yet. It has to be set before open(), which builds
  // the rows from the model.
  for (const auto state : {GameState::CAN_PLAY_FIRST, GameState::WAITING_FOR_OPPONENT_PLAYER})
    add(state, "").opponent.level = 0;
  MainScene& main = open();
  EXPECT_FALSE(player.sees("Level Badge"));
  // A changed model does not show by itself: the badge is expected only after UpdateGameList() and
  // a step.
  for (const auto& game : me.games) game->opponent.level = 4;
  main.UpdateGameList();
  player.step();
  EXPECT_TRUE(player.sees("Level Badge"));
}

TEST_F(MainScreen, ShowsFourFinishedGamesUntilAskedForMore) {
  // The ages run from 0 to 6000, so the names come out in the order of the alphabet and the first
  // four are a to d.
  for (int i = 0; i < 7; ++i)
    add(GameState::FINISHED, std::string(1, static_cast<char>('a' + i)), 9, i, 1000 * i);
  open();
  EXPECT_EQ(in("Finished"), (Names{"a", "b", "c", "d"}));
  player.scrollTo("More Games");
  player.tap("More Games");
  player.step(1);
  EXPECT_EQ(in("Finished"), (Names{"a", "b", "c", "d", "e", "f", "g"}));
  picture("games-finished");
  // The list has been unfolded by now. With four games left nothing is held back, so the button
  // must be gone, though it was tapped before.
  me.games.resize(4);
  Stage::get().find<MainScene>()->UpdateGameList();
  player.step();
  EXPECT_EQ(in("Finished").size(), 4u);
  EXPECT_FALSE(player.sees("More Games"));
}

TEST_F(MainScreen, EventsMoveGamesWhileOneLooks) {
  // Events name a game by its id, so the ids are kept while the games themselves move between
  // sections.
  const int64_t layla = add(GameState::WAITING_FOR_OPPONENT_PLAYER, "Layla").id;
  const int64_t omar = add(GameState::CAN_PLAY_SECOND, "Omar").id;
  open();
  auto totals = [](int64_t game) {
    return Json::object({{"game_id", game},
                         {"my_score", 9},
                         {"opponent_score", 7},
                         {"rank", 3},
                         {"new_coin", 1300},
                         {"new_score", 4300},
                         {"current_xp", 140}});
  };
  // The opponent is done with the first part, so Layla's game goes from the opponents' section to
  // the player's own, where Omar's already is. That makes two rows here and none there.
  send(PushEventType::OPPONENT_FINISH_FIRST, totals(layla));
  player.step();
  EXPECT_EQ(in("Your Turn").size(), 2u);
  EXPECT_EQ(in("Opponents' Turn"), Names());
  send(PushEventType::GAME_FINISHED, totals(omar));
  player.step();
  EXPECT_EQ(in("Finished"), (Names{"Omar"}));
  EXPECT_TRUE(player.sees("1300"));                // coins in the bar
  send(PushEventType::GAME_FINISHED, totals(99));  // of no listed game
  player.step();
  // Omar's row has gone to the finished games, and the event for game 99 must neither add a row
  // nor move Layla's.
  EXPECT_EQ(in("Your Turn"), (Names{"Layla"}));
}

TEST_F(MainScreen, AnEventCountsOnceHoweverManyScreensListen) {
  me.ParseTournaments(
      *Json::parse(R"([{"id": 1, "status": "WAITING_FOR_PLAYERS", "size": 10, "joined": 3}])"));
  open();
  int heard = 0;
  // This listener comes on top of whatever the open screen listens with. The model must still
  // count one newcomer, from 3 to 4, and not one for each listener.
  MessagePipe::StartListening(PushEventType::TOURNAMENT_NEW_ATTENDANCE, [&heard] { ++heard; });
  const int before = me.tournaments.at(0).joined;
  send(PushEventType::TOURNAMENT_NEW_ATTENDANCE, Json::object({{"tournament_id", 1}}));
  player.step();
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(me.tournaments.at(0).joined, before + 1);
}

TEST_F(MainScreen, CountsMessagesOfOpponents) {
  const int64_t layla = add(GameState::CAN_PLAY_FIRST, "Layla").opponent.id;
  const int64_t pest = add(GameState::CAN_PLAY_FIRST, "Pest").opponent.id;
  // A blocked player can still be the opponent in a listed game, so being an opponent is not
  // enough for a message to count.
  me.blocking = {pest};
  open();
  EXPECT_FALSE(player.sees("Unseen Messages"));
  // Neither the blocked opponent nor sender 5 may raise the mark. Only the message from Layla
  // further down does.
  for (int64_t sender : {pest, int64_t{5}})
    send(PushEventType::NEW_MESSAGE, Json::object({{"sender", sender}}));
  player.step();
  EXPECT_FALSE(player.sees("Unseen Messages"));
  send(PushEventType::NEW_MESSAGE, Json::object({{"sender", layla}}));
  player.step();
  EXPECT_TRUE(player.sees("Unseen Messages"));
  // Layla's game was added first, so it is at index 0, and the two messages before hers have left
  // no trace in its count.
  EXPECT_EQ(me.games[0]->unseenMessages, 1);
}

TEST_F(MainScreen, ShowsANewPlayerWhatToDo) {
  me.guest = true;
  open();
  picture("new");
  EXPECT_TRUE(player.sees("No_Games") && player.sees("New Game") && player.sees("Sign_Up"));
  EXPECT_FALSE(player.sees("سلمى"));
  player.tap("Sign_Up");
  player.step(0.5);
  EXPECT_TRUE(player.sees("Password"));
}

TEST_F(MainScreen, ListsTournamentsAboveTheGames) {
  // The status and whether the player gave up decide together on the section and the text. Giving
  // up wins: a tournament that is still being played stands under "Your Turn", but under
  // "Finished" once the player has left it.
  struct Case {
    std::string_view status;
    bool gaveUp;
    const char* section;
    std::string text;
  };
  using namespace AppConstants;
  add(GameState::CAN_PLAY_FIRST, "أحمد");
  MainScene& scene = open();
  const std::string left = "00:34:10", waiting = Localization::GetText("Waiting"),
                    over = Localization::GetText("Finished");
  for (const auto& [status, gaveUp, section, text] :
       {Case{statePlaying, false, "Your Turn", left}, Case{stateContinue, false, "Your Turn", left},
        Case{stateSync, false, "Your Turn", Localization::GetText("Synchronize")},
        Case{statePlaying, true, "Finished", over},
        Case{stateWaitingForPlayers, false, "Opponents' Turn", waiting},
        Case{stateWaitingForResult, false, "Waiting for Results", waiting},
        Case{stateWaitingForResult, true, "Finished", over}, Case{stateFinished, false, "Finished", over},
        Case{stateQueuedForExpiring, false, "Finished", over}}) {
    // The whole list is replaced in each round, so the only tournament row that can be found is
    // the one of the present case.
    me.tournaments = {TournamentGameCellData(*Json::parse(
        R"({"id": 42, "joined": 4, "size": 10, "my_score": 9,
            "players": [{"score": 11, "player": {"id": 8, "name": "Abdulrahman_2027", "avatar": {"face_id": 63}}}]})"))};
    me.tournaments[0].status = status;
    me.tournaments[0].my_gave_up = gaveUp;
    // This is a moment and not a span. 34 * 60 + 10 seconds from now is what the row shows as
    // 00:34:10 while the tournament can be played.
    me.tournaments[0].remaining_time = Utils::Now() + 34 * 60 + 10;
    scene.UpdateGameList();
    player.step();
    const auto* row = Stage::get().find(section)->inChildren<TournamentGameCellScript>();
    ASSERT_TRUE(row) << status;
    EXPECT_EQ(row->statusText->text(), text) << status;
    // The name of the picture holds only the status. A case that was given up would write over the
    // picture of the other case with the same status.
    if (!gaveUp) picture("tournament-" + std::string(status));
  }
  // The last case was a finished tournament, so the rows that earlier cases put into this section
  // must be gone and only the game is left.
  const auto& games = *scene.gameLists->yourTurnContent;
  EXPECT_EQ(games.childCount(), 1u);
  EXPECT_EQ(in("Your Turn"), Names{"أحمد"});
}

// A feature's page, as far as the main screen knows it.
struct SomePage : Component {
  // Counts the runs of the callback given in add(). 1 means a page that was just opened, 2 one
  // that was kept and set up again.
  int setUps = 0;
};
const Registered<SomePage> somePage("SomePage");

// Writes the template of the stub page into the test's home folder and adds that folder to the
// places where resources are looked for. The destructor sets the list without it, as the folders
// are static and later tests would otherwise look there too.
struct MainScreenPages : MainScreen {
  MainScreenPages() {
    Files::write(home / "templates/some_page.xml",
                 "<node name='Some Page' anchor='stretch' size='0 0'><Image "
                 "picture='ui/background'/><SomePage/></node>");
    Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets", home.path()});
  }
  ~MainScreenPages() override { Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"}); }
  // This hides the add() of the base that makes games, so tests of this fixture have to write
  // MainScreen::add for a game. All pages share one template and one component, which is enough to
  // see that an entry leads somewhere.
  static void add(Page page) {
    Pages::Registered<SomePage>(page, "some_page", [](SomePage& opened) { ++opened.setUps; });
  }
};

TEST_F(MainScreenPages, EntriesLeadToTheirPages) {
  for (Page page : {Page::Clan, Page::Friends, Page::Statistics, Page::FreeCoins, Page::LuckyWheel,
                    Page::Settings, Page::StatisticsMenu, Page::WeeklyRanks, Page::ScoreRanks})
    add(page);
  ServerFlags::luckySpinInMainScene = true;
  // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The clock may go on by a second before the
  // text is read, so both 01:02:05 and 01:02:04 are accepted.
  me.nextFreeLuckySpinAt = now + 3725;
  MainScreen::add(GameState::CAN_PLAY_FIRST, "أحمد", 3, 5, 500);
  MainScreen::add(GameState::FINISHED, "نور الهدى", 14, 9, 200000);
  open();
  picture("pages");
  EXPECT_TRUE(player.sees("01:02:04") || player.sees("01:02:05")) << "until the next free turn of the wheel";

  // Besides the page being there, its counter must be 1, so a page left over from an earlier entry
  // and set up once more would not pass.
  auto opened = [&](const char* entry) {
    player.tap(entry);
    player.step(0.5);
    Node* page = player.look("Some Page");
    return page && page->get<SomePage>()->setUps == 1;
  };
  // A tab changes what is above the tab bar: the bar with "Home" stays and only the upper bar
  // goes.
  for (const char* tab : {"Clan", "Party", "Record"}) {
    EXPECT_TRUE(opened(tab)) << tab;
    EXPECT_TRUE(player.sees("Home")) << tab;
    EXPECT_FALSE(player.sees("NavBarCanvas")) << tab;
  }
  player.tap("Home");
  player.step(0.5);
  player.tap("Clan Page");
  player.step(0.5);
  EXPECT_TRUE(player.sees("Some Page"));
  player.tap("Home");
  player.step(0.5);
  // These pages cover both bars, so there is no "Home" to tap and the back key is the way out.
  // Both bars must be there again before the next entry is tried.
  for (const char* entry : {"Free Coins", "Lucky Wheel", "Settings", "Weekly Ranks", "Score Ranks"}) {
    EXPECT_TRUE(player.sees("NavBarCanvas")) << entry;
    EXPECT_TRUE(opened(entry)) << entry;
    EXPECT_FALSE(player.sees("NavBarCanvas") || player.sees("Home")) << entry;
    player.back();
    player.step(0.5);
  }
  EXPECT_TRUE(player.sees("NavBarCanvas") && player.sees("Home"));
}

TEST_F(MainScreenPages, SettingsTellOfTheCommunityUntilThePlayerHasLooked) {
  add(Page::Settings);
  SettingsMainPage::hasClub = true;
  // The news is a minute old and nothing has been seen yet, so the mark shows. Once the time of
  // the last look is later than the news, it goes.
  ServerFlags::communityNotifDateTime = now - 60;
  open();
  picture("club_news");
  EXPECT_TRUE(player.sees("Club News"));
  player.tap("Settings");
  player.step(0.5);
  // The stub has no code that notes a visit, so the test does it in its place, before going back
  // makes the main screen look again.
  Preferences::setInt("voriClubHasLastSeen", now);
  player.back();
  player.step(0.5);
  EXPECT_FALSE(player.sees("Club News"));
  // Both are static and would otherwise reach into later tests.
  SettingsMainPage::hasClub = AppConstants::clubButton;
  ServerFlags::communityNotifDateTime = 0;
}

// Whoever joins or leaves a clan is sent back to the main screen and on to the clan at once.
TEST_F(MainScreenPages, AChangedClanIsShownWhateverStillSlides) {
  add(Page::Clan);
  add(Page::Settings);
  open();
  player.tap("Settings");
  player.step(0.5);
  // There is no step between this and the reload, so the clan is asked for while the settings have
  // not yet slid away.
  SceneNavigator::BackTo("MainScene");
  appLink.reloadClan();
  player.step(0.5);
  Node* clan = player.look("Some Page");
  ASSERT_TRUE(clan && player.sees("Home"));
  EXPECT_EQ(clan->get<SomePage>()->setUps, 1);
  // With the clan already open, a second reload must keep the same node and only set it up again,
  // which takes the counter from 1 to 2.
  appLink.reloadClan();
  player.step(0.5);
  EXPECT_EQ(player.look("Some Page"), clan);
  EXPECT_EQ(clan->get<SomePage>()->setUps, 2);
}

TEST_F(MainScreenPages, OneTabIsForRecordsOrForStatistics) {
  add(Page::Record);
  add(Page::Statistics);
  add(Page::StatisticsMenu);
  const bool before = AppConstants::recordTabShowsStatistics;
  for (const bool statistics : {true, false}) {
    // Has to be set before open(), as the label of the tab and the entries of the screen both
    // depend on it.
    AppConstants::recordTabShowsStatistics = statistics;
    open();
    EXPECT_EQ(Stage::get().find<TabBar>()->recordSettingTxt->text(),
              Localization::GetText(statistics ? "Stats_Page" : "Record"));
    EXPECT_EQ(player.sees("Statistics"), !statistics) << "one way there is enough";
    // The two ranks have entries of their own only when the tab shows statistics; otherwise the
    // single "Weekly_League" entry takes their place.
    EXPECT_EQ(player.sees("Weekly_Leauge_Rank") && player.sees("Total_Personal_Score"), statistics);
    EXPECT_EQ(player.sees("Weekly_League"), !statistics);
    player.tap("Record");
    player.step(0.5);
    EXPECT_TRUE(player.sees("Some Page"));
    EXPECT_EQ(player.sees("NavBarCanvas"), !statistics);  // it shows the hearts that a record takes
  }
  AppConstants::recordTabShowsStatistics = before;
}

TEST_F(MainScreenPages, LinksLeadToThem) {
  add(Page::Settings);
  open();
  // A link to an unknown page must do nothing and must not keep the next link from working.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!nowhere");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.settle();
  EXPECT_TRUE(player.sees("Some Page"));
}

TEST_F(MainScreen, CelebratesEachNewLevel) {
  open();
  auto reach = [&](int level, int coins) {
    MessagePipe::ChangeLevelHandler(
        Json::object({{"change_level", true}, {"level", level}, {"max_xp", 500}, {"reward_coin", coins}}));
    player.step(0.5);
  };
  reach(13, 50);
  picture("level-up");
  EXPECT_TRUE(player.sees("+50"));
  // The second level is reached while the popup of the first is still open. The new one lies on
  // top and neither replaces the other.
  reach(14, 0);
  EXPECT_TRUE(player.sees("14"));
  EXPECT_EQ(Stage::get().find<Navbar>()->level->text(), "14");
  EXPECT_EQ(Stage::get().root().allInChildren<LevelUpPopup>().size(), 2u);
  player.tap("Share");
  player.step(0.5);
  EXPECT_TRUE(std::filesystem::exists(Files::dataFolder() + "/image.png"));
  player.tap("Close");
  player.step(0.5);
  // From here the back key takes away the popups, the later one first, so the "+50" of level 13
  // comes to light again.
  player.back();
  player.step(0.5);
  EXPECT_TRUE(player.sees("+50"));  // the first one is still there
  player.back();
  player.step(0.5);
  // The press that closes the last popup must not reach the game as well, so "Exit" may not show
  // yet.
  EXPECT_FALSE(player.sees("Level Up") || player.sees("Exit"));
  player.back();
  player.step(0.5);
  EXPECT_TRUE(player.sees("Exit"));  // the key is the game's again
}

TEST_F(MainScreen, RewardsOfAClanGameCarryTheirSign) {
  Node& row = instantiate("reward_row", Stage::get().root());
  auto& reward = row.need<RewardView>();
  // Zero gets a plus sign like a gain, while a loss carries only its own minus.
  for (auto [amount, text] : {std::pair(0, "+0"), std::pair(25, "+25"), std::pair(-25, "-25")}) {
    reward.Setup(Color::fromBytes(255, 174, 0), {ClanRewardType{}, amount});
    EXPECT_EQ(reward.value->text(), text);
  }
  reward.SetActiveShine(true);
  player.step(1);
  // The shine turns by about 60 in a second. The direction does not matter here, hence the
  // absolute value.
  EXPECT_NEAR(std::abs(reward.shineImage->turn()), 60, 2);
  picture("reward");
  reward.SetActiveShine(false);
  EXPECT_FALSE(reward.shineImage->active());
}

}  // namespace
}  // namespace velmora
