/*
 * Compares ids to find the player's own row; for clans, HasClan() is asked first, before the clan
 * is read.
 */
#include "features/ranking/ranked_rows.h"

#include "features/profile/player_popup.h"
#include "model/local_player.h"

namespace velmora {

bool isOwn(const AbstractPlayer& player) { return UserPopup::isCurrentUser(player.id); }

bool isOwn(const AbstractClanModel& clan) {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  return me.HasClan() && me.clan->id == clan.id;
}

}  // namespace velmora
