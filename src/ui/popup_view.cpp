/*
 * Fills a popup copied from a template with texts, buttons and actions, and runs the chosen action
 * after closing it. A press goes through ButtonCallback to ClosePopup, which hands over to the
 * navigator; that calls closed() back, where the action for a dismissal runs. A button empties
 * that action first, so that a press and a dismissal don't both answer. The shine and the icon at
 * the header are placed anew frame by frame while they show.
 */
#include "ui/popup_view.h"

#include "core/clock.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "engine/layout.h"
#include "engine/scene_file.h"
#include "ui/bars/tab_controller.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<ButtonView> buttonViewType("ButtonView");
const Registered<PopupView> popupViewType("PopupView");

float frameTime() { return static_cast<float>(Clock::frame()); }

void show(const Ref<Node>& node, bool shown) {
  if (node) node->setActive(shown);
}

void show(Image& image, const std::string& picture) {
  image.setPicture(picture);
  image.node().setActive(true);
}

}  // namespace

void ButtonView::describe(Describe& t) {
  t.members<&ButtonView::button, &ButtonView::text>().optional<&ButtonView::icon>();
}

void PopupView::describe(Describe& t) {
  using P = PopupView;
  t.members<&P::rect, &P::popupTitle, &P::popupMessage, &P::Buttons, &P::buttonViews, &P::buttonSpacing>()
      .optional<&P::ImageContainer, &P::headerContentImage, &P::titleImage, &P::titleIcon,
                &P::popUpContentBox, &P::buttonViewPanel, &P::nativeAd, &P::closeButton, &P::shineImage,
                &P::shineTransform>()
      .handlers<&P::ButtonCallback, &P::ClosePopup>();
}

// Takes over the content node: it ends up in the popup, or is destroyed when the navigator refuses
// to open one.
PopupView* PopupView::Open(const PopupContent& content, const char* templateName) {
  if (content.content) content.content->setActive(false);  // it has no width before it is in its box
  auto* popup = SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared(templateName), nullptr);
  if (popup)
    popup->Setup(content);
  else if (content.content)
    content.content->destroy();
  return popup;
}

// `done` stands for both ways out, yet runs once, since a press clears the dismissal.
void tell(const char* title, const std::string& message, Action done) {
  PopupView::Open({.title = GetText(title),
                   .message = message,
                   .buttons = {GetText("OK")},
                   .actions = {done},
                   .dismissed = done});
}

void ask(const char* title, const std::string& message, Action yes, Action no) {
  PopupView::Open({.title = GetText(title),
                   .message = message,
                   .buttons = {GetText("Yes"), GetText("No")},
                   .actions = {std::move(yes), no},
                   .dismissed = no});
}

PopupView& PopupView::Setup(const PopupContent& shown) {
  for (auto& label : {popupTitle, popupMessage})
    label->changeStyle([&](TextStyle& style) { style.preserveNumbers = shown.namesPlayer; });
  if (!shown.title.empty()) popupTitle->setText(shown.title);
  // An empty title leaves the template's text in place, so the label itself is asked.
  popupTitle->node().setActive(!popupTitle->text().empty() || shown.titleIcon);
  show(nativeAd, shown.nativeAd);
  if (!shown.titleSprite.empty()) show(*titleImage, shown.titleSprite);
  popupTitle->setOn(!shown.titleIcon);  // its line stays free for the icon
  if (titleIcon) titleIcon->node().setActive(shown.titleIcon);
  show(shineTransform, shown.shine);
  if (shown.shine) start(pulseShine());
  if (shown.content) {
    shown.content->setParent(*popUpContentBox);
    shown.content->setScale({1, 1});
    shown.content->setIndex(0);
    shown.content->setActive(true);
    popUpContentBox->setActive(true);
  }
  if (shown.message) {
    std::string lines = *shown.message;
    replaceAll(lines, "\\n", "\n");  // as texts are written in their table
    popupMessage->setText(lines);
    popupMessage->node().setActive(true);
  }
  show(closeButton, shown.cross || shown.buttons.empty());
  if (!shown.buttons.empty()) {
    // Two buttons take Buttons[1], the row made for two. at() throws if the template has no such
    // row or too few buttons in it.
    Node& row = *Buttons.at(shown.buttons.size() - 1);
    row.setActive(true);
    const auto buttons = row.allInChildren<Button>();
    for (size_t i = 0; i < shown.buttons.size(); ++i) {
      Node& button = buttons.at(i)->node();
      button.inChildren<Label>()->setText(shown.buttons[i]);
      if (shown.greenButtons) button.need<Image>().setPicture("ui/button");
    }
  }
  buttonActions_.clear();
  for (const auto& action : shown.actions) buttonActions_.push_back(action.pinned());
  dismissed_ = shown.dismissed.pinned();
  show(ImageContainer, shown.showImageContainer);
  placeHeaderDecorations();
  return *this;
}

