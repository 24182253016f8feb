/*
 * Shows the main page, the list of categories and the zone popup with the data they would get in
 * the game, and checks where their buttons lead. Callbacks don't open further pages here; they
 * write a word into the shared list asked, which the tests compare in order. openMain() and
 * readHelp() do the steps that tests have in common, and pictures are taken along the way.
 */
#include "config/server_flags.h"
#include "core/utils.h"
#include "features/record/record_category.h"
#include "features/record/record_main_page.h"
#include "features/record/record_zone_popup.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "support/template_pictures.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

// Record mode's pages as players see them, each of which asks for what comes next.
struct RecordPages : TemplatePictures {
  LocalPlayer& me = LocalPlayer::GetInstance();
  std::vector<std::string> asked;

  RecordPages() {
    SceneNavigator::navigationStack = {{.sceneName = SceneNavigator::MainSceneName}};
    ServerFlags::recordMinLevel = 4;
    me.level = 4;
    me.coin->amount = 1250;
    me.hearts.amount = 3;
    me.hearts.lastHeartRevivedAt = Utils::Now();
  }
  ~RecordPages() override {
    // The flag belongs to the whole program and one test changes it, so it is put back for
    // whatever runs next.
    ServerFlags::heartReviveDuration = 5400;
    LocalPlayer::ResetInstance();
  }

  // Joins the page's action and the category it passes on, so that playing category 12 is noted as
  // "play 12" and a wrong id shows up as clearly as a wrong button.
  Callback<int> note(const std::string& what) {
    return [this, what](int category) { asked.push_back(what + " " + std::to_string(category)); };
  }
  RecordMainPage& openMain() {
    auto& main = instantiate("record_main_page", page).need<RecordMainPage>();
    main.Setup([this] { asked.push_back("start"); }, [this] { asked.push_back("categories"); },
               note("ranks"));
    instantiate("navbar", page).need<Navbar>().Show(UpperBar::Main);
    auto& tabs = instantiate("tab_bar", page).need<TabBar>();
    player.step();
    tabs.Show(MainTab::Record);
    player.step(0.5);
    return main;
  }
  void readHelp(const std::string& name, const std::string& line) {
    for (int i = 0; i < 2; ++i) {  // however it was closed, it is the same the next time
      player.tap("Help");
      player.step(0.5);
      EXPECT_TRUE(player.sees("Record Help"));
      std::string all;
      int sections = 0;
      // Joins the labels and counts them in one go. The count catches a section too many or too
      // few even where the expected line is present.
      for (auto* label : player.find("Rows").allInChildren<Label>(false)) all += label->text(), ++sections;
      EXPECT_EQ(sections, name == "main" ? 3 : 2);
      EXPECT_NE(all.find(line), std::string::npos) << all;
      if (!i) picture("record-help-" + name);
      // Closes the help by its own button the first time and by the navigator's way back the
      // second time, so both ways are followed by a check that it is gone.
      i ? SceneNavigator::Back() : player.tap("Close");
      player.step(0.5);
      EXPECT_FALSE(player.sees("Record Help"));
    }
  }
};

// The status is Json and not a string, so that a test can also pass a null.
Json category(int id, const std::string& name, int mine, int best, Json status) {
  return Json::object({{"category_id", id},
                       {"category_name", name},
                       {"my_best_record", mine},
                       {"best_record", best},
                       {"status", std::move(status)}});
}

Json listOf(std::vector<Json> categories) {
  return Json::object({{"data", Json::object({{"category_list", Json::array(std::move(categories))}})}});
}

}  // namespace

TEST_P(RecordPages, TheFirstShowsWhatThePlayerHasReachedAndLeadsOn) {
  me.dailyRecord = 7;
  me.weeklyRecord = 31;
  me.allTimeRecord = 148;
  me.lastScoreRecord = 5;
  auto& main = openMain();
  picture("record-main");
  EXPECT_EQ(main.dailyRecordText->text() + "|" + main.weeklyRecordText->text() + "|" +
                main.bestRecordText->text() + "|" + main.lastRecordText->text(),
            "7|31|148|5");
  for (const char* button : {"Start Record", "Categories", "Record Ranking"}) player.tap(button);
  // The ranking opened from the main page belongs to no single category, which it tells by passing
  // -1.
  EXPECT_EQ(asked, (std::vector<std::string>{"start", "categories", "ranks -1"}));

  // Games raise them while the page is hidden.
  main.node().setActive(false);
  me.allTimeRecord = me.dailyRecord = me.weeklyRecord = me.lastScoreRecord = 12345;
  // The page isn't set up again after the records change, so becoming active must be enough to
  // make it read them anew.
  main.node().setActive(true);
  picture("record-main-large");
  EXPECT_EQ(main.bestRecordText->text(), "12345");
}

