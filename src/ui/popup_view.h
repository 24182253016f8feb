#pragma once
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "config/menu_item_data.h"
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// One cell of a popup's menu: a button with a text and perhaps a picture.
class ButtonView : public Component {
 public:
  Ref<Button> button;
  Ref<Label> text;
  Ref<Image> icon;
  static void describe(Describe& t);
};

// What a popup says and offers. What is left out isn't shown.
struct PopupContent {
  std::string title;  // empty: the template's own
  Ref<Node> content;  // moves into the popup
  std::optional<std::string> message;
  bool namesPlayer = false;          // or a code: digits stay as they are written
  std::vector<std::string> buttons;  // their texts, the main one first
  std::vector<Action> actions;       // of the buttons, in the same order; an empty one only closes
  Action dismissed;                  // when it is closed without a button: by the back key or its cross
  bool cross = false;                // beside buttons of which none says no; without any it is there
  bool greenButtons = false;
  bool showImageContainer = false;
  bool titleIcon = false;  // in place of the title
  bool shine = false;
  std::string titleSprite;  // a picture's name
  bool nativeAd = false;
};

// The general popup: a question, a message, a choice. A button closes it and then runs its action, which may
// open the next one at once. Actions reach their owner also when that is closed by then.
//
//   tell("Error", GetText("have_unfinished_game"));
//   ask("Give_Up", GetText("Do_You_Want_To_GiveUp"), {this, &GamePage::GiveUp});
//   PopupView::Open({.message = ..., .buttons = {GetText("Invite")}, .actions = {invite}, .shine = true});
class PopupView : public Component {
 public:
  // It lies on the stage, over whatever is open, and goes with the page below it. None while another one is
  // on top, which the player has to answer first.
  static PopupView* Open(const PopupContent& content, const char* templateName = "popup");

  Ref<Node> rect;  // the box that opens and closes
  Ref<Label> popupTitle, popupMessage;
  Ref<Node> ImageContainer;
  Ref<Image> headerContentImage, titleImage, titleIcon;
  Ref<Node> popUpContentBox;
  std::vector<Ref<Node>> Buttons;  // the first holds one button, the second two, and so on
  Ref<Node> buttonViewPanel;       // of the menu
  std::vector<Ref<ButtonView>> buttonViews;
  Ref<Node> closeButton;  // the cross: of menus, without buttons, and where PopupContent wants it
  Ref<Node> nativeAd;
  Ref<Image> shineImage;
  Ref<Node> shineTransform;
  float buttonSpacing = 45;  // between the rows of the menu

  PopupView& Setup(const PopupContent& shown);
  // A menu: two items a row, an odd last one as wide as both.
  PopupView& Setup(const std::string& title, const std::string& message,
                   const std::vector<MenuItemData>& items);
  PopupView& SetForceClose();  // a press hides the box at once, whatever comes next
  PopupView& SetHeaderContentImage(Picture picture);
  void SetOnCloseCallback(Action action);  // before it closes, by a button or by ClosePopup

  void ButtonCallback(int index);
  void ClosePopup();
  void closed();  // the navigator tells, whoever closed it

  void update() override;
  void destroyed() override;
  static void describe(Describe& t);

 private:
  Routine pulseShine();
  void placeHeaderDecorations();

  std::vector<Action> buttonActions_;
  Action onCloseAction_, dismissed_;
  bool forceClose_ = false;
};

// Both name the title by its key.
//
// A message to be read. `done` runs once it is closed, by its button or otherwise.
void tell(const char* title, const std::string& message, Action done = {});
// "Yes" or "No", which is also the answer of whoever closes it otherwise.
void ask(const char* title, const std::string& message, Action yes, Action no = {});

}  // namespace velmora
