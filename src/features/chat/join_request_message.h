#pragma once
#include <memory>

#include "engine/label.h"
#include "model/clan/clan_events.h"

namespace velmora {

// Somebody who wants to join the clan. Its leaders answer here; other members only see it.
class JoinRequestMessage : public Component {
 public:
  Ref<Label> requestMessage;
  Ref<Label> joinType;  // where the player has found the clan
  Ref<Node> answers;    // the buttons

  void Setup(std::shared_ptr<const ClanJoinRequestEvent> request);
  void AcceptOnClick() { answer(true); }
  void RejectOnClick() { answer(false); }
  void ShowUserPopup();
  static void describe(Describe& t);

 private:
  void answer(bool accepted);

  std::shared_ptr<const ClanJoinRequestEvent> request_;
};

}  // namespace velmora
