#pragma once

// The help with a question, by its numbers in requests. core/prices.h says what it costs.
namespace velmora {

enum class HintType { none, freezeTime, removeTwoWrong, answerTwice, popularAnswers };

}  // namespace velmora
