/*
 * Writes short scene descriptions to files, loads them as templates and checks the components they
 * name, without the full pages of the game. Attributes refer to other nodes by id, so each
 * description carries just the nodes its component needs. A component is then driven by taps or
 * direct calls and judged by its texts, sizes, stored preferences or active nodes. Language, link
 * opener and resource folders are shared by the program, so whatever a test changes there is set
 * back.
 */
#include "core/localization.h"
#include "engine/label.h"
#include "engine/preferences.h"
#include "engine/resources.h"
#include "engine/scene_file.h"
#include "features/factory/category_list.h"
#include "features/ranking/record_ranklist.h"
#include "platform/links.h"
#include "support/services_fixture.h"

namespace velmora {
namespace {

// What a scene file can place by a few lines alone.
struct SceneParts : GameParts {
  // Every test here also fails if anything was logged as an error, even when its own checks hold.
  ~SceneParts() override {
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"});
  }
  Node& make(const std::string& text) {
    static int count = 0;  // files are read once
    const std::string name = "part" + std::to_string(++count);
    Files::write(folder / ("templates/" + name + ".xml"), text);
    // The temporary folder is listed along with the real assets, so a description may still use
    // the game's own pictures and fonts.
    Resources::setFolders({folder.path(), SOURCE_DIR "/assets", BUILD_DIR "/assets"});
    Node& made = instantiate(name, stage.root());
    player.step();
    return made;
  }
};

TEST_F(SceneParts, ATextHasWhatBelongsAroundIt) {
  const std::string text =
      "<node><Label/><TextLocaliserUI localisedString='You' textToAppendBefore=':' "
      "textToAppendAfter='!'/></node>";
  EXPECT_EQ(make(text).need<Label>().text(), ":" + Localization::GetText("You") + "!");
  // In English the ':' meant for the front goes behind the text and the '!' is left out, so the
  // result is not a mirror image of the first one.
  Localization::currentLanguage = Language::Eng;
  EXPECT_EQ(make(text).need<Label>().text(), Localization::GetText("You") + ":");
  Localization::currentLanguage = Language::Ar;
}

TEST_F(SceneParts, AButtonGivesWayToATap) {
  const Node& button = *make(R"(<node><AnimationController _buttonElement="ok"/>
      <node id="ok" name="Ok" size="200 100"><Image/><Button click="PlayTapAnimation"/></node></node>)")
                            .child("Ok");
  player.tap("Ok");
  // Looks at the button while the animation runs, when it is narrower than 200; a further 0.2
  // seconds bring it back to exactly 200.
  player.step(0.05);
  EXPECT_LT(button.width(), 200);
  player.step(0.2);
  EXPECT_EQ(button.width(), 200);
}

TEST_F(SceneParts, WhoeverIsAskedToFollowTheGameCanDoSoOrNeverHearOfItAgain) {
  std::string opened;
  const auto opener =
      std::exchange(Links::opener, [&](const std::string& address) { return opened = address, true; });
  make(R"(<node><SocialPopup/>
      <node name="Follow" pos="0 200" size="200 100"><Image/><Button click="Follow"/></node>
      <node name="Never" size="200 100"><Image/><Button click="Never"/></node>
      <node name="Later" pos="0 -200" size="200 100"><Image/><Button click="NotNow"/></node></node>)");
  // Starts from 1, so that the check after "Later" and "Follow" shows that neither clears it. Only
  // "Never" does.
  Preferences::setInt("shouldShowSocialPopup", 1);
  for (const char* button : {"Later", "Follow"}) {
    // Checked before each tap, so the second pass proves that "Later" opened nothing.
    EXPECT_EQ(opened, "");
    player.tap(button);
  }
  EXPECT_EQ(opened, Settings::link("instagram"));
  EXPECT_EQ(Preferences::getInt("shouldShowSocialPopup"), 1);
  player.tap("Never");
  EXPECT_EQ(Preferences::getInt("shouldShowSocialPopup"), 0);
  // The replaced opener refers to a local string of this test and must not outlive it.
  Links::opener = opener;
}

TEST_F(SceneParts, ACategoryTellsItsBestRecord) {
  // The attributes hold ids, not names: each leads to the node whose label Setup() fills.
  Node& row = make(R"(<node><CategoryCellScript _categoryName="name" _bestScore="best"/>
      <node id="name"><Label/></node><node id="best"><Label/></node></node>)");
  row.need<CategoryCellScript>().Setup(Json::object({{"category_name", "جغرافيا"}, {"best_record", 61}}));
  EXPECT_TRUE(player.sees("جغرافيا") && player.sees("61"));
}

TEST_F(SceneParts, EachTabOfARankingShowsWhatFitsIt) {
  // "both" belongs to the player texts and the clan texts. If the list being left were hidden
  // last, this node would vanish on each change. The names end in a space so that they can be
  // joined and read.
  Node& page = make(R"(<node><RecordRankListController playerTexts="player both" clanTexts="clan both"
        leaderBoardPanels="panel" cupImages="cup" avatar="avatar"/>
      <node id="player" name="player "/><node id="clan" name="clan "/><node id="both" name="both "/>
      <node id="panel" name="panel "/><node id="cup" name="cup "/><node id="avatar" name="avatar "/></node>)");
  using Tabs = RecordRankListController;
  // Calls one tab's handler and joins the names of the page's active children, in the order they
  // are written above.
  const auto shown = [&page](void (Tabs::*tap)()) {
    (page.need<Tabs>().*tap)();
    std::string all;
    for (const Node* part : page.children())
      if (part->active()) all += part->name;
    return all;
  };
  EXPECT_EQ(shown(&Tabs::BestPlayersTabOnClick), "player both panel cup avatar ");
  // This tab hides the texts and the panel but leaves cup and avatar as the previous tab left
  // them. After the players' tab both remain; after the clans' tab, below, nothing does.
  EXPECT_EQ(shown(&Tabs::FriendsTabOnClick), "cup avatar ");
  EXPECT_EQ(shown(&Tabs::BestClansTabOnClick), "clan both panel ");
  EXPECT_EQ(shown(&Tabs::FriendsTabOnClick), "");
}

}  // namespace
}  // namespace velmora
