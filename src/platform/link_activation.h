#pragma once
#include <string>

#include "engine/action.h"

// Links of the game's own scheme that come from outside. The desktop starts the program with one; when the
// game runs already, it is handed to that.
namespace velmora::LinkActivation {

// For the program's start: true when a running game has taken the link, so that this one can end.
bool handOver(const std::string& link);
// Otherwise this game takes all links from now on, its own first, if it was started with one. Until somebody
// listens the latest is kept.
void begin(const std::string& link = "");

void listen(Callback<const std::string&> activated);  // on the main thread

}  // namespace velmora::LinkActivation