PopupView& PopupView::Setup(const std::string& title, const std::string& message,
                            const std::vector<MenuItemData>& items) {
  if (titleImage) titleImage->node().setActive(false);
  show(closeButton, true);
  popupTitle->setText(title);
  popupTitle->node().setActive(!title.empty());
  if (!message.empty()) {
    popupMessage->setText(message);
    popupMessage->node().setActive(true);
  }
  buttonActions_.clear();
  for (size_t i = 0; i < items.size(); ++i) {
    const MenuItemData& item = items[i];
    ButtonView& cell = *buttonViews.at(i);
    buttonActions_.push_back(item.action.pinned());
    if (!item.icon.empty()) show(*cell.icon, item.icon);
    if (item.color != ThemeColors::NoColor) cell.button->node().need<Image>().setColor(item.color);
    cell.text->setText(item.title);
    cell.button->node().setActive(true);
  }
  if (items.size() % 2) {
    // With 3 items the third stretches across the panel: its anchors span the full width and the
    // size delta adds nothing to that, while its height is kept.
    Node& last = buttonViews[items.size() - 1]->button->node();
    last.setAnchors({0, 1}, {1, 1});
    last.setSizeDelta({0, last.height()});
  }
  // 3 items give (3 + 1) / 2 = 2 rows; with cells 100 high and a spacing of 45 the panel becomes
  // 290 high.
  const auto rows = static_cast<float>((items.size() + 1) / 2);
  buttonViewPanel->setHeight(rows * (buttonViews.at(0)->button->node().height() + buttonSpacing));
  buttonViewPanel->setActive(true);
  return *this;
}

PopupView& PopupView::SetForceClose() {
  forceClose_ = true;
  return *this;
}

PopupView& PopupView::SetHeaderContentImage(Picture picture) {
  show(*headerContentImage, picture.name);
  return *this;
}

void PopupView::SetOnCloseCallback(Action action) { onCloseAction_ = action.pinned(); }

void PopupView::ButtonCallback(int index) {
  if (forceClose_) {
    rect->setActive(false);
    show(shineTransform, false);
    if (titleIcon) titleIcon->node().setActive(false);
  }
  const size_t i = static_cast<size_t>(index);
  // Copied out first, because closing may end in destroyed(), which clears the list. An index
  // beyond the list, or a negative one, which the cast makes huge, gives an empty action.
  const Action action = i < buttonActions_.size() ? buttonActions_[i] : Action();
  dismissed_ = {};
  ClosePopup();
  action();
}

void PopupView::ClosePopup() {
  // While the tabs change the popup stays open, and its close callback isn't run.
  if (UiAnimations::IsTweening(TabController::kTransition)) return;
  onCloseAction_();
  SceneNavigator::BackFrom(*this);
  show(shineTransform, false);
  if (titleIcon) titleIcon->node().setActive(false);
}

// Emptied before it runs, so that a second report, even from within the action, finds nothing to
// do.
void PopupView::closed() { std::exchange(dismissed_, {})(); }

void PopupView::update() {
  // The step is scaled by the frame time: 30 a second, or 0.5 in a frame of 1/60 second.
  if (shineTransform && shineTransform->shown())
    shineTransform->setTurn(shineTransform->turn() + 30 * frameTime());
  placeHeaderDecorations();
}

void PopupView::destroyed() {
  buttonActions_.clear();
  onCloseAction_ = dismissed_ = {};
}

// On the upper edge of the box, which is as high as its text needs.
void PopupView::placeHeaderDecorations() {
  // A box 400 high puts them 200 above its middle. Repeated every frame, this follows a box whose
  // height changes.
  const Vec2 top{0, rect->height() / 2};
  if (shineTransform && shineTransform->shown()) shineTransform->setLocalPosition(top);
  if (titleIcon && titleIcon->node().shown()) titleIcon->node().setLocalPosition(top);
}

Routine PopupView::pulseShine() {
  // One round takes about 2.4 seconds: 0.7 down from 1 to 0.3, then 1.7 up to 2, of which the last
  // second is the rest at full light.
  float value = 1;
  while (true) {
    for (; value > 0.3f; value = std::max(0.3f, value - frameTime())) {
      shineImage->setAlpha(value);
      co_await nextFrame();
    }
    for (; value <= 2; value += frameTime()) {  // above 1 it rests at full light
      shineImage->setAlpha(value);
      co_await nextFrame();
    }
    // Looked at once a round, so after the shine is hidden the routine still runs on to the end of
    // its round.
    if (!shineImage->node().shown()) co_return;
    value = 1;
  }
}

}  // namespace velmora
