/*
 * Runs the chat with the opponent of the current game: the way in, the conversation, the unseen
 * badge and the menu to report, erase or block. Messages come from two sides, pushes and fetched
 * pages, and may come in either order, so heard_, unheard_, meanwhile_ and written_ track what has
 * been seen from which side and ShowConversation merges them. OpenChat and catchUp both lead
 * there. Replies carry the opponent and the erasure count of their request, and isOpen drops those
 * that no longer fit the page.
 */
#include "features/chat/game_chat.h"

#include <algorithm>
#include <cstdlib>

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "features/chat/message_text.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<GameChat> type("GameChat");

// In seconds: 43200.
constexpr int64_t kOpenAfterLastMove = 12 * 3600;
constexpr int64_t kClockTolerance = 5;  // between the sender's clock and the server's
constexpr const char* kSlidingMenu = "SlidingMenu";

LocalPlayer& me() { return LocalPlayer::GetInstance(); }
PvpGame& game() { return *CurrentGameHolder::Game; }
const Opponent& opponent() { return game().opponent; }
bool isBlocked() { return std::ranges::count(me().blocking, opponent().id) > 0; }

// Pushed and fetched copies are matched by sender, text and nearly the same time: 100 and 105 are
// one message, 100 and 106 are two. The result refers to wanted and must not outlive it.
auto isSame(const GameChatMessage& wanted) {
  return [&wanted](const GameChatMessage& message) {
    return message.senderId == wanted.senderId && message.text == wanted.text &&
           std::abs(message.time - wanted.time) <= kClockTolerance;
  };
}

// Removes the same message from the list, if it is there.
bool take(std::vector<GameChatMessage>& messages, const GameChatMessage& wanted) {
  const auto found = std::ranges::find_if(messages, isSame(wanted));
  if (found == messages.end()) return false;
  // Just the first match goes, so the same word sent twice needs two calls and is paired one for
  // one.
  messages.erase(found);
  return true;
}

void logChat(const char* event) {
  AnalyticsManager::LogParamedEvent(event, {{"PlayerID", me().id},
                                            {"PlayerLVL", me().level},
                                            {"OpponentID", opponent().id},
                                            {"GameID", game().id}});
}

}  // namespace

void GameChat::created() {
  input->ended.add({this, [](GameChat& chat) {
                      if (chat.input->keyboard() != InputField::Keyboard::Done) return;
                      chat.SendChatMessage();
                      chat.input->Activate();  // for the next one
                    }});
}

void GameChat::enabled() {
  if (!CurrentGameHolder::Game) return;
  heard_.clear();
  unheard_.clear();
  written_.clear();
  UpdateUnseenBadge(false);
  start(listenSoon());
}

void GameChat::disabled() { MessagePipe::StopListening(this); }

Routine GameChat::listenSoon() {
  co_await seconds(0.5);
  MessagePipe::StartListening(PushEventType::NEW_MESSAGE, {this, &GameChat::OnNewMessage});
  MessagePipe::StartListening(PushEventType::TUNED_IN, {this, &GameChat::catchUp});
}

void GameChat::OnNewMessage(const Json& event) {
  GameChatMessage message;
  message.ParsePushMessage(event);
  // Messages from others don't belong on this page, but still count as unseen for their sender.
  if (message.senderId != opponent().id) return me().CountUnseenMessage(message.senderId);  // of another game
  if (isBlocked()) return;
  // Recorded whether or not the page is open, so that a later fetch can tell which of its messages
  // have already been pushed.
  heard_.push_back(message);
  // Shown already, unless it is the same word once more: the server knows.
  if (take(unheard_, message)) return later(1, {this, &GameChat::catchUp});
  if (!view->live()) {
    me().CountUnseenMessage(message.senderId);
    return UpdateUnseenBadge(false);
  }
  // Kept even before the page is loaded: ShowConversation then adds it below the fetched messages,
  // unless the server's list already has it.
  meanwhile_.push_back(message);
  if (!isLoaded_) return;
  view->Add(message, opponent());
  view->ScrollToEnd();
  read(message);
}

void GameChat::read(const GameChatMessage& latest) {
  // A newer message replaces the check for the one before, so a quick series of messages ends in
  // one check for the last.
  stop(reading_);
  reading_ = start(tellOfReading(latest, 3));
}

