/*
 * Opens the main screen with different games, players and pages, mostly to take pictures of it,
 * and checks a few steps directly. Games are added to the model before `open`. The second fixture
 * writes one small template and registers it for the pages a test names, since entries and links
 * depend on which pages are there.
 */
#include "engine/describe.h"
#include "engine/resources.h"
#include "features/settings/deep_link_manager.h"
#include "main_fixture.h"
#include "ui/pages.h"

namespace velmora {
namespace {

TEST_F(MainScreen, ListsGamesByWhoseTurnItIs) {
  add(GameState::CAN_PLAY_FIRST, "أحمد", 3, 5, 500);
  add(GameState::CAN_PLAY_SECOND, "Layla", 9, 7, 90000);
  add(GameState::WAITING_FOR_OPPONENT_PLAYER, "عبد الرحمن", 12, 10, 3661);
  add(GameState::WAITING_FOR_ACCEPTION, "محمد", 0, 0, 59);
  // Finished games come with different scores, 14 to 9, 10 to 10 and twice 3 to 10, beside one
  // that expired and one that was given up.
  add(GameState::FINISHED, "نور الهدى", 14, 9, 200000);
  add(GameState::OPPONENT_EXPIRED, "يوسف", 2, 9, 200000);
  add(GameState::GIVE_UP, "Sara", 2, 9, 200000);
  add(GameState::FINISHED, "مريم", 10, 10, 200000);
  add(GameState::FINISHED, "هند", 3, 10, 200000);
  add(GameState::FINISHED, "خالد", 3, 10, 200000);
  open();
  picture("games");
  player.scrollTo("More Games");
  picture("games-finished");
}

TEST_F(MainScreen, ShowsANewPlayerWhatToDo) {
  me.guest = true;
  open();
  picture("new");
}

// A feature's page, as far as the main screen knows it.
struct SomePage : Component {
  int setUps = 0;
};
// Makes the type known by name, so that the element of that name in the template below can be
// created.
const Registered<SomePage> somePage("SomePage");

struct MainScreenPages : MainScreen {
  MainScreenPages() {
    Files::write(home / "templates/some_page.xml",
                 "<node name='Some Page' anchor='stretch' size='0 0'><Image picture='ui/background'/><SomePage/></node>");
    // The temporary folder is added to the usual ones, or the template written above would not be
    // found.
    Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets", home.path()});
  }
  // Pages and folders are registered globally; without this later tests would meet them too.
  ~MainScreenPages() override {
    for (Page page : pages) Pages::remove(page);
    Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"});
  }
  // Hides the `add` for games of the base class, which is why the tests below write
  // `MainScreen::add`.
  void add(Page page) {
    Pages::Registered<SomePage>(page, "some_page", [](SomePage& opened) { ++opened.setUps; });
    pages.push_back(page);
  }
  std::vector<Page> pages;
};

TEST_F(MainScreenPages, EntriesComeWithTheirPages) {
  for (Page page : {Page::Clan, Page::Friends, Page::Statistics, Page::FreeCoins, Page::LuckyWheel, Page::Settings,
                    Page::StatisticsMenu, Page::WeeklyRanks, Page::ScoreRanks, Page::Match})
    add(page);
  MainScreen::add(GameState::CAN_PLAY_FIRST, "أحمد", 3, 5, 500);
  MainScreen::add(GameState::FINISHED, "نور الهدى", 14, 9, 200000);
  open();
  picture("pages");
}

TEST_F(MainScreenPages, LinksLeadToThem) {
  add(Page::Settings);
  open();
  // Only the settings are registered. The link to the shop must do nothing and must not keep the
  // next link from working.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!shop");  // a page that isn't there
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.settle();
  EXPECT_TRUE(player.sees("Some Page"));
}

TEST_F(MainScreen, CelebratesANewLevel) {
  MainScene& scene = open();
  // Calls the handler directly with the data of such a message.
  MessagePipe::ChangeLevelHandler(Json::object({{"change_level", true}, {"level", 13}, {"max_xp", 500}, {"reward_coin", 50}}));
  player.step(0.5);
  picture("level-up");
  // The back key has to close the celebration before the rating popup is brought up.
  player.back();
  player.step(0.5);
  EXPECT_FALSE(player.sees("Level Up"));
  scene.rateUsPopup->ParseRateUsPopupData();
  scene.rateUsPopup->ShowRateUsPopup();
  player.step(0.5);
  picture("rate-1");
  player.tap("RateUp_ItsGood");
  player.step(0.5);
  picture("rate-2");
}

}  // namespace
}  // namespace velmora
