#pragma once
#include <string>

#include "core/json.h"

namespace velmora {

// The picture of a question.
struct QuestionImage {
  std::string imageUrl, checkSum;

  QuestionImage() = default;
  explicit QuestionImage(const Json& json)
      : imageUrl(json["url"].toText("")), checkSum(json["checksum"].toText("")) {}
};

}  // namespace velmora
