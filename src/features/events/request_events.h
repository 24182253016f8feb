/*
 * Two events that the player answers with yes or no, each filled from the server's Json by
 * ParseEvent and shown through the cell that GetCell returns.
 */
#pragma once
#include "features/events/event_model.h"
#include "model/games/abstract_game.h"

namespace velmora {

// Somebody challenges the player.
class GameRequestEventModel : public RequestEventModel {
 public:
  void ParseEvent(const Json& event) override;
  RequestCellContent GetCell() override;
  bool IsSettled() const override;
  void AcceptGame();
  void RejectGame();

 private:
  Form form() const;
  void LogPvpAcceptGame() const;
  void LogPvpRejectGame() const;

  // Null until ParseEvent has succeeded; accepting passes this pointer on to LocalPlayer.
  std::shared_ptr<AbstractGame> game_;
};

// Somebody would like to be the player's friend.
class PlayerRequestEventModel : public RequestEventModel {
 public:
  void ParseEvent(const Json& event) override;
  RequestCellContent GetCell() override;
  bool IsSettled() const override;
  void AcceptFriendship();
  void RejectFriendship();

 private:
  AbstractPlayer player_;
};

}  // namespace velmora
