#pragma once
#include <string_view>
#include <vector>

#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/label.h"
#include "features/events/event_model.h"

namespace velmora {

// A request in the inbox, with its two answers.
class RequestCellView : public Component {
 public:
  Ref<Label> title, description, note;
  Ref<Button> yesBtn, noBtn;

  void SetValues(const RequestCellContent& content);
  static void describe(Describe& t);
};

// A piece of news there.
class NewsCellView : public Component {
 public:
  Ref<Label> title, description;

  void SetValues(const std::string& title, Color titleColor, const std::string& description);
  static void describe(Describe& t);
};

// One tab of the inbox, on the object of its page: its cells, the newest on top, with a line below each. It
// is known by its object's name.
class EventSceneTab : public Component {
 public:
  Ref<Button> tabButton;
  Ref<Node> tabContent;  // holds the cells, their lines and nothing else
  Ref<Node> noEventMsg;  // seen while there are none
  Ref<ScrollView> scrollRect;

  void Select();
  void Deselect();
  float GetButtonX() const;

  // A new cell from the template. Its name tells it from the others of the tab.
  Node& InsertCell(Node& cellTemplate, const std::string& name);
  void RemoveCell(std::string_view name);
  void Clear();
  static void describe(Describe& t);

 private:
  void showButton(Color color);
};

// The inbox: a popup with a tab for each kind of event. What it shows is the controller's business.
class EventSceneView : public Component {
 public:
  static constexpr const char *TAB_EVENTS = "events", *TAB_REQUESTS = "requests", *TAB_NEWS = "news";

  std::vector<Ref<EventSceneTab>> tabs;
  Ref<Node> tabIndicator;  // under the chosen tab's button
  Action closed;           // by its button or by the back key

  void ChangeTab(std::string_view tab);  // the first one when there is none of that name
  void OpenPopup(std::string_view tab);
  void ClosePopup();
  void HoldTouches();  // for a moment: a cell that has come or gone by itself has moved the others
  EventSceneTab& GetTab(std::string_view name) const;

  void created() override;
  static void describe(Describe& t);

 private:
  Ref<EventSceneTab> currentTab_;
};

}  // namespace velmora
