#pragma once
#include "core/json.h"

namespace velmora {

// The parts of a player's avatar, by their ids in the catalogue. 0 and 1 leave a layer as it is: the plain
// face, eyes and mouth, no hair and nothing special.
struct AvatarModel {
  int face = 0, special = 0, mouth = 0, eye = 0, hair = 0;

  void ParseAvatarData(const Json& json) {
    *this = {json["face_id"].toInt(0), json["special_id"].toInt(0), json["mouth_id"].toInt(0),
             json["eye_id"].toInt(0), json["hair_id"].toInt(0)};
  }
  bool operator==(const AvatarModel&) const = default;
};

}  // namespace velmora