TEST_P(RecordPages, BeforeItsLevelTheFirstTellsWhenItOpens) {
  me.level = 3;
  auto& main = openMain();
  picture("record-locked");
  EXPECT_FALSE(player.sees("Start Record"));
  EXPECT_NE(main.description->text().find('4'), std::string::npos);
  // 5459 seconds are 90 minutes and 59 seconds. The help must say 90, so the minutes are rounded
  // down; rounding to the nearest would give 91.
  ServerFlags::heartReviveDuration = 5459;
  readHelp("main", "90");
}

TEST_P(RecordPages, CategoriesAreListedAsLongAsThereIsSomethingToDoInThem) {
  auto& list = instantiate("record_category", page).need<RecordCategory>();
  const auto known = CategoryTable().GetAllData(true);
  // The replies below use known[0] to known[5], so fewer than six categories must end the test
  // here.
  ASSERT_GE(known.size(), 6u);
  auto show = [&](const Json& reply) {
    const RecordCategoryDeserialization read(reply);
    list.Setup(&read, note("play"), note("ranks"));
  };
  // A category that the table doesn't know. If a row for it were still there after the next reply,
  // the count of 4 below would be wrong.
  show(listOf({category(999, "?", 0, 0, "ACTIVE")}));
  // A row needs the exact status "ACTIVE" or a record of the player's own. The first and fifth are
  // active; the second and the last, whose status is null, stay for their records of 3 and 12. The
  // third is closed without a record, and "active" in small letters doesn't count, so four of the
  // six remain.
  show(listOf({category(known[0].id, known[0].title, 0, 88, "ACTIVE"),
               category(known[1].id, known[1].title, 3, 45, "CLOSED"),
               category(known[2].id, known[2].title, 0, 45, "CLOSED"),
               category(known[3].id, known[3].title, 0, 45, "active"),
               category(known[4].id, "الأدب العالمي والشعر الحديث", 1234, 12345, "ACTIVE"),
               category(known[5].id, "Science & Technology", 12, 61, Json())}));
  picture("record-categories");
  const auto rows = list.cellParent->allInChildren<RecordCategoryCell>();
  ASSERT_EQ(rows.size(), 4u);
  for (auto* row : rows) {
    // The play button is tapped in each row, even where the category can't be played. The second
    // and the last category must then add no "play" to the list, only their "ranks".
    player.tap(row->recordBtn->node());
    player.tap(*row->node().child("Ranking"));
  }
  auto id = [&](int which) { return std::to_string(known[which].id); };
  EXPECT_EQ(asked, (std::vector<std::string>{"play " + id(0), "ranks " + id(0), "ranks " + id(1),
                                             "play " + id(4), "ranks " + id(4), "ranks " + id(5)}));
  readHelp("category", text("recordCatHowMissle_five"));

  // Without a reply, the text given as the last argument takes the place of the list. The rows of
  // the earlier reply must go, and the message for an empty list mustn't appear as well.
  list.Setup(nullptr, {}, {}, text("network error"));
  picture("record-failed-categories");
  EXPECT_TRUE(player.sees("network error") && !player.sees("Heading") && !player.sees("No_Topic"));
  EXPECT_TRUE(list.cellParent->allInChildren<RecordCategoryCell>().empty());
  // A reply without any data is read as an empty list and not as an error.
  show(Json::object({}));
  picture("record-no-categories");
  EXPECT_TRUE(player.sees("No_Topic") && !player.sees("Heading"));
}

TEST_P(RecordPages, AZoneSaysWhatItTakesAndBeginsOnce) {
  page.inChildren<Image>()->setPicture("ui/backgroundGame");
  auto& zone = instantiate("record_zone", page).need<RecordZonePopup>();
  auto show = [&](const char* shown) {
    zone.Setup(RecordZone(*Json::parse(shown)), [this] { asked.push_back("question"); });
    player.step(0.3);
  };
  show(R"({"zone_number": 3, "end_zone_reward": 20, "end_zone_question": 12, "answer_time": 9})");
  picture("record-zone");
  EXPECT_TRUE(player.sees(text("level") + " 3") && player.sees("9 " + text("Second")));
  for (int i = 0; i < 3; ++i) {  // however often somebody taps
    player.tap("Enter Zone");
    // A tap only starts the closing; the callback has to wait until the popup is on its way out,
    // or the question would begin beneath it.
    EXPECT_TRUE(asked.empty());
  }
  player.step(0.35);  // and nobody waits for more than its short way
  // Three taps make one call, for a second one would ask for the same question again.
  EXPECT_EQ(asked.size(), 1u);
  EXPECT_FALSE(player.sees("Zone Popup"));

  // The same popup is used again after it has closed. Its card must have turned back to 0, and its
  // button must work once more although the earlier taps had used it up.
  show(R"({"zone_number": 12, "end_zone_reward": 12500, "end_zone_question": 1234, "answer_time": 120})");
  picture("record-zone-large");
  EXPECT_EQ(zone.cardBackground->turn(), 0);
  player.tap("Enter Zone");
  player.step(1);
  EXPECT_EQ(asked.size(), 2u);
}

IN_EVERY_LANGUAGE(RecordPages);
