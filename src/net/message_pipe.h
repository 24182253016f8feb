#pragma once
#include <string>

#include "core/json.h"
#include "engine/action.h"

namespace velmora {
enum class PushEventType : int;
}

// The event bus between the real-time channel and the screens. Screens start listening when they are enabled
// and stop when they are disabled; what nobody listens to meanwhile is held for them. The first screen that
// listens once the player has signed in opens the connection. Main thread only.
namespace velmora::MessagePipe {

using Listener = Callback<const Json&>;

// Hands the held events of that type over before it returns, the oldest first.
//
//   MessagePipe::StartListening(PushEventType::GAME_ACCEPTED, {this, &MainScene::OnGameAccepted});
//   MessagePipe::StopListening(this);
void StartListening(PushEventType type, Listener listener);
// Ends all that this listener has started; others go on. Events of a type that nobody listens to any more are
// held.
void StopListening(const Object* listener);
bool RemoveUnresponsiveEvent(PushEventType type);  // forgets the held ones; false when there are none

// A message as the server sends it.
void TriggerEvent(Json message);
// An event made on this device; a fake one carries "is_fake", so that screens know it for an old one.
void CreateEvent(PushEventType type, Json data, bool isFake);
// Applies a new level when the data holds one. Replies to requests carry it too.
void ChangeLevelHandler(const Json& data);

// The topic of the player's clan, when there is one.
void SubscribeToClan();
void UnSubscribeFromClan();
void PublishMessageToTopic(const std::string& topic, const std::string& message);

// Ends the connection and forgets everybody who listens and everything that is held.
void DestroyMessagePipe();

}  // namespace velmora::MessagePipe
