#include "features/clangame/clan_game_play.h"

namespace velmora {

void ClanGamePlayController::Setup(std::shared_ptr<ClanRoundModel> round, std::shared_ptr<ClanGame> game,
                                   Action onDone) {
  round_ = std::move(round);
  game_ = std::move(game);
  onDone_ = std::move(onDone);
}

}  // namespace velmora
