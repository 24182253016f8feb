/*
 * Shows how many members are active for the next game, and lists each one with status and tickets.
 * ShowClan writes the title and gives the list its count; the cells look up their member by row in
 * CurrentGameHolder::CurrentClan, not in the clan passed to ShowClan.
 */
#include "features/clangame/clan_game_participants.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "model/games/current_game_holder.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<ClanGameParticipantPopup> type("ClanGameParticipantPopup");
static const Registered<ClanGameParticipantCell> cellType("ClanGameParticipantCell");

void ClanGameParticipantPopup::ShowClan(ClanModel& clan) {
  // With 12 active members among 30, $$active is replaced by 12 and $$total by 30.
  popupTitle->setText(Localization::GetText("Next_Game_Participants_Status",
                                            {{"$$active", std::to_string(clan.CountActivePlayingMembers())},
                                             {"$$total", std::to_string(clan.members.size())}}));
  listScrollView->totalCount = static_cast<int>(clan.members.size());
  listScrollView->RefreshCells();
}

void ClanGameParticipantPopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void ClanGameParticipantPopup::describe(Describe& t) {
  using P = ClanGameParticipantPopup;
  t.members<&P::popupTitle, &P::listScrollView>().handlers<&P::ClosePopup>();
}

// ---- A member

void ClanGameParticipantCell::ScrollCellIndex(int row) {
  const auto& clan = CurrentGameHolder::CurrentClan;
  // Rows that the held clan no longer has leave the cell unchanged.
  if (!clan || static_cast<size_t>(row) >= clan->members.size()) return;
  const ClanMemberModel& member = *clan->members[static_cast<size_t>(row)];
  // Rows count from 0 but places from 1, so row 0 is passed as 1.
  ShowMember(member, row + 1);
  userLabel->setColor(*ThemeColors::ByName(member.IsLocalPlayer() ? "mint" : "white"));
  // An active member without tickets gets this label too, although the status text still says
  // active.
  deactiveLabel->setActive(!member.isActive || member.allowedPlayTimes == 0);
  statusText->setKey(member.isActive ? "I_Am" : "Im_Not");
  statusText->setColor(member.isActive ? activeStatusColor : deactiveStatusColor);
  ticketsText->setText(std::to_string(member.allowedPlayTimes));
}

void ClanGameParticipantCell::describe(Describe& t) {
  using C = ClanGameParticipantCell;
  ClanMemberRow::describe(t);
  t.members<&C::statusText, &C::ticketsText, &C::activeStatusColor, &C::deactiveStatusColor, &C::userLabel,
            &C::deactiveLabel>();
}

}  // namespace velmora