// The server takes for read what it has handed out, and may hear of a message later than this device.
Routine GameChat::tellOfReading(GameChatMessage latest, int tries) {
  co_await seconds(1);
  auto again = [latest, tries](GameChat& chat, const Conversation& known) {
    if (tries > 1 && !std::ranges::any_of(known, isSame(latest)))
      chat.reading_ = chat.start(chat.tellOfReading(latest, tries - 1));
  };
  PlayerChatService::FetchMessages(latest.senderId, {this, again}, {});
}

// ---- The way in

void GameChat::CanUserAccessChat() {
  // Comes before the refusals, so that a blocked opponent can be unblocked even when the chat
  // itself would be closed. Nothing is fetched on this way.
  if (isBlocked()) {
    UpdateUnseenBadge(true);
    return openPage();
  }
  auto refuse = [](const char* why) { tell("Attention", GetText(why)); };
  if (opponent().IsUnset()) return refuse("Opponent_Is_Not_Set");
  // The size of the difference counts, so a clock running behind the server's doesn't matter by
  // itself: exactly 12 hours still opens, a second more refuses.
  if (std::abs(Utils::SecondsSince(game().updatedAt)) > kOpenAfterLastMove)
    return refuse("Chat_Time_After_Game_Finish");
  if (game().state == GameState::WAITING_FOR_ACCEPTION) return refuse("Opponent_Has_Not_Accepted");

  UpdateUnseenBadge(true);
  const Action open{this, [](GameChat& chat) {
                      chat.openPage();
                      chat.OpenChat();
                    }};
  const bool friendsOnly = Preferences::getText("receiveChatMessagesOption") == "friends";
  if (!friendsOnly || me().IsFriend(opponent().id)) return open();
  PopupView::Open({.title = GetText("Attention"),
                   .message = GetText("User_Sent_Message_Isnt_Your_Friend_You_Want_To_See_Message"),
                   .buttons = {GetText("Show_Message"), GetText("Return")},
                   .actions = {open}});
}

void GameChat::openPage() {
  opponentName->setText(opponent().username);
  view->ClearChatView();
  view->ShowGuide(false);
  menu->setActive(false);
  // A button above zero is in its closed place, below zero in its open one. The absolute value
  // closes the menu however the last visit left it.
  for (auto& button : menuButtons) button->setY(std::abs(button->position().y));
  const bool blocked = isBlocked();
  chatPanel->setActive(!blocked);
  unblockPanel->setActive(blocked);
  // swapPanels leaves the panel that went away below the screen's edge, so both start from 0
  // again.
  for (auto& panel : {chatPanel, unblockPanel}) panel->setY(0);
  SceneNavigator::OpenSubState(view);
}

void GameChat::OpenChat() {
  logChat("PVPChatTabOpen");
  // Until the reply is there, pushed messages only gather in meanwhile_ and SendChatMessage does
  // nothing.
  isLoaded_ = false;
  meanwhile_.clear();
  const Waiting wait(*this);
  auto show = [with = opponent(), erasures = erasures_](GameChat& chat, const Conversation& messages) {
    if (chat.isOpen(with, erasures)) chat.ShowConversation(with, messages);
  };
  auto leave = [](const Json& reply) {
    tell("Attention", LinkPopup::MessageOf(reply), SceneNavigator::Back);
  };
  PlayerChatService::FetchMessages(opponent().id, wait.then(show), wait.then(leave));
}

// Whether a reply that was asked for at that time is still for what the page shows.
bool GameChat::isOpen(const AbstractPlayer& with, int erasures) const {
  // The game is tested first, because opponent() reads through it.
  return CurrentGameHolder::Game && opponent().id == with.id && erasures_ == erasures;
}

void GameChat::ShowConversation(const AbstractPlayer& with, const Conversation& messages) {
  isLoaded_ = true;
  view->ClearChatView();  // and the invitation to write, until there is a message
  // A copy is used up by the matching, while heard_ stays whole for the next fetch. With X heard
  // and W, X fetched, X is struck off and W goes to unheard_, so that its late push isn't shown a
  // second time.
  Conversation heard = heard_;
  unheard_.clear();
  for (const auto& message : messages) {
    view->Add(message, with);
    if (!take(heard, message)) unheard_.push_back(message);
  }
  for (const auto& message : meanwhile_) {
    // What is left in the copy was not in the fetched list. The others are on the page already.
    if (!take(heard, message)) continue;
    view->Add(message, with);
    read(message);
  }
  showWritten(with, messages);
  view->ScrollToEnd();
  tutorialManager->SelectTutorial({{"6", {}}});
}

