/*
 * Copies an event's fields from JSON: a missing text becomes an empty string, while the id and
 * both times have no default to fall back on.
 */
#include "model/special_event_model.h"

namespace velmora {

void SpecialEventModel::ParseEvent(const Json& json) {
  id = json["id"].toInt();
  title = json["title"].toText("");
  webUrl = json["web_url"].toText("");
  startingTime = json["starting_time"].toInt64();
  endingTime = json["ending_time"].toInt64();
  backgroundUrl = json["bkg_url"].toText("");
  foregroundUrl = json["frg_url"].toText("");
  iconUrl = json["icon_url"].toText("");
  iconBackgroundUrl = json["icon_bkg_url"].toText("");
}

}  // namespace velmora
