#pragma once
#include <vector>

#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/graphic.h"

namespace velmora {

class TabController;

// One tab. Its first text is the label, its own picture the ground, its second child a mark that shows while
// it is chosen.
class TabButton : public Component, public Touchable {
 public:
  Ref<TabController> tabController;

  void SetOnTabClick(Action action) { onTabClick_ = std::move(action); }  // before the tab is chosen
  void OnPointerClick();

  void clicked(const Touch&) override { OnPointerClick(); }
  static void describe(Describe& t);

 private:
  Action onTabClick_;
};

// A row of tabs with a page for each. Choosing one slides its page in, or shows it at once. Touches are off
// while pages slide, and popups don't close.
class TabController : public Component {
 public:
  static constexpr const char* kTransition = "tabcontrollerTransition";
  using OnSlideFinished = Event<Ref<Node>>;

  std::vector<Ref<TabButton>> tabButtons;
  Ref<Node> tabControllerBar;            // slides under the chosen tab
  Ref<Node> defaultTab;                  // the one whose page the scene shows
  std::vector<Ref<Node>> objectsToSwap;  // the pages, in the order of their tabs
  bool isSlide = false;
  bool isShade = false;             // without a bar: the other tabs' grounds are faint instead of hidden
  OnSlideFinished onSlideFinished;  // for each page that has slid, with the chosen tab

  void SelectTab(TabButton& button);
  void SetInputEnabled(bool enabled);  // touches on the canvas that the tabs lie on

  void started() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void AnimationReset();
  void MoveToTab(TabButton& button);
  void slidePage(Node& page, bool in, float from, Ref<Node> chosen);

  Ref<TabButton> selectedTab_, previousTab_;
  float slideDuration_ = 0.3f;
};

}  // namespace velmora
