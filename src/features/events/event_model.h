#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "core/clock.h"
#include "engine/action.h"
#include "model/request.h"
#include "net/form.h"

namespace velmora {

enum class PushEventType : int;

class EventModel;

// What events ask of the inbox that shows them.
class IEventScene {
 public:
  virtual ~IEventScene() = default;
  virtual void RemoveEvent(const EventModel& event) = 0;  // the player has answered it
};

// Something that waits for the player in the inbox. Two with the same type and id are the same event,
// whatever else they tell.
class EventModel {
 public:
  int64_t eventId = 0;  // of the game or player that it is about
  PushEventType eventType{};
  int64_t createdAt = 0;  // Unix seconds

  static inline IEventScene* eventScene = nullptr;  // none while there is no main screen

  virtual ~EventModel() = default;
  bool operator==(const EventModel& other) const {
    return eventId == other.eventId && eventType == other.eventType;
  }

 protected:
  // Events that come with the player's data lie in an envelope with their time; live ones are the data alone.
  const Json& unwrap(const Json& event);
};

// How the inbox shows a request.
struct RequestCellContent {
  std::string title, description, note;
  Action accept, reject;
};

// Somebody asks the player for something. Once the server has the answer, the request is gone.
class RequestEventModel : public EventModel, public std::enable_shared_from_this<RequestEventModel> {
 public:
  double heardAt = Clock::sinceStart();  // last, since loads repeat it

  virtual void ParseEvent(const Json& event) = 0;
  virtual RequestCellContent GetCell() = 0;
  virtual bool IsSettled() const = 0;  // the player has got there by another way

 protected:
  // Behind the loading overlay. `answered` runs once the server has it, and may use this request.
  using Answered = std::function<void(const Json& reply)>;
  void sendAnswer(const std::function<void(Reply onSuccess, Reply onFailure)>& send,
                  const Answered& answered);
  void sendAnswer(const char* path, const Form& form, const char* requestName, const Answered& answered);
};

}  // namespace velmora
