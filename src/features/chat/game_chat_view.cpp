/*
 * Lays out a chat by hand, from the top down. Add copies the bubble template, fills it, puts it
 * below the last one and stretches the content to fit. Messages in a row from one sender share an
 * avatar strip, which grows with the run and along which the avatar is moved on scrolling. Each
 * place is worked out from the last entries of bubbles_ and sliders_, so messages must be added
 * oldest first.
 */
#include "features/chat/game_chat_view.h"

#include <algorithm>

#include "config/app_constants.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/layout.h"
#include "features/chat/message_text.h"
#include "model/local_player.h"
#include "ui/avatar_controller.h"
#include "ui/hierarchy_utils.h"

namespace velmora {
namespace {

const Registered<MessageBubble> bubbleType("MessageBubble");
const Registered<GameChatView> viewType("GameChatView");

constexpr float kTop = 90, kGap = 50, kGapBeforeRun = 100;  // between the messages
constexpr int64_t kDay = 24 * 3600;

// Today's messages have a time of day, older ones an age.
std::string ageOf(int64_t serverTime) {
  const int64_t now = Utils::LocalNowSeconds(), age = Utils::SecondsSince(serverTime);
  // Days change at local midnight: at 01:00 a message from 23:00 already has an age.
  if (now / kDay == (now - age) / kDay) return Utils::FormatTimeOfDay(Utils::UtcNowSeconds() - age);
  // Rounded up, so 36 hours make 2 days. The minimum of 1 makes sure that find_if meets a unit,
  // even if the message's time is slightly ahead of this clock across midnight.
  const int64_t days = std::max<int64_t>(1, (age + kDay - 1) / kDay);
  // The longest first, since the first that fits is taken: 10 days become 1 week.
  constexpr std::pair<int64_t, const char*> kUnits[] = {
      {360, "Year_Age"}, {30, "Month_Age"}, {7, "Week_Age"}, {1, "Days_Age"}};
  const auto& [length, key] = *std::ranges::find_if(kUnits, [&](auto& unit) { return days >= unit.first; });
  return Utils::Ago(std::to_string(days / length) + " " + Localization::GetText(key));
}

}  // namespace

void MessageBubble::SetContent(const GameChatMessage& message, const std::string& sender, bool isOpponent) {
  showMessage(*text, message.text);
  senderName->setText(sender);
  timestamp->setText(ageOf(message.time));
  userPointer->setActive(!isOpponent);
  opponentPointer->setActive(isOpponent);
  if (!isOpponent)
    for (auto& label : {text, senderName, timestamp}) label->setColor(Color());

  constexpr float kBetween = 40;  // name and time
  const float margins = node().width() - text->node().width();
  const float head = senderName->preferredWidth() + kBetween + timestamp->preferredWidth();
  // The copy still has the template's width, which is the limit. With margins of 60, a head of 200
  // and a text of 500 the bubble becomes 561 wide, if the template is wider.
  const float width = std::max(head, text->preferredWidth()) + margins + 1;
  node().setWidth(std::min(width, node().width()));
  // After the width, since the text's height depends on where its lines break.
  node().setHeight(node().height() - text->node().height() + text->preferredHeight());
}

void MessageBubble::describe(Describe& t) {
  using M = MessageBubble;
  t.members<&M::text, &M::senderName, &M::timestamp, &M::userPointer, &M::opponentPointer>();
}

void GameChatView::created() { scroll->scrolled.add({this, &GameChatView::OnMessagesScrollChanged}); }

void GameChatView::Add(const GameChatMessage& message, const AbstractPlayer& opponent) {
  const AbstractPlayer& me = LocalPlayer::GetInstance();
  const bool isOpponent = message.senderId != me.id;
  const AbstractPlayer& sender = isOpponent ? opponent : me;
  ShowGuide(false);

  Node& made = HierarchyUtils::Duplicate(*bubble, *content);
  made.need<MessageBubble>().SetContent(message, isOpponent ? sender.username : Localization::GetText("Me"),
                                        isOpponent);
  // The template stands on the player's own side; for the opponent it is mirrored to the left.
  if (isOpponent) {
    made.setAnchors({0, 1}, {0, 1});
    made.setPivot({0, 1});
    made.setX(-made.position().x);
    made.need<Button>().click = {this, [opponent](GameChatView& view) {
                                   view.userPopup->ShowPopup(opponent, view.node().parent(), true, false);
                                 }};
  }
  const bool newRun = bubbles_.empty() || bubbles_.back().senderId != message.senderId;
  float y = -kTop;
  if (!bubbles_.empty()) {
    const Node& previous = *bubbles_.back().node;
    // y falls downwards: below a bubble at -90 that is 80 high, the same sender's next stands at
    // -220, another sender's at -320.
    y = previous.position().y - previous.height() - kGap - (newRun ? kGapBeforeRun : 0);
  }
  made.setY(y);
  // The first message begins a run too, so sliders_ has an entry when its last one is read below.
  if (newRun) AddAvatarSlider(y, sender, isOpponent);
  Node& strip = sliders_.back().slider->node();
  // From the top of the run to the foot of this bubble: 210 for a run from -90 whose latest is at
  // -220 and 80 high.
  strip.setHeight(sliders_.back().homeY - y + made.height());
  content->setHeight(-y + made.height() + kGap);
  bubbles_.push_back({made, message.senderId});
}

void GameChatView::AddAvatarSlider(float y, const AbstractPlayer& player, bool isOpponent) {
  Node& strip = HierarchyUtils::Duplicate(*avatarSlider, *content);
  const float x = isOpponent ? strip.width() / 2 : -strip.width() / 2, side = isOpponent ? 0 : 1;
  strip.setAnchors({side, 1}, {side, 1});
  strip.setPosition({x, y});
  auto& avatar = *strip.inChildren<AvatarController>();
  avatar.CreateAvatar(*player.avatar);
  avatar.DeleteBkg();
  sliders_.push_back({strip.need<ChatAvatarSlider>(), y});
}

void GameChatView::OnMessagesScrollChanged() {
  for (auto& [slider, homeY] : sliders_) slider->ShowSlideAvatar(*content, homeY);
}

// Both lists are emptied together, so that the next Add begins at the top with a strip of its own.
void GameChatView::ClearChatView() {
  for (auto& shown : bubbles_) shown.node->destroy();
  for (auto& strip : sliders_) strip.slider->node().destroy();
  bubbles_.clear();
  sliders_.clear();
  content->setHeight(0);
  ScrollToEnd();
  ShowGuide(true);
}

void GameChatView::ShowGuide(bool shown) {
  startChattingGuide->setActive(shown && AppConstants::startChattingGuide);
}

void GameChatView::describe(Describe& t) {
  using G = GameChatView;
  t.members<&G::scroll, &G::content, &G::bubble, &G::avatarSlider, &G::startChattingGuide, &G::userPopup>();
}

}  // namespace velmora
