#pragma once
#include <memory>
#include <string>
#include <vector>

#include "features/events/event_model.h"

namespace velmora {

// What the game's makers tell the player: a card with a picture and a button. The device keeps it, also
// between two starts, until it expires.
class MarketingEventModel : public EventModel, public std::enable_shared_from_this<MarketingEventModel> {
 public:
  std::string title, text;
  std::string buttonTitle;  // empty: no button
  std::string linkURL, imageURL;
  int64_t expireAt = 0;  // the server's Unix seconds
  bool isEventSeen = false;

  // The player's own, without those that have expired, in the order of their arrival.
  static std::vector<std::shared_ptr<MarketingEventModel>> LoadSavedEvents();

  void ParseEvent(const Json& event);
  bool IsExpired() const;
  bool SaysTheSame(const MarketingEventModel& other) const { return data_ == other.data_; }
  void SaveEvent() const;  // in place of what was stored of it

  // Once the server knows, it isn't told again.
  void OnMarketingEventSeenAsync(Callback<bool> onFinishAPICall);
  void OnEventClicked();

 private:
  Form form() const;

  int64_t player_ = -1;  // whose card it is
  Json data_;            // as the server sent it
};

}  // namespace velmora
