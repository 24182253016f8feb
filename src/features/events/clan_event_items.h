#pragma once
#include "features/events/event_model.h"
#include "features/events/game_event_items.h"
#include "model/abstract_player.h"

namespace velmora {

// A member of a clan would like the player to join it. Whoever else of that clan asks, it is one request.
class ClanInvitationEventModel : public RequestEventModel {
 public:
  void ParseEvent(const Json& event) override;
  RequestCellContent GetCell() override;
  bool IsSettled() const override;
  void AcceptInvitation();
  void RejectInvitation();

 private:
  AbstractPlayer player_;
  AbstractClanModel clan_;
};

// The player has been removed from their clan.
class ClanKickEventModel : public GameEventItem {
 public:
  bool ParseEvent(const Json& event);
  std::string GetNameText() const override;
};

}  // namespace velmora
