#pragma once
#include <string>

#include "engine/action.h"

// Links of the game's own scheme that come from outside. The desktop starts the program with one; when the
// game runs already, it is handed to that.
namespace velmora::LinkActivation {

// For the program's start: true when a running game has taken the link, so that this one can end.
bool handOver(const std::string& link);
// Otherwise it is kept for whoever listens first.
void startedWith(const std::string& link);

void listen(Callback<const std::string&> activated);  // on the main thread

}  // namespace velmora::LinkActivation
