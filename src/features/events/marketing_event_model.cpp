/*
 * Reads marketing events, keeps them in a file for each player and tells the server when one is
 * seen or clicked. An event remembers the player who was signed in when it was parsed, and its
 * reports carry that id. Once the server has accepted a seen report, the event is marked and
 * saved.
 */
#include "features/events/marketing_event_model.h"

#include "config/server_paths.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "features/events/deep_link.h"
#include "model/local_player.h"
#include "model/request.h"
#include "storage/game_file.h"

namespace velmora {
namespace {

using Events = std::vector<std::shared_ptr<MarketingEventModel>>;

constexpr auto kFile = "Events.bin";

}  // namespace

void MarketingEventModel::ParseEvent(const Json& event) {
  // SaveEvent writes this data back under "data", so that stored entries can go through the same
  // parsing.
  data_ = unwrap(event);
  eventType = PushEventType::MARKETING_EVENT;
  eventId = data_["id"].toInt();
  expireAt = data_["expired_at"].toInt64();
  title = data_["title"].toText("");
  text = data_["text"].toText("");
  buttonTitle = data_["link_title"].toText("");
  linkURL = data_["link_url"].toText("");
  imageURL = data_["image_url"].toText("");
  player_ = LocalPlayer::GetInstance().id;
}

bool MarketingEventModel::IsExpired() const { return Utils::SecondsUntil(expireAt) < 0; }

// ---- On the device

Events MarketingEventModel::LoadSavedEvents() {
  const auto stored = GameFile(kFile, LocalPlayer::GetInstance().id).Load();
  Events events;
  if (!stored) return events;
  for (const Json& each : (*stored)["events"].items()) {
    auto event = std::make_shared<MarketingEventModel>();
    event->ParseEvent(each);
    // The flag is stored beside the data, not in it, so parsing alone doesn't restore it.
    event->isEventSeen = each["seen"].toBool(false);
    if (!event->IsExpired()) events.push_back(event);
  }
  return events;
}

// Rewrites the whole file: the stored events other than this one, then this one unless it has
// expired. The player of the event must be the one signed in, because the old entries are read
// from the latter's file and written to the former's.
void MarketingEventModel::SaveEvent() const {
  Json kept = Json::array();
  const auto keep = [&kept](const MarketingEventModel& event) {
    kept.add(
        Json::object({{"created_at", event.createdAt}, {"data", event.data_}, {"seen", event.isEventSeen}}));
  };
  for (const auto& event : LoadSavedEvents())
    if (!(*event == *this)) keep(*event);
  if (!IsExpired()) keep(*this);
  GameFile(kFile, player_).Save(Json::object({{"events", kept}}));
}

// ---- For the server

Form MarketingEventModel::form() const { return {{"player_id", player_}, {"event_id", eventId}}; }

void MarketingEventModel::OnMarketingEventSeenAsync(Callback<bool> onFinishAPICall) {
  if (isEventSeen) return;
  // The captured pointer keeps the event alive until the answer comes, even if its card is gone.
  // The event must therefore be owned by a shared_ptr.
  auto seen = [event = shared_from_this(), onFinishAPICall](const Json&) {
    event->isEventSeen = true;
    // After a change of player, saving would mix the events of two players in one file.
    if (event->player_ == LocalPlayer::GetInstance().id) event->SaveEvent();
    onFinishAPICall(true);
  };
  request(ServerPaths::newsSeen, form(), "EventSeen", seen,
          [onFinishAPICall](const Json&) { onFinishAPICall(false); });
}

void MarketingEventModel::OnEventClicked() {
  // Nothing waits for the answer: the link opens even if this report fails.
  request(ServerPaths::newsClick, form(), "EventClicked", {}, {});
  if (!linkURL.empty()) DeepLink::StartLinking(linkURL);
}

}  // namespace velmora
