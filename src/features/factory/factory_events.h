#pragma once
#include <string>

#include "net/form.h"

namespace velmora {

// Reports a player's step in the question factory. `sourceState`: the screen from which it was entered.
// `categories` follow the player's id.
void LogFactoryEvent(const std::string& event, const std::string& sourceState, const Form& categories = {});

}  // namespace velmora
