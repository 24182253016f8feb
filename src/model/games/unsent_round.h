#pragma once

namespace velmora {

class AbstractGame;

// The server knows nothing of what this device still has to send: the listed game gets the player's score,
// and after a whole round the state that says so.
void RecallRound(AbstractGame& listed);

}  // namespace velmora
