#pragma once
#include "server/questions/reviews.h"

namespace velmora::server {

// Without line breaks and needless blanks. Throws a Refusal for what would break a round: empty, equal or
// endless texts.
Draft checked(Draft draft);

// The reason, by its id in the catalogue, for which a careful reader declines a question without knowing its
// answer; 0 when there is none.
int flawIn(World& world, const Question& question);

}  // namespace velmora::server
