/*
 * Fills a player from the server's JSON or from another player.
 */
#include "model/abstract_player.h"

#include "core/localization.h"

namespace velmora {

void AbstractPlayer::ParseUser(const Json& json) {
  id = json["id"].toInt64(id);
  username = json["name"].toText("");
  if (username.empty()) username = "Username";
  level = json["level"].toInt(level);
  score = json["score"].toInt(score);
  // Written into the shared object, so players that share this avatar change with it; the coins
  // below work the same way.
  if (!json["avatar"].empty()) avatar->ParseAvatarData(json["avatar"]);
  isOnline = json["online"].toBool(isOnline);
  // A clan without an id throws here, when the fields above are already changed.
  clan = json["clan"].empty() ? nullptr : std::make_shared<AbstractClanModel>(json["clan"]);
  if (!json["coin"].empty()) coin->SetAmount(json["coin"].toInt(coin->amount));
}

void AbstractPlayer::CopyUser(const AbstractPlayer& other) {
  id = other.id;
  username = other.username;
  level = other.level;
  avatar = other.avatar;
  isOnline = other.isOnline;
  coin = other.coin;
}

// An id of 0 or -1 counts as no clan, even when the object exists.
bool AbstractPlayer::HasClan() const { return clan && clan->id != 0 && clan->id != -1; }

void AbstractPlayer::SetRandomOpponentName() { username = Localization::GetText("Random_Opponent"); }

}  // namespace velmora
