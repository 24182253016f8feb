#pragma once
#include <memory>

#include "model/pvp_game.h"

namespace velmora::CurrentGameHolder {

inline std::shared_ptr<PvpGame> Game;  // the one on screen, or none

}  // namespace velmora::CurrentGameHolder
