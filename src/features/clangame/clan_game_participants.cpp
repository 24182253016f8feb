#include "features/clangame/clan_game_participants.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "model/current_game_holder.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<ClanGameParticipantPopup> type("ClanGameParticipantPopup");
static const Registered<ClanGameParticipantCell> cellType("ClanGameParticipantCell");

void ClanGameParticipantPopup::ShowClan(ClanModel& clan) {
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

void ClanGameParticipantCell::ScrollCellIndex(int index) {
  const auto& clan = CurrentGameHolder::CurrentClan;
  if (!clan || static_cast<size_t>(index) >= clan->members.size()) return;
  SetupCell(*clan->members[static_cast<size_t>(index)]);
  indexText->setText(std::to_string(index + 1));
}

void ClanGameParticipantCell::SetupCell(const ClanMemberModel& member) {
  userLabel->setColor(*ThemeColors::ByName(member.IsLocalPlayer() ? "mint" : "white"));
  deactiveLabel->setActive(!member.isActive || member.allowedPlayTimes == 0);
  statusText->setKey(member.isActive ? "I_Am" : "Im_Not");
  statusText->setColor(member.isActive ? activeStatusColor : deactiveStatusColor);
  avatar->CreateAvatar(*member.avatar);
  UsernameText->setText(member.username);
  roleText->setKey(nameOf(member.role));
  ticketsText->setText(std::to_string(member.allowedPlayTimes));
  levelText->setText(std::to_string(member.level));
}

void ClanGameParticipantCell::describe(Describe& t) {
  using C = ClanGameParticipantCell;
  t.members<&C::avatar, &C::indexText, &C::UsernameText, &C::roleText, &C::levelText, &C::statusText,
            &C::ticketsText, &C::activeStatusColor, &C::deactiveStatusColor, &C::userLabel,
            &C::deactiveLabel>();
}

}  // namespace velmora
