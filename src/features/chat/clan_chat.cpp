/*
 * Shows a clan's feed in a scrolling list and lets the player write to it. The list works on
 * shown_, a copy of the clan's entries; Refresh compares that copy with the feed as it is now and
 * replaces just the stretch that differs. Push events, an own message and a new Setup all end in
 * Refresh. The bar to write in fades in with ShowInputField and goes through HideInputField and
 * CloseInputField, while isInputFieldShown_ stays true until it is fully closed.
 */
#include "features/chat/clan_chat.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "features/chat/message_text.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<ClanChatController> chatType("ClanChatController");
static constexpr float kFadeTime = 0.3f;

// An entry that isn't a chat message counts as news whoever it is about; a chat message does
// unless the player wrote it.
static bool isNews(const ClanFeed::Entry& entry) {
  const auto* message = dynamic_cast<const ClanChatMessageEvent*>(entry.get());
  return !message || message->senderId != LocalPlayer::GetInstance().id;
}

void ClanChatController::created() {
  chatInputField->ended.add({this, [](ClanChatController& chat) {
                               if (chat.chatInputField->keyboard() == InputField::Keyboard::Done)
                                 chat.SendMessage();
                               chat.start(chat.HideInputField());
                             }});
}

void ClanChatController::enabled() {
  using enum PushEventType;
  for (auto type : {CLAN_MESSAGE, CLAN_LEAVE, CLAN_USER_DEMOTE, CLAN_USER_PROMOTE, CLAN_USER_ACCEPTED,
                    PENDING_JOIN_REQUEST, CLAN_USER_REJECTED, CLAN_KICK, CLAN_USER_DONATE})
    MessagePipe::StartListening(type, {this, &ClanChatController::Refresh});
  // Events that came while nobody listened are caught up with here. Before the first Setup there
  // is no clan, and Refresh returns at once.
  Refresh();
}

void ClanChatController::disabled() {
  MessagePipe::StopListening(this);
  // Leaving in the middle of a fade also ends here, as the flag is still set then, so the button
  // and the bars are back next time.
  if (isInputFieldShown_) CloseInputField();
}

void ClanChatController::Setup(std::shared_ptr<ClanModel> clan, Ref<TabBar> tabBar) {
  node().setActive(true);
  // Asked before clanModel_ is replaced. The same clan loaded anew has the same id, so shown_
  // stays and Refresh applies only the differences.
  const bool isOther = !clanModel_ || clanModel_->id != clan->id;
  clanModel_ = std::move(clan);
  tabBar_ = tabBar;
  if (isOther) {
    shown_ = clanModel_->clanEvents.entries();
    chatScrollView->totalCount = static_cast<int>(shown_.size());
    ShowLatest();
    ClanModel::TellOfSeeing();
  }
  Refresh();
}

void ClanChatController::ShowLatest() { chatScrollView->RefillCells(chatScrollView->totalCount); }

// Also after the clan has been loaded anew: who reads older entries goes on where they are.
void ClanChatController::Refresh() {
  if (!clanModel_) return;
  const auto& now = clanModel_->clanEvents.entries();
  auto isSame = [](const ClanFeed::Entry& a, const ClanFeed::Entry& b) { return isSameEntry(*a, *b); };
  // The equal entries at the front are skipped, then those at the back. The second search stops
  // where the first one ended, so that no entry is counted twice. From A B C to A C gives from 1,
  // removed 1, added 0; from A B to A B C gives from 2, removed 0, added 1.
  const auto [oldFrom, newFrom] = std::ranges::mismatch(shown_, now, isSame);
  const auto [oldTo, newTo] = std::mismatch(shown_.rbegin(), std::make_reverse_iterator(oldFrom),
                                            now.rbegin(), std::make_reverse_iterator(newFrom), isSame);
  // Worked out before shown_ is overwritten, which makes the iterators into it invalid.
  const auto from = static_cast<int>(oldFrom - shown_.begin());
  const auto removed = static_cast<int>(oldTo.base() - oldFrom),
             added = static_cast<int>(newTo.base() - newFrom);
  // Asked before the cells change, since added entries would move the end away from a reader who
  // was there.
  const bool follows = chatScrollView->atEnd();
  shown_ = now;
  if (removed || added) chatScrollView->ReplaceCells(from, removed, added);
  chatScrollView->RefreshCells();  // names and roles are those of today
  noMessages->setActive(shown_.empty());
  if (std::any_of(now.begin() + from, now.begin() + from + added, isNews)) ClanModel::TellOfSeeing();
  if (follows && added) ScrollToBottom();
}

void ClanChatController::ScrollToBottom() {
  // The further from the end, the larger the value: 0.3 at position 1, 0.8 at position 0.
  chatScrollView->GlideToEnd((1 - chatScrollView->normalizedPosition()) * 0.5f + 0.3f);
}

void ClanChatController::SendMessage() {
  const std::string text = chatInputField->text();
  if (isBlank(text)) return;
  const auto message = std::make_shared<ClanChatMessageEvent>(text);
  chatInputField->setText("");
  message->Send();
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "ClanSendChat", {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"ClanID", clanModel_->id}});
  // Refresh finds the message only once it is in the feed. The scrolling after it is for an own
  // message sent while reading older entries, where Refresh alone would stay in place.
  clanModel_->clanEvents.Add(message);
  Refresh();
  ScrollToBottom();
}

void ClanChatController::ShowPlayer(const AbstractPlayer& player) {
  // The player passed in may come from an old entry, so the clan's present member is preferred;
  // who has left is shown as passed.
  const auto member = clan().GetMemberByPlayerId(player.id);
  userPopup->ShowPopup(member ? *member : player, node().root(), true, false);
}

void ClanChatController::ShowInputField() {
  isInputFieldShown_ = true;
  // Stays off until CloseInputField, so the button can't open the bar again while it fades out.
  enableChatButton->touchable = false;
  Tween::fade(*enableChatButton, 0, kFadeTime);
  if (tabBar_) tabBar_->Show({});
  inputBar->node().setActive(true);
  inputBar->setAlpha(0);
  Tween::fade(*inputBar, 1, kFadeTime).then({this, [](ClanChatController& chat) {
                                               chat.chatInputField->Activate();
                                             }});
}

// Not under the finger that has ended the edit: it may be on the way to send it.
Routine ClanChatController::HideInputField() {
  co_await until([] { return !Input::touching(); });
  co_await endOfFrame();
  Tween::fade(*enableChatButton, 1, kFadeTime);
  Tween::fade(*inputBar, 0, kFadeTime).then({this, &ClanChatController::CloseInputField});
}

void ClanChatController::CloseInputField() {
  isInputFieldShown_ = false;
  Tweens::killOn(*enableChatButton);  // the player may have left while they began
  Tweens::killOn(*inputBar);
  inputBar->node().setActive(false);
  enableChatButton->setAlpha(1);
  enableChatButton->touchable = true;
  SceneNavigator::ShowBars();
}

void ClanChatController::describe(Describe& t) {
  using C = ClanChatController;
  t.members<&C::chatScrollView, &C::noMessages, &C::userPopup, &C::enableChatButton, &C::inputBar,
            &C::chatInputField>()
      .handlers<&C::ShowInputField, &C::SendMessage>();
}

}  // namespace velmora
