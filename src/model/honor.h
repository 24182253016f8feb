#pragma once
#include "core/json.h"

namespace velmora {

// An award of a player, as the profile counts them.
struct Honor {
  int id = 0;
  bool hasCounter = false;
  int number = 0;  // how often the player has earned it

  explicit Honor(const Json& json)  // throws JsonError when anything is missing
      : id(json["id"].toInt()), hasCounter(json["has_counter"].toBool()), number(json["number"].toInt()) {}
};

}  // namespace velmora
