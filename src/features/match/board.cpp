/*
 * Draws the state of a match: a row per round with the answers of both sides, the category and
 * labels such as whose turn it is. SetRoundsView resets the rows, fills them round by round from
 * the game and then settles the labels that depend on the whole. Filling stops early at a round
 * that the opponent is still playing or that has no server data. Tapping a shown answer passes its
 * question to onQuestion.
 */
#include "features/match/board.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "engine/describe.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

const Registered<BoardSide> sideType("BoardSide");
const Registered<BoardRound> roundType("BoardRound");
const Registered<Board> boardType("Board");

constexpr Color kClear{0, 0, 0, 0};

bool stillPlayed(const RoundQuestion& question) {
  // Needs an opponent's answer that exists but is unplayed, and the player's own unplayed too; a
  // question without an opponent's answer does not count.
  return question.opponentAnswer && !question.opponentAnswer->isPlayed() && !question.myAnswer.isPlayed();
}

const char* circleOf(const Answer& answer) {
  if (answer.status == AnswerStatus::correctAnswer) return "Images/correctAnswerCircle";
  // An unanswered question with choice 0 counts as wrong. With another choice, or another status,
  // there is no circle, and null tells showAnswer to leave the place empty.
  const bool late = answer.status == AnswerStatus::unanswered && answer.choice == 0;
  return late || answer.status == AnswerStatus::wrongAnswer ? "Images/wrongAnswerCircle" : nullptr;
}

Color stateColor(std::string_view key) {
  if (key == "Your_Turn") return ThemeColors::GetGreen(1);
  return key == "Give_Up" ? ThemeColors::GetRed(1) : ThemeColors::GetBlue(10);
}

}  // namespace

// ---- One round

void BoardSide::Hide() {
  for (auto& result : results) {
    result->setColor(kClear);
    // A transparent circle would still take taps, so its button is switched off as well;
    // showAnswer turns both on again.
    result->node().need<Button>().setInteractable(false);
  }
  HideState();
}

void BoardSide::ShowState(const char* key) {
  state->setKey(key);
  stateGround->setColor(stateColor(key));
  stateGround->node().setActive(true);
}

void BoardSide::HideState() { stateGround->node().setActive(false); }

void BoardSide::describe(Describe& t) {
  t.members<&BoardSide::results, &BoardSide::state, &BoardSide::stateGround>();
}

void BoardRound::describe(Describe& t) {
  using B = BoardRound;
  t.members<&B::user, &B::opponent, &B::categoryTitle, &B::categoryImage, &B::number, &B::hiddenResult,
            &B::current>();
}

// ---- All of them

void Board::ResetBoard() {
  for (auto& round : rounds) {
    round->user->Hide();
    round->opponent->Hide();
    round->categoryTitle->node().setActive(false);
    round->categoryImage->node().setActive(false);
    round->number->setActive(true);
    round->hiddenResult->node().setActive(false);
    round->current->node().setActive(false);
  }
}

BoardRound& Board::last() const {
  // The row of the latest round: 3 rounds give index 2, and a game without rounds still gives
  // index 0 instead of wrapping below zero. The upper bound keeps the index within roundCount.
  return *rounds[std::clamp<size_t>(game_->rounds.size(), 1, PvpGame::roundCount) - 1];
}

void Board::SetRoundsView(const std::shared_ptr<PvpGame>& game) {
  // The steps below mostly switch things on, so whatever an earlier game has left must be cleared
  // first. game_ has to be set before last() is used, and the circle count starts anew for
  // showRound to add to.
  ResetBoard();
  game_ = game;
  userCircles_ = 0;
  const size_t count = game->rounds.size();
  const bool sending = game->state == GameState::SYNCHRONIZE;
  if (game->isMyTurn()) last().user->ShowState("Your_Turn");
  // While a result is being sent, the player's next round is not in the game yet, so the label
  // goes to the row after the existing ones: with 2 rounds, the third row. After the final row
  // there is none to mark.
  if (sending && game->NextState() == GameState::CAN_PLAY_FIRST && count < rounds.size())
    rounds[count]->user->ShowState("Your_Turn");
  if (game->isMyTurn() || sending || game->state == GameState::WAITING_FOR_OPPONENT_PLAYER)
    last().current->node().setActive(true);

  // Rounds are shown in order up to the first without server data. When showRound returns false,
  // the labels below are skipped and the opponent's turn is shown instead.
  for (size_t i = 0; i < std::min(count, rounds.size()) && game->rounds[i]->hasServerData; ++i)
    if (!showRound(i)) return ShowOpponentTurn();

  // Three answers make a round: 6 circles leave the turn label alone, while 7 leave a remainder of
  // 1 and remove it. This has to come before showGivenUp, whose labels it would otherwise hide.
  if (userCircles_ % 3 != 0)  // in the middle of a round
    for (auto& round : rounds) round->user->HideState();
  if (game->state == GameState::WAITING_FOR_OPPONENT_PLAYER ||
      (sending && game->NextState() == GameState::WAITING_FOR_OPPONENT_PLAYER))
    ShowOpponentTurn();
  else if (game->state == GameState::CAN_PLAY_SECOND)
    last().hiddenResult->node().setActive(true);
  showGivenUp();
}

