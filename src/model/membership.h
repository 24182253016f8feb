#pragma once
#include <functional>
#include <string>

#include "model/clan/clan_badges.h"
#include "net/network.h"

namespace velmora {

enum class LoginType { Username, PhoneNumber, Email };

// The player's account: signing in, registering, loading. Each call sends one request; what its reply says
// has been taken over, and the sign-in kept for the next start, when the caller's `onSuccess` gets it. Only
// the player of a login or a registration is left to the caller, who may have to wait with it: TakePlayer.
namespace MemberShip {

using Reply = Network::JsonCallback;

// `onClanBadge` runs when the state of the clan's game has come as well. A reply that `isWanted` turns down
// changes nothing.
void Load(
    Reply onSuccess, Reply onFailure, Action onClanBadge = {},
    std::function<bool()> isWanted = [] { return true; });
void Login(const std::string& loginName, const std::string& password, LoginType type, Reply onSuccess,
           Reply onFailure);
void FastRegister(Reply onSuccess, Reply onFailure);  // a new account, without any input

// After each of them, since the server's switches may have changed. Set at start-up.
inline std::function<void()> loadAds = [] {};

// Makes the player of a reply's "data" the signed-in one, with the server's switches. False when the reply
// lacks what every player has; then nothing has changed.
bool TakePlayer(const Json& data);

}  // namespace MemberShip
}  // namespace velmora
