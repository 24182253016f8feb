#pragma once
#include "engine/controls/recycling_list.h"
#include "engine/image.h"
#include "features/clan/clan_member_row.h"
#include "features/clan/clan_view.h"

namespace velmora {

// Who of the player's clan plays its next game.
class ClanGameParticipantPopup : public ClanView {
 public:
  Ref<Label> popupTitle;
  Ref<RecyclingList> listScrollView;

  void ClosePopup();
  static void describe(Describe& t);

 private:
  void ShowClan(ClanModel& clan) override;
};

class ClanGameParticipantCell : public ClanMemberRow, public ListCell {
 public:
  Ref<Label> statusText, ticketsText;
  Color activeStatusColor, deactiveStatusColor;
  Ref<Image> userLabel;     // the ground, which marks the player's own row
  Ref<Node> deactiveLabel;  // lies over those who will not play

  void ScrollCellIndex(int row) override;
  static void describe(Describe& t);
};

}  // namespace velmora
