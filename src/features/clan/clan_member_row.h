#pragma once
#include "engine/label.h"
#include "model/clan/clan_member_model.h"
#include "ui/avatar_controller.h"

namespace velmora {

// A member in a popup that lists those of a clan: the template "clan_member_row".
class ClanMemberRow : public Component {
 public:
  Ref<Label> index, username, level, memberType;
  Ref<AvatarController> avatar;

  static void describe(Describe& t);

 protected:
  void ShowMember(const ClanMemberModel& member, int place);  // from 1
};

}  // namespace velmora
