#pragma once
#include <array>

#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "model/games/pvp_game.h"

namespace velmora {

// One side's part of a round: a circle for each question that may be seen, or a word on whose turn it is.
class BoardSide : public Component {
 public:
  std::array<Ref<Image>, 3> results;  // each with a button
  Ref<Label> state;                   // inside its ground
  Ref<Image> stateGround;

  void Hide();
  void ShowState(const char* key);
  void HideState();
  static void describe(Describe& t);
};

class BoardRound : public Component {
 public:
  Ref<BoardSide> user, opponent;
  Ref<Label> categoryTitle;
  Ref<Image> categoryImage;
  Ref<Node> number;         // in place of the category, while that is open
  Ref<Image> hiddenResult;  // the opponent has played, and the player may not know yet how
  Ref<Graphic> current;     // lights up the round that is being played

  static void describe(Describe& t);
};

// The six rounds of a game: their categories, and how both players have answered.
class Board : public Component {
 public:
  std::array<Ref<BoardRound>, PvpGame::roundCount> rounds;
  Callback<const RoundQuestion&> onQuestion;  // a tap on one that has been answered

  void ResetBoard();
  void SetRoundsView(const std::shared_ptr<PvpGame>& game);

  static void describe(Describe& t);

 private:
  BoardRound& last() const;  // of the game's rounds; the first while there is none
  bool showRound(size_t index);
  bool showAnswer(Image& result, const Answer* answer, const RoundQuestion& question);
  void ShowCategory(size_t index);
  void ShowOpponentTurn();
  void showGivenUp();

  std::shared_ptr<PvpGame> game_;
  int userCircles_ = 0;
};

}  // namespace velmora
