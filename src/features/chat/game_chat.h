#pragma once
#include <vector>

#include "engine/controls/input_field.h"
#include "features/chat/game_chat_view.h"
#include "features/chat/player_chat_service.h"
#include "model/until_reply.h"
#include "ui/badge_view.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// The chat between the two players of the game on screen (CurrentGameHolder): a button on the game's page,
// which counts what the opponent writes meanwhile, and the page that it opens.
class GameChat : public Component {
 public:
  Ref<BadgeView> unseenBadge;

  Ref<GameChatView> view;  // on the page
  Ref<Label> opponentName;
  Ref<Node> chatPanel, unblockPanel;  // one of them is seen
  Ref<InputField> input;
  Ref<Node> menu;
  std::vector<Ref<Node>>
      menuButtons;  // hidden as far below the menu's lower edge as they will stand above it
  Ref<TutorialManager> tutorialManager;

  void CanUserAccessChat();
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

  Routine listenSoon();
  void OnNewMessage(const Json& event);
  void read(const GameChatMessage& latest);
  Routine tellOfReading(GameChatMessage latest, int tries);

  void openPage();
  void OpenChat();
  bool isOpen(const AbstractPlayer& with, int erasures) const;
  void ShowConversation(const AbstractPlayer& with, const Conversation& messages);
  void showWritten(const AbstractPlayer& to, Conversation known);
  void catchUp();
  void askForNews(const Reply& again);
  void UpdateUnseenBadge(bool clear);

  void AnimateChatMenu();
  void swapPanels(Node& leaving, Node& arriving, Action done);
  void requestFailed(const Json& reply);
  void sendReport();
  void sendErasure();
  void onBlocked(int64_t id);
  void onUnblocked(int64_t id);

  bool isLoaded_ = false;  // the page shows the conversation
  int erasures_ = 0;       // of which a reply may not know yet

  // What the opponent writes comes twice, in either order: as an event, and with the conversation that the
  // server keeps.
  Conversation heard_;      // by events, since the page was opened
  Conversation meanwhile_;  // of these, since the conversation was asked for
  Conversation unheard_;    // of the conversation

  Conversation written_;     // by the player, and not yet seen among what the server keeps
  int64_t latestKnown_ = 0;  // the id of the latest message that the server was seen to keep
  Routine reading_;
  Asking catchingUp_;
};

}  // namespace velmora
