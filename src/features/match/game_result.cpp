/*
 * Turns a game's state into a headline, its colour and the gains, and celebrates a win. Show maps
 * the state to an Outcome and the outcome to a Look. A game without an outcome hides the node and
 * leaves its id in runningGame_; a later call with the same id and an outcome sets off the
 * animation. Calls for running games therefore matter as much as the one at the end.
 */
#include "features/match/game_result.h"

#include "engine/describe.h"
#include "model/games/game_gains.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<GameResult> type("GameResult");

enum class Outcome { None, Won, Tied, Lost, GaveUp, Late };

Outcome outcomeOf(const PvpGame& game) {
  switch (game.state) {
    case GameState::GIVE_UP:
      return Outcome::GaveUp;
    case GameState::I_EXPIRED:
      return Outcome::Late;
    case GameState::STATE_OPPONENT_GIVEUP:
    case GameState::OPPONENT_EXPIRED:
      return Outcome::Won;
    case GameState::FINISHED:
      // The tie is asked about first; what is neither tied nor losing counts as won.
      return game.IsTie() ? Outcome::Tied : game.IsLosing() ? Outcome::Lost : Outcome::Won;
    default:
      return Outcome::None;
  }
}

struct Look {
  const char* title;
  Color color;
};

Look lookOf(Outcome outcome) {
  switch (outcome) {
    case Outcome::Won:
      return {"You_Win", ThemeColors::GetOrange(3)};
    case Outcome::Tied:
      return {"We_You_Tie", ThemeColors::GetWhite(0)};
    case Outcome::Lost:
      return {"You_Lose", ThemeColors::GetWhite(0)};
    case Outcome::Late:
      return {"Your_Time_Is_Up", ThemeColors::GetWhite(0)};
    // From Show only GaveUp gets here, since None has returned before.
    default:
      return {"You_Give_Up", ThemeColors::GetWhite(0)};
  }
}

}  // namespace

void GameResult::Show(const PvpGame& game) {
  const Outcome outcome = outcomeOf(game);
  node().setActive(outcome != Outcome::None);
  if (outcome == Outcome::None) {
    runningGame_ = game.id;
    return;
  }
  const Look look = lookOf(outcome);
  title->setKey(look.title);
  title->setColor(look.color);
  const GameGains& brought = (*GameGains::Known)[game.id];
  coins->setText("+" + std::to_string(brought.coins));
  xp->setText("+" + std::to_string(brought.xp));
  // One gain is enough to show both: 20 coins without xp read "+20" and "+0".
  gains->setActive(brought.coins || brought.xp);
  // Only a game last seen running here is animated; one that was over when first shown just gets
  // its texts. With runningGame_ at 7, the end of game 7 pops the title and sets the field to 0,
  // so the next refresh of that game stops here.
  if (runningGame_ != game.id) return;
  runningGame_ = 0;
  UiAnimations::Pop(title->node());
  if (outcome != Outcome::Won) return;
  confetti->Play();
  SoundManager::Instance().PlayAudioOnce(SoundManager::LEVEL_UP_SOUND);
}

void GameResult::describe(Describe& t) {
  using G = GameResult;
  t.members<&G::title, &G::gains, &G::coins, &G::xp, &G::confetti>();
}

}  // namespace velmora
