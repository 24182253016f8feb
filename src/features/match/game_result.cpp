#include "features/match/game_result.h"

#include "config/server_flags.h"
#include "engine/describe.h"
#include "model/local_player.h"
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
      return game.IsTie() ? Outcome::Tied : game.IsLosing() ? Outcome::Lost : Outcome::Won;
    default:
      return Outcome::None;
  }
}

struct Look {
  const char* title;
  Color color;
  const std::string* coins;
};

Look lookOf(Outcome outcome) {
  using namespace ServerFlags;
  switch (outcome) {
    case Outcome::Won:
      return {"You_Win", ThemeColors::GetOrange(3), &wonCoins};
    case Outcome::Tied:
      return {"We_You_Tie", ThemeColors::GetWhite(0), &tieCoins};
    case Outcome::Lost:
      return {"You_Lose", ThemeColors::GetWhite(0), &lostCoins};
    case Outcome::Late:
      return {"Your_Time_Is_Up", ThemeColors::GetWhite(0), &giveupCoins};
    default:
      return {"You_Give_Up", ThemeColors::GetWhite(0), &giveupCoins};
  }
}

}  // namespace

void GameResult::Show(const PvpGame& game) {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  const Outcome outcome = outcomeOf(game);
  node().setActive(outcome != Outcome::None);
  if (outcome == Outcome::None) {
    runningGame_ = game.id;
    level_ = me.level;
    xp_ = me.currentXp;
    maxXp_ = me.maxXp;
    return;
  }
  const Look look = lookOf(outcome);
  title->setKey(look.title);
  title->setColor(look.color);
  if (runningGame_ == game.id) {
    runningGame_ = 0;
    const int gained = me.currentXp - xp_ + (me.level > level_ ? maxXp_ : 0);
    if (gained > 0) seenEnding_ = game.id;
    coins->setText("+" + *look.coins);
    xp->setText("+" + std::to_string(gained));
    UiAnimations::Pop(title->node());
    if (outcome == Outcome::Won) {
      confetti->Play();
      SoundManager::Instance().PlayAudioOnce(SoundManager::LEVEL_UP_SOUND);
    }
  }
  gains->setActive(seenEnding_ == game.id);
}

void GameResult::describe(Describe& t) {
  using G = GameResult;
  t.members<&G::title, &G::gains, &G::coins, &G::xp, &G::confetti>();
}

}  // namespace velmora
