#pragma once

// What a player's question may look like so that it fits on the card of a round. In UTF-16 units, as fields
// to type in count them.
namespace velmora {

constexpr int kQuestionLength = 110;
constexpr int kChoiceLength = 28;

}  // namespace velmora
