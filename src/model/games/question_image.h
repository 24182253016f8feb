#pragma once
#include <string>

#include "core/json.h"

namespace velmora {

// The picture of a question. Reading it starts its download, so that it is there when the question is shown.
struct QuestionImage {
  std::string imageUrl, checkSum;

  QuestionImage() = default;
  explicit QuestionImage(const Json& json);
};

}  // namespace velmora
