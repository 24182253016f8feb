/*
 * Fills the cells that stand for games in a list: opponent, scores, age of the last change, avatar
 * and unseen messages. Setup stores the game and then calls the functions that read it, so it has
 * to come before them; update alone copes with a cell that has no game yet. OpponentTurnGameScript
 * replaces the avatar while a game waits to be accepted, and FinishedGameScript adds the result
 * after the common Setup. Cells can be set up again for another game, so each step also undoes
 * what an earlier game may have left.
 */
#include "ui/cells/game_cells.h"

#include <algorithm>

#include "core/localization.h"
#include "core/match_rules.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<PVPCellScript> gameType("PVPCellScript");
static const Registered<UserTurnGameScript> userTurnType("UserTurnGameScript");
static const Registered<OpponentTurnGameScript> opponentTurnType("OpponentTurnGameScript");
static const Registered<FinishedGameScript> finishedType("FinishedGameScript");

void PVPCellScript::started() {
  _userScoreTitle->setKey("You");
  _opponentScoreTitle->setKey("Opponent");
  SoundManager::Instance().AddAudioListeners({}, button, "click");
  // Connected here and not in Setup, so a cell that is set up several times still answers a tap
  // once.
  button->click.add({this, &PVPCellScript::HandleClick});
}

void PVPCellScript::Setup(std::shared_ptr<AbstractGame> game, GameClick clickCallback) {
  // UpdateUnseenMessagesBadge leaves the badge alone while the number is unknown. Without this a
  // cell would keep the badge of its former game.
  HideBadge();
  game_ = std::move(game);
  clickCallback_ = std::move(clickCallback);
  _username->setText(game_->opponent.username);
  _level->setText(std::to_string(game_->opponent.level));
  _opponentScore->setText(std::to_string(game_->opponent.score));
  _myScore->setText(std::to_string(game_->myScore));
  ShowAge();
  Node& levelBadge = *_level->node().parent();
  // Switched on first, because an earlier game without an opponent may have hidden it.
  levelBadge.setActive(true);
  ShowAvatar();
  if (game_->opponent.level == 0) levelBadge.setActive(false);  // nobody has joined yet
  UpdateUnseenMessagesBadge();
}

void PVPCellScript::ShowAge() {
  const int64_t age = Utils::SecondsSince(game_->updatedAt);
  // Stored before the early return below. Otherwise update would see a different minute in each
  // frame of a game that synchronizes, and call this again and again.
  shownMinute_ = age / 60;
  if (game_->state == GameState::SYNCHRONIZE) return _timer->setKey("Synchronize");
  _timer->setText(Utils::FormatAge(age));
}

// Once a minute is enough for somebody who waits here for an opponent.
void PVPCellScript::update() {
  // Whole minutes are compared: ages from 120 to 179 s all give 2, and at 180 s the text is
  // written anew.
  if (game_ && Utils::SecondsSince(game_->updatedAt) / 60 != shownMinute_) ShowAge();
}

void PVPCellScript::ShowAvatar() { avatar->ShowPlayer(game_->opponent); }

void PVPCellScript::UpdateUnseenMessagesBadge() {
  const auto& blocked = LocalPlayer::GetInstance().blocking;
  // A blocked opponent's messages count as 0, which hides the badge even when the real number is
  // still unknown and negative.
  const int count = std::ranges::count(blocked, game_->opponent.id) ? 0 : game_->unseenMessages;
  if (count < 0) return;  // not known yet
  unseenMessagesCount->setText(std::to_string(count));
  badge().setActive(count > 0);
}

void PVPCellScript::describe(Describe& t) {
  using P = PVPCellScript;
  t.members<&P::rectTransform, &P::button, &P::buttonBackground, &P::_username, &P::_level, &P::_timer,
            &P::_myScore, &P::_opponentScore, &P::_userScoreTitle, &P::_opponentScoreTitle, &P::avatar,
            &P::unseenMessagesCount>();
}

void OpponentTurnGameScript::ShowAvatar() {
  const bool waiting = game()->state == GameState::WAITING_FOR_ACCEPTION;
  // While nobody has accepted there is no opponent to draw, so the base version is left out and
  // the waiting image takes the place of the foreground parts. Both are set in either case, so the
  // cell can change back.
  if (!waiting) PVPCellScript::ShowAvatar();
  for (auto& part : _avatarForeground) part->setActive(!waiting);
  _waitingImage->setActive(waiting);
}

void OpponentTurnGameScript::describe(Describe& t) {
  // Without this call the fields of the base class would be left undescribed.
  PVPCellScript::describe(t);
  t.members<&OpponentTurnGameScript::_avatarForeground, &OpponentTurnGameScript::_waitingImage>();
}

void FinishedGameScript::Setup(std::shared_ptr<AbstractGame> game, GameClick clickCallback) {
  // Comes first because ShowResult reads the game that this stores. The parameters have been moved
  // from afterwards and must not be used again.
  PVPCellScript::Setup(std::move(game), std::move(clickCallback));
  ShowResult();
}

void FinishedGameScript::ShowResult() {
  auto result = [this](const char* key, Color color) {
    _resultText->setKey(key);
    _resultText->setColor(color);
  };
  const Color won = ThemeColors::GetOrange(8), lost = ThemeColors::GetRed(1), tie = ThemeColors::GetBlue(1);
  // Giving up and running out of time decide the result by themselves, whatever the scores say,
  // and show a sentence in place of the scores. Only FINISHED compares the points.
  switch (game()->state) {
    case GameState::GIVE_UP:
      result("Give_Up", lost);
      return ShowStatus(Localization::GetText("You_Give_Up"));
    case GameState::STATE_OPPONENT_GIVEUP:
      result("You_Win", won);
      return ShowStatus(Localization::GetText("Opponent_Give_Up"));
    case GameState::I_EXPIRED:
      result("You_Lose", lost);
      return ShowStatus(Localization::GetText("Your_Time_Is_Up"));
    case GameState::OPPONENT_EXPIRED:
      result("You_Win", won);
      return ShowStatus(
          Localization::GetText("Opponent_Time_Is_Up", {{"$$username", game()->opponent.username}}));
    case GameState::FINISHED: {
      const int mine = game()->myScore, theirs = game()->opponent.score;
      const bool perfect =
          mine == kRounds * kQuestions || mine == 190 || mine == 380;  // nobody can have more: both have won
      // Equal scores are a tie unless they are perfect: 190 to 190 counts as won, and so does 190
      // to 170, while 170 to 190 is lost.
      if (mine > theirs || (mine == theirs && perfect))
        result("You_Win", won);
      else if (mine < theirs)
        result("You_Lose", lost);
      else
        result("We_You_Tie", tie);
      return ShowScores();
    }
    default:
      // Emptied so that a cell used before doesn't go on showing the result of another game.
      _resultText->setText("");
      return ShowScores();
  }
}

void FinishedGameScript::ShowStatus(std::string text) {
  _statusText->setText(std::move(text));
  // The sentence and the scores exclude each other. Both functions set both fields, so the cell
  // shows the right one whatever it showed before.
  _statusField->setActive(true);
  _scoreField->setActive(false);
}

void FinishedGameScript::ShowScores() {
  _scoreField->setActive(true);
  _statusField->setActive(false);
}

void FinishedGameScript::describe(Describe& t) {
  using F = FinishedGameScript;
  // As in the other cell, the inherited fields come from the base class and its own are added.
  PVPCellScript::describe(t);
  t.members<&F::_resultText, &F::_statusText, &F::_scoreField, &F::_statusField>();
}

}  // namespace velmora