// False when the opponent is playing this round: then nothing is known of it, nor of later ones.
bool Board::showRound(size_t index) {
  const RoundModel& round = *game_->rounds[index];
  BoardRound& view = *rounds[index];
  const GameState state = game_->state;
  const bool isLast = index + 1 == game_->rounds.size();
  const bool waiting = state == GameState::WAITING_FOR_OPPONENT_PLAYER;
  const bool givenUp = state == GameState::GIVE_UP || state == GameState::STATE_OPPONENT_GIVEUP;
  // In the latest round the opponent's answers are withheld while the player waits, plays second
  // or when somebody gave up. Earlier rounds show both sides.
  const bool hidden = isLast && (waiting || givenUp || state == GameState::CAN_PLAY_SECOND);

  for (size_t i = 0; i < std::min(round.questions.size(), view.user->results.size()); ++i) {
    const RoundQuestion& question = round.questions[i];
    // Checked before this question is drawn; circles of earlier questions in the same round stay.
    if (waiting && stillPlayed(question)) return false;
    if (showAnswer(*view.user->results[i], &question.myAnswer, question)) {
      ++userCircles_;
      view.user->HideState();
    }
    const Answer* theirs = question.opponentAnswer ? &*question.opponentAnswer : nullptr;
    if (!hidden && showAnswer(*view.opponent->results[i], theirs, question)) view.opponent->HideState();
  }
  // front() and back() below need at least one question. An empty round is not an obstacle, so
  // later ones are still shown.
  if (round.questions.empty()) return true;
  const bool played = round.questions.back().myAnswer.isPlayed();
  const bool begun = round.questions.front().myAnswer.isPlayed();
  // After somebody gave up, the category appears only if the player finished the round. In the
  // latest round of a waiting game, the player must have answered at least its first question.
  if ((!givenUp || played) && (!isLast || !waiting || begun)) ShowCategory(index);
  return true;
}

bool Board::showAnswer(Image& result, const Answer* answer, const RoundQuestion& question) {
  const char* circle = answer ? circleOf(*answer) : nullptr;
  // The circle then stays as ResetBoard left it, transparent and untappable, and the caller
  // neither counts it nor hides a label.
  if (!circle) return false;
  result.setPicture(circle);
  result.setColor(ThemeColors::GetWhite(0));
  auto& button = result.node().need<Button>();
  button.setInteractable(true);
  // The question is copied into the handler, so a later tap does not depend on the game's round
  // still being there.
  button.click = {this, [question](Board& board) { board.onQuestion(question); }};
  return true;
}

void Board::ShowCategory(size_t index) {
  const auto& category = game_->rounds[index]->category;
  // Without a category the round's number stays visible; otherwise title and picture take its
  // place.
  if (!category) return;
  BoardRound& view = *rounds[index];
  view.categoryTitle->setText(category->title());
  view.categoryTitle->node().setActive(true);
  view.categoryImage->node().setActive(true);
  view.number->setActive(false);
  AssetUpdateManager::Instance().LoadAndSetTexture(category->imagePath(), view.categoryImage.get());
}

void Board::ShowOpponentTurn() {
  BoardRound& round = game_->state == GameState::GIVE_UP ? *rounds[0] : last();
  round.opponent->ShowState("Opponent_Turn");
}

// From the round on in which somebody gave up.
void Board::showGivenUp() {
  const bool mine = game_->state == GameState::GIVE_UP;
  if (!mine && game_->state != GameState::STATE_OPPONENT_GIVEUP) return;
  // Counts from the latest round: with 4 rounds the labels start at index 3, and with none at
  // index 0.
  const size_t from = std::max<size_t>(game_->rounds.size(), 1) - 1;
  for (size_t i = from; i < rounds.size(); ++i) {
    // Matters only when the player gave up: if the latest round was already played, its opponent
    // label is removed, and Give_Up starts in the row after it.
    const bool answered = i == from && !game_->rounds.empty() && game_->rounds[i]->isPlayed();
    if (!mine)
      rounds[i]->opponent->ShowState("Give_Up");
    else if (answered)
      rounds[i]->opponent->HideState();
    else
      rounds[i]->user->ShowState("Give_Up");
  }
}

void Board::describe(Describe& t) { t.members<&Board::rounds>(); }

}  // namespace velmora
