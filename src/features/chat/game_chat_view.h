#pragma once
#include <string>
#include <vector>

#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/label.h"
#include "features/profile/player_popup.h"
#include "model/game_chat_message.h"
#include "ui/widgets/chat_avatar_slider.h"

namespace velmora {

// One message on the screen, as wide as its text needs. A tap on the opponent's opens what can be done with
// them.
class MessageBubble : public Component {
 public:
  Ref<Label> text, senderName, timestamp;
  Ref<Node> userPointer, opponentPointer;  // the grounds, each with its pointer

  void SetContent(const GameChatMessage& message, const std::string& sender, bool isOpponent);
  static void describe(Describe& t);
};

// The messages of a chat, the latest below. Beside each run of messages from one sender stands their avatar,
// which stays in view while the run does.
class GameChatView : public Component {
 public:
  Ref<ScrollView> scroll;
  Ref<Node> content;
  Ref<Node> bubble, avatarSlider;  // templates
  Ref<Node> startChattingGuide;    // in place of the first message
  Ref<UserPopup> userPopup;

  void Add(const GameChatMessage& message, const AbstractPlayer& opponent);
  void ClearChatView();
  void ShowGuide(bool shown);
  void ScrollToEnd() { scroll->setPosition(0); }

  void created() override;
  static void describe(Describe& t);

 private:
  struct Shown {
    Ref<Node> node;
    int64_t senderId;
  };
  struct Slider {
    Ref<ChatAvatarSlider> slider;
    float homeY;
  };
  void AddAvatarSlider(float y, const AbstractPlayer& player, bool isOpponent);
  void OnMessagesScrollChanged();

  std::vector<Shown> bubbles_;
  std::vector<Slider> sliders_;
};

}  // namespace velmora
