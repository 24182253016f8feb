#pragma once
#include <memory>

#include "model/games/pvp_game.h"

namespace velmora {

class ClanModel;

namespace CurrentGameHolder {

inline std::shared_ptr<PvpGame> Game;  // the one on screen, or none
// The player's own clan with all that its pages show, once it was loaded. LocalPlayer changes it.
inline std::shared_ptr<ClanModel> CurrentClan;

}  // namespace CurrentGameHolder
}  // namespace velmora
