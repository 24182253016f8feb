#pragma once
#include <string>
#include <string_view>

#include "engine/drawing/color.h"
#include "features/events/event_model.h"

namespace velmora {

class AbstractGame;

// News of a game that has ended without a winner on the field.
class GameEventItem : public EventModel {
 public:
  std::string opponentName;
  std::string messageKey;
  Color color;
  std::string notice;  // by which the server keeps it until the player has seen it; empty once it knows
  bool isSeen = false;

  std::string GetMessageText() const;
  virtual std::string GetNameText() const = 0;  // who did it

 protected:
  // From a live event and the game that it was about. False when the player has no such game and the event
  // names no opponent: then there is no news.
  bool take(const Json& event, const AbstractGame* game);
  std::string nameLine(std::string_view key) const;
};

// The opponent didn't want to play, or didn't answer: the game leaves the player's list.
class GameRejectedEventItem : public GameEventItem {
 public:
  bool ParseEvent(const Json& event);
  std::string GetNameText() const override { return nameLine(messageKey + "_Name"); }
};

// The opponent has surrendered: the player takes what the game brings.
class GameOverEventItem : public GameEventItem {
 public:
  bool ParseEvent(const Json& event);
  std::string GetNameText() const override { return nameLine("Opponent_Give_Up_Name"); }
};

}  // namespace velmora
