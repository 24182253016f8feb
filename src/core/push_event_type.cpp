/*
 * Translates push events between wire form, enum and name. The table comes from the same macro
 * list as the enum, so the two can't drift apart.
 */
#include "core/push_event_type.h"

#include <algorithm>
#include <charconv>

namespace velmora {

namespace {

struct Event {
  const char* name;
  PushEventType type;
  bool isHeld;
};

constexpr Event kEvents[] = {
#define VELMORA_EVENT(name, number, held) {#name, PushEventType::name, held},
    VELMORA_PUSH_EVENTS(VELMORA_EVENT)
#undef VELMORA_EVENT
};

const Event* find(PushEventType type) {
  auto event = std::ranges::find(kEvents, type, &Event::type);
  return event == std::end(kEvents) ? nullptr : event;
}

}  // namespace

std::optional<PushEventType> parsePushEventType(const Json& type) {
  if (!type.isNumber() && !type.isText()) return {};
  auto text = type.toText();
  int number;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Only a text that is a number to its end counts: "8" is FRIEND_REQUEST, but "8x" goes on to the
  // names and gives none, as does a number too large for int.
  if (error == std::errc() && end == text.data() + text.size()) return PushEventType{number};
  for (const auto& event : kEvents)
    if (text == event.name) return event.type;
  return {};
}

std::string nameOf(PushEventType type) {
  auto event = find(type);
  return event ? event->name : std::to_string(static_cast<int>(type));
}

bool isHeld(PushEventType type) {
  auto event = find(type);
  // An event number that isn't in the table is not held.
  return event && event->isHeld;
}

}  // namespace velmora
