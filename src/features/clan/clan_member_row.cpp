/*
 * Writes a member into the parts of a row for the rows that derive from it; the role is set as a
 * localization key rather than as finished text.
 */
#include "features/clan/clan_member_row.h"

#include "engine/describe.h"

namespace velmora {

void ClanMemberRow::ShowMember(const ClanMemberModel& member, int place) {
  index->setText(std::to_string(place));
  username->setText(member.username);
  level->setText(std::to_string(member.level));
  memberType->setKey(nameOf(member.role));
  avatar->CreateAvatar(*member.avatar);
}

void ClanMemberRow::describe(Describe& t) {
  using R = ClanMemberRow;
  t.members<&R::index, &R::username, &R::level, &R::memberType, &R::avatar>();
}

}  // namespace velmora