// What the server doesn't know yet is on its way. Messages are known in the order of their times, and have
// ids in that in which they arrived.
void GameChat::showWritten(const AbstractPlayer& to, Conversation known) {
  // The old mark is kept for the comparisons below, which ask what is new since the previous
  // reply.
  const int64_t before = latestKnown_;
  if (!known.empty()) latestKnown_ = std::ranges::max(known, {}, &GameChatMessage::id).id;
  // Tells whether the reply reaches back to the old mark without a gap: it does when it is shorter
  // than a full page or its lowest id is no higher than the mark. The length is tested first, so
  // an empty reply never gets to the search for a minimum.
  const bool isAll = known.size() < PlayerChatService::kPageLength ||
                     std::ranges::min(known, {}, &GameChatMessage::id).id <= before;
  std::erase_if(known, [&](const auto& each) { return each.id <= before || each.senderId != me().id; });
  // Each written message is paired with one arrived message of the same text and dropped. With
  // "hi" written twice and arrived once, one stays as still on its way. Without a partner it stays
  // only if the reply has no gap, since otherwise it may have arrived in the part not seen.
  std::erase_if(written_, [&](const auto& message) {
    const auto arrived = std::ranges::find(known, message.text, &GameChatMessage::text);
    if (arrived == known.end()) return !isAll;
    known.erase(arrived);
    return true;
  });
  for (const auto& message : written_) view->Add(message, to);
}

// The connection is back, and neither has heard the other meanwhile.
void GameChat::catchUp() {
  meanwhile_.clear();
  catchingUp_ = untilReply({this, &GameChat::askForNews});
}

void GameChat::askForNews(const Reply& again) {
  // While the first load is still running, OpenChat's own fetch brings the messages.
  if (!view->live() || !isLoaded_ || isBlocked()) return;
  PlayerChatService::FetchMessages(
      opponent().id,
      {this,
       [with = opponent(), erasures = erasures_](GameChat& chat, const Conversation& known) {
         if (chat.isOpen(with, erasures)) chat.ShowConversation(with, known);
       }},
      again);
}

void GameChat::UpdateUnseenBadge(bool clear) {
  const auto listed = me().GetGameById(game().id);
  if (!listed) return;
  if (clear) me().ClearUnseenMessages(*listed);
  // After clearing, so that the badge follows. A negative count leaves the badge as it is, and a
  // blocked opponent shows none.
  if (listed->unseenMessages >= 0) unseenBadge->ShowBadge(isBlocked() ? 0 : listed->unseenMessages);
}

void GameChat::SendChatMessage() {
  const std::string text = input->text();
  // Refused before anything is cleared, so the text stays in the field until the conversation is
  // there.
  if (isBlank(text) || !isLoaded_) return;
  PlayerChatService::SendChatMessage(text, opponent().id);
  logChat("PVPSendChat");
  // Shown at once and kept in written_, so that a fetch which doesn't know it yet shows it again
  // instead of losing it.
  view->Add(written_.emplace_back(me().id, text, me().id, Utils::Now()), opponent());
  input->setText("");
  view->ScrollToEnd();
}

// ---- The menu

void GameChat::AnimateChatMenu() {
  menu->setActive(true);
  // The target is the opposite of the present height, so a second start halfway, at 100 on the way
  // from 300 to -300, would send a button to -100.
  if (Tweens::running(kSlidingMenu)) return;
  for (size_t i = 0; i < menuButtons.size(); ++i) {
    Node& button = *menuButtons[i];
    // The same move opens and closes: 300 goes to -300 and back. Each button starts 0.2 after the
    // one before and takes 0.2, so they go one after another.
    Tween::moveY(button, -button.position().y, 0.2f)
        .delay(static_cast<float>(i) / 5)
        .ease(Ease::InQuad)
        .named(kSlidingMenu)
        .then({this, [moved = Ref<Node>(button)](GameChat& chat) {
                 // The menu is hidden only when no slide is left and the buttons have ended in
                 // their closed place; hiding it earlier would cut off the later buttons.
                 if (!Tweens::running(kSlidingMenu) && moved->position().y > 0) chat.menu->setActive(false);
               }});
  }
}

