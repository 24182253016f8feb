/*
 * Takes pictures of popups, a page and the tutorial from their templates, with everyday texts and
 * with very long ones, and then loads every template and scene once. The picture tests share a
 * page on which each popup is opened, filled, pictured and closed before the next. Texts come from
 * localization keys, so the same code serves every language. The last tests need no page: they go
 * through the names of all resources, so a newly added file is covered without a change here.
 */
#include "engine/particles.h"
#include "engine/resources.h"
#include "support/template_pictures.h"
#include "ui/back_button.h"
#include "ui/badge_view.h"
#include "ui/guide_view.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/theme_colors.h"
#include "ui/tutorial_manager.h"

namespace velmora {
namespace {

struct Templates : TemplatePictures {
  // Closes the popup and lets 0.2 seconds pass, so that it is gone before the next picture. The
  // popup is filled through a callback because it exists only within this call.
  void popup(const std::string& name, const std::function<void(PopupView&)>& fill) {
    fill(*SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("popup"), page));
    picture(name);
    SceneNavigator::Back();
    player.step(0.2);
  }
  // The name is for finding the node, as the tutorial does, while the key selects the caption. The
  // two may differ, as with "Shop" and "Yes".
  Node& button(const char* name, const char* key, const char* picture, float y) {
    Node& made = instantiate("button", page);
    made.name = name;
    made.setY(y);
    made.need<Image>().setPicture(picture);
    made.child("Text")->need<Label>().setKey(key);
    return made;
  }
};

TEST_P(Templates, Popups) {
  popup("popup-one", [](PopupView& p) {
    p.Setup({.title = text("Error"), .message = text("network error"), .buttons = {text("OK")}});
  });
  popup("popup-two", [](PopupView& p) {
    p.Setup({.title = text("Give_Up"),
             .message = text("Do_You_Want_To_GiveUp"),
             .buttons = {text("Yes"), text("No")}});
  });
  popup("popup-three", [](PopupView& p) {
    p.Setup({.message = text("RateUp_YourOpinion"),
             .buttons = {text("RateUp_ItsGood"), text("RateUp_ItIsNotGood"), text("OK")},
             .titleIcon = true,
             .shine = true});
  });
  popup("popup-four", [](PopupView& p) {
    p.Setup({.message = text("Want_To_Go_To_Shop"),
             .buttons = {text("Yes"), text("No"), text("OK"), text("Retry")},
             .showImageContainer = true});
    p.SetHeaderContentImage({"Images/popup/gift"});
  });
  popup("popup-menu", [](PopupView& p) {
    // Five entries, an odd number, so the last one stands alone in its row and is widened.
    p.Setup(text("Game_Shaking"), text("What_Kind_Of_Game"),
            {{.title = text("Yes")},
             {.title = text("OK"), .icon = "icons/chat"},
             {.title = text("Retry"), .color = ThemeColors::GetRed(1)},
             {.title = text("CallSupport"), .icon = "icons/mail"},
             {.title = text("No")}});
  });
  // Not opened through popup(), so nothing closes it and the loading overlay is then pictured
  // above it.
  LinkPopup::Setup(Json::object({{"message", text("network error")}}), [] {});
  picture("popup-link");
  Loading::SetActive(true);
  picture("loading");
}

TEST_P(Templates, APageWithItsButtonsAndAFirstStep) {
  Node& header = instantiate("page_header", page);
  header.child("Title")->need<Label>().setKey("Game_Rules");
  header.inChildren<BackButton>()->showInfoButton();
  Node& play = button("Play", "OK", "ui/button", 300);
  button("Retry", "Retry", "ui/buttonSecond", 140);
  button("Give up", "Give_Up", "ui/buttonDanger", -20);
  Node& shop = button("Shop", "Yes", "ui/buttonOffer", -180);
  // Above the badge's limit of 99, so the picture shows "+99".
  instantiate("badge", shop).need<BadgeView>().ShowBadge(120);
  // Taken before the tutorial is added, which would otherwise cover the page.
  picture("page");

  Node& tutorials = page.add("Tutorials");
  auto& manager = tutorials.add<TutorialManager>();
  manager.guideView = SceneFile::shared("guide");
  // The step finds its target by name: tutorialObjectName below must equal the name of a node in
  // this list, here "Play".
  manager.sceneTutorialObjects = {play};
  auto& step = tutorials.add<Tutorial>();
  step.id = "0";
  step.tutorialObjectName = "Play";
  step.titleKey = "Tutorial0_Title";
  step.descriptionKey = "Tutorial0_Text";
  step.isForce = step.isShining = true;
  // The key must equal the id given to the step above.
  manager.SelectTutorial({{"0", {}}});
  picture("tutorial");
}

// As long as a server, a translation or a player may make them.
TEST_P(Templates, LongTexts) {
  // Ends in a space so that it can be joined to itself or to a name. The message below repeats it
  // three times.
  const std::string sentence = text("Tutorial0_Text") + " " + text("network error") + " ";
  const std::string name = "MohammedAlMutawa";
  popup("long-two", [&](PopupView& p) {
    p.Setup({.title = text("Do_You_Want_To_GiveUp") + " " + name,
             .message = sentence + sentence + name + " " + sentence,
             .buttons = {text("Do_You_Want_To_GiveUp"), text("Want_To_Go_To_Shop")}});
  });
  popup("long-menu", [&](PopupView& p) {
    p.Setup(text("Want_To_Go_To_Shop"), sentence,
            {{.title = text("Do_You_Want_To_GiveUp")},
             {.title = text("Want_To_Go_To_Shop"), .icon = "icons/chat"},
             {.title = text("CallSupport"), .icon = "icons/mail"}});
  });
  instantiate("page_header", page).child("Title")->need<Label>().setText(sentence);
  // The guide gets a node of its own as parent, apart from the header already on the page.
  Node& tip = instantiate("guide", page.add("Lit"));
  tip.need<GuideView>().CreateGuide(text("network error"), sentence + name, ArrowDirection::DownMiddle);
  picture("long-page");
}

// Parameterized tests run only once their suite is instantiated, so a new fixture of this kind
// needs such a line too.
IN_EVERY_LANGUAGE(Templates);

// Sparks start from the middle of their node, which needs a size to be drawn at all.
TEST(SceneFiles, AllSparksCanBeSeen) {
  for (const auto& name : Resources::names(Resources::Kind::Template)) {
    const auto made = SceneFile::make(name);
    for (const auto* sparks : made->allInChildren<Particles>(true))
      EXPECT_GT(sparks->node().width() * sparks->node().height(), 0) << name;
  }
}

TEST(SceneFiles, AllLoad) {
  // Called for its effect alone: this test has no fixture that would have set up a stage before
  // the files are loaded.
  Stage::get();
  // A file that throws is reported by name and the loop goes on, so one broken file does not hide
  // the next.
  for (const auto& name : Resources::names(Resources::Kind::Template))
    EXPECT_NO_THROW(SceneFile::make(name)) << name;
  for (const auto& name : Resources::names(Resources::Kind::Scene))
    EXPECT_NO_THROW(SceneFile::scene(name)) << name;
}

}  // namespace
}  // namespace velmora
