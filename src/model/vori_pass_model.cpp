/*
 * Copies a pass from JSON into plain members, with two degrees of strictness: a missing text
 * becomes empty, while numbers and no_cache are read without a fallback.
 */
#include "model/vori_pass_model.h"

namespace velmora {

// A JsonError leaves no half-filled model behind, so callers have to catch it around the
// construction.
VoriPassModel::VoriPassModel(const Json& json)
    : id(json["id"].toInt()),
      minLevel(json["min_level"].toInt()),
      title(json["title"].toText("")),
      webUrl(json["web_url"].toText("")),
      altWebUrl(json["alt_web_url"].toText("")),
      backgroundUrl(json["bkg_url"].toText("")),
      altBackgroundUrl(json["alt_bkg_url"].toText("")),
      rewardImageUrl(json["reward_image_url"].toText("")),
      startingTime(json["starting_time"].toInt64()),
      endingTime(json["ending_time"].toInt64()),
      createdAt(json["created_at"].toInt64()),
      updatedAt(json["updated_at"].toInt64()),
      noCache(json["no_cache"].toBool()) {}

}  // namespace velmora
