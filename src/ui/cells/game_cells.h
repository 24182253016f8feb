#pragma once
#include <memory>
#include <vector>

#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "model/games/abstract_game.h"
#include "model/tournament_records.h"
#include "ui/avatar_controller.h"

namespace velmora {

using GameClick = Callback<std::shared_ptr<AbstractGame>>;

// The row of one game against an opponent, as the main screen lists them. Rows come from pools: each set-up
// writes all that a row shows.
class PVPCellScript : public Component {
 public:
  Ref<Node> rectTransform;
  Ref<Button> button;
  Ref<Image> buttonBackground;
  Ref<Label> _username, _level, _timer;
  Ref<Label> _myScore, _opponentScore;
  Ref<Label> _userScoreTitle, _opponentScoreTitle;
  Ref<AvatarController> avatar;
  Ref<Label> unseenMessagesCount;  // on its badge

  virtual void Setup(std::shared_ptr<AbstractGame> game, GameClick clickCallback);
  void UpdateUnseenMessagesBadge();
  void HideBadge() { badge().setActive(false); }
  void ChangeBackgroundImage() { buttonBackground->setPicture("Images/oneEdgeRoundButton"); }
  const std::shared_ptr<AbstractGame>& game() const { return game_; }

  void started() override;
  void update() override;
  static void describe(Describe& t);

 protected:
  virtual void ShowAvatar();

 private:
  void ShowAge();
  Node& badge() const { return *unseenMessagesCount->node().parent(); }
  void HandleClick() { clickCallback_(game_); }

  std::shared_ptr<AbstractGame> game_;
  GameClick clickCallback_;
  int64_t shownMinute_ = 0;  // since the game last changed
};

// A game in which it is the player's turn, on its own instead of in a list.
class UserTurnGameScript : public PVPCellScript {};

// While it is the opponent's turn. One who hasn't accepted yet has no face.
class OpponentTurnGameScript : public PVPCellScript {
 public:
  std::vector<Ref<Node>> _avatarForeground;
  Ref<Node> _waitingImage;

  static void describe(Describe& t);

 protected:
  void ShowAvatar() override;
};

// A game that is over: the result, and the scores or why it ended.
class FinishedGameScript : public PVPCellScript {
 public:
  Ref<Label> _resultText, _statusText;
  Ref<Node> _scoreField, _statusField;  // one of them is seen

  void Setup(std::shared_ptr<AbstractGame> game, GameClick clickCallback) override;
  static void describe(Describe& t);

 private:
  void ShowResult();
  void ShowStatus(std::string text);
  void ShowScores();
};

// The row of a tournament, among those of the games. `parent` is for the pages that it opens.
class TournamentRow : public Component {
 public:
  Ref<Image> buttonBackground;

  virtual void Setup(const TournamentGameCellData& tournament, Node& parent) = 0;
};

}  // namespace velmora
