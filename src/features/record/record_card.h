#pragma once
#include "engine/action.h"
#include "engine/node.h"

// The cards of record mode. Their way in and out is all that lies between an answer and the next question.
namespace velmora::RecordCard {

constexpr float kFlight = 0.2f;  // seconds

void Rest(Node& card);  // at once
void FlyIn(Node& card);
void FlyOut(Node& card, Action done);

}  // namespace velmora::RecordCard
