/*
 * Unpacks events for the inbox and carries the player's answer to a request. Success removes the
 * request and then runs answered; failure shows a message and leaves the request where it is.
 */
#include "features/events/event_model.h"

#include "core/utils.h"
#include "ui/popup_view.h"
#include "ui/waiting.h"

namespace velmora {

const Json& EventModel::unwrap(const Json& event) {
  const Json& data = event["data"];
  // An event without an envelope is live, so its time is now.
  createdAt = data.empty() ? Utils::LocalNowSeconds() : event["created_at"].toInt64(0);
  return data.empty() ? event : data;
}

void RequestEventModel::sendAnswer(const std::function<void(Reply, Reply)>& send, const Answered& answered) {
  const Waiting wait;
  // The captured pointer keeps the request alive after RemoveEvent has dropped it from the inbox,
  // so answered can still use it.
  auto done = [request = shared_from_this(), answered](const Json& reply) {
    if (eventScene) eventScene->RemoveEvent(*request);
    answered(reply);
  };
  auto failed = [](const Json& reply) { tell("Error", LinkPopup::MessageOf(reply)); };
  send(wait.then(done), wait.then(failed));
}

void RequestEventModel::sendAnswer(const char* path, const Form& form, const char* requestName,
                                   const Answered& answered) {
  sendAnswer([=](Reply success, Reply failure) { request(path, form, requestName, success, failure); },
             answered);
}

}  // namespace velmora