void GameChat::BackgroundClicked() {
  if (menu->active()) AnimateChatMenu();
}

void GameChat::ReportChat() {
  ask("Attention", GetText("Do_Yot_Want_To_Report_The_Chat"), {this, &GameChat::sendReport});
}

void GameChat::sendReport() {
  const Waiting wait(*this);
  auto reported = [](GameChat& chat, const Json& data) {
    chat.BackgroundClicked();
    tell("Attention", data["message"]["message"].toText(GetText("Report")));
  };
  PlayerChatService::ReportOpponentChat(opponent().id, wait.then(reported),
                                        wait.then(&GameChat::requestFailed));
}

void GameChat::EraseAllMessages() {
  ask("Attention", GetText("Do_You_Want_To_Remove_All_Messages"), {this, &GameChat::sendErasure});
}

// What comes before the reply stays.
void GameChat::sendErasure() {
  const Waiting wait(*this);
  // heard_ is copied when the request goes out, so the reply can tell what came before it from
  // what came after. With A and B heard then and C arriving meanwhile, A and B go and C is drawn
  // again.
  auto erased = [with = opponent(), erasures = erasures_, heard = heard_](GameChat& chat) {
    if (!chat.isOpen(with, erasures)) return;
    // From here on isOpen refuses the replies to earlier fetches, which would bring back what was
    // erased.
    ++chat.erasures_;
    // A first load still running is now refused as well, and without this the page would wait for
    // it and send nothing.
    chat.isLoaded_ = true;  // nothing else is left of it
    chat.written_.clear();
    for (const auto& message : heard) take(chat.heard_, message);
    chat.BackgroundClicked();
    chat.view->ClearChatView();
    for (const auto& message : chat.heard_) chat.view->Add(message, with);
  };
  PlayerChatService::DeleteMessages(opponent().id, wait.then(erased), wait.then(&GameChat::requestFailed));
}

void GameChat::BlockUser() {
  const Waiting wait(*this);
  PlayerChatService::BlockOpponent(opponent().id,
                                   wait.then([id = opponent().id](GameChat& chat) { chat.onBlocked(id); }),
                                   wait.then(&GameChat::requestFailed));
}

void GameChat::onBlocked(int64_t id) {
  me().blocking.push_back(id);
  BackgroundClicked();
  swapPanels(*chatPanel, *unblockPanel, {});
}

void GameChat::UnBlockUser() {
  const Waiting wait(*this);
  PlayerChatService::UnBlockOpponent(
      opponent().id, wait.then([id = opponent().id](GameChat& chat) { chat.onUnblocked(id); }),
      wait.then(&GameChat::requestFailed));
}

void GameChat::onUnblocked(int64_t id) {
  std::erase(me().blocking, id);
  // The conversation is loaded only after the panels have changed places. It must be fetched,
  // since openPage loads nothing for a blocked opponent and pushes were dropped meanwhile.
  swapPanels(*unblockPanel, *chatPanel, {this, &GameChat::OpenChat});
}

// One leaves downwards, then the other comes up.
void GameChat::swapPanels(Node& leaving, Node& arriving, Action done) {
  constexpr float kTime = 0.2f;
  // Both panels use the chat panel's height, so either one leaves and arrives over the same
  // distance.
  const float below = -chatPanel->height();
  Tween::moveY(leaving, below, kTime)
      .then({this, [left = Ref<Node>(leaving), next = Ref<Node>(arriving), below, done](GameChat&) {
               left->setActive(false);
               next->setActive(true);
               next->setY(below);
               Tween::moveY(*next, 0, kTime).then(done);
             }});
}

void GameChat::requestFailed(const Json& reply) {
  // Closes the menu the request was chosen from; when it isn't open, nothing moves.
  BackgroundClicked();
  tell("Attention", LinkPopup::MessageOf(reply));
}

void GameChat::describe(Describe& t) {
  using G = GameChat;
  t.members<&G::unseenBadge, &G::view, &G::opponentName, &G::chatPanel, &G::unblockPanel, &G::input, &G::menu,
            &G::menuButtons, &G::tutorialManager>()
      .handlers<&G::CanUserAccessChat, &G::SendChatMessage, &G::OpenCloseChatMenu, &G::BackgroundClicked,
                &G::ReportChat, &G::EraseAllMessages, &G::BlockUser, &G::UnBlockUser>();
}

}  // namespace velmora
