#pragma once
#include <vector>

#include "engine/input_field.h"
#include "features/chat/player_chat_service.h"
#include "features/match/game_chat_view.h"
#include "ui/badge_view.h"
#include "ui/bars/tab_controller.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// The chat between the two players of the game on screen (CurrentGameHolder). It brings two tabs to the
// game's page, the game and the chat, counts on the second what the opponent writes meanwhile, and needs
// nothing else of the page:
//
//   <use template="game_chat" id="chat"><at id="tabs"><TabController objectsToSwap="board
//   chat.page"/></at></use>
class GameChat : public Component {
 public:
  Ref<TabButton> gameTab, chatTab;
  Ref<BadgeView> unseenBadge;

  Ref<GameChatView> view;
  Ref<Node> chatPanel, unblockPanel;  // one of them is seen
  Ref<InputField> input;
  Ref<Node> menu;
  std::vector<Ref<Node>>
      menuButtons;  // hidden as far below the menu's lower edge as they will stand above it
  Ref<Node> popup;  // template
  Ref<TutorialManager> tutorialManager;

  void CanUserAccessChat();
  void GoToGamePage() { gameTab->OnPointerClick(); }
  void SendChatMessage();

  void OpenCloseChatMenu() { AnimateChatMenu(); }
  void BackgroundClicked();
  void ReportChat();
  void EraseAllMessages();
  void BlockUser();
  void UnBlockUser();

  void created() override;
  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  using Conversation = PlayerChatService::Conversation;
  enum class State { Closed, Refused, Loading, Open };  // from Refused on the chat's tab is chosen

  Routine listenSoon();
  void OnNewMessage(const Json& event);

  void OpenChat();
  void ShowConversation(const Conversation& messages);
  void UpdateUnseenBadge(bool clear);

  void AnimateChatMenu();
  void swapPanels(Node& leaving, Node& arriving, Action done);
  void alert(const std::string& message, const std::vector<const char*>& buttons,
             std::vector<Action> actions = {}, Action onBack = {});
  void leaveAfter(const std::string& message);
  void requestFailed(const Json& reply);
  void sendReport();
  void sendErasure();
  void onBlocked();
  void onUnblocked();

  State state_ = State::Closed;

  // What the opponent writes comes twice, in either order: as an event, and with the conversation that the
  // server keeps.
  Conversation heard_;      // by events, since the page was opened
  Conversation meanwhile_;  // of these, while the conversation was on its way
  Conversation unheard_;    // of the conversation
};

}  // namespace velmora
