/*
 * Turns a live event about a rejected or surrendered game into a piece of news. Each ParseEvent
 * sets the type, text key and color, then hands the game it found to take, whose result tells
 * whether there is any news.
 */
#include "features/events/game_event_items.h"

#include "core/localization.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/theme_colors.h"

namespace velmora {

std::string GameEventItem::GetMessageText() const { return Localization::GetText(messageKey); }

std::string GameEventItem::nameLine(std::string_view key) const {
  return Localization::GetText(key, {{"$$username", opponentName}});
}

bool GameEventItem::take(const Json& event, const AbstractGame* game) {
  appLink.listGames();
  // The event's own opponent matters just when the player has no such game; otherwise the name
  // comes from the game.
  if (!game && event["opponent"].empty()) return false;
  createdAt = event["created_at"].toInt64(Utils::LocalNowSeconds());
  opponentName = game ? game->opponent.username : event["opponent"]["name"].toText("");
  eventId = event["game_id"].toInt64();
  return true;
}

bool GameRejectedEventItem::ParseEvent(const Json& event) {
  eventType = PushEventType::OPPONENT_REJECT_GAME;
  messageKey = event["answered"].toBool(true) ? "Opponent_Rejected" : "Request_Unanswered";
  color = ThemeColors::GetBlue(6);
  // The removed game stays alive until take returns, because the temporary pointer lasts to the
  // end of the statement.
  return take(event, LocalPlayer::GetInstance().RemoveGame(event).get());
}

bool GameOverEventItem::ParseEvent(const Json& event) {
  eventType = PushEventType::OPPONENT_GIVE_UP;
  messageKey = "Opponent_Give_Up";
  color = ThemeColors::GetGreen(1);
  return take(event, LocalPlayer::GetInstance().GetGameById(event["game_id"].toInt64()).get());
}

}  // namespace velmora
