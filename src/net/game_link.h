#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/json.h"
#include "net/form.h"

namespace velmora {

enum class PushEventType : int;

// What the road to the server needs of the game above it. Start-up fills it in; as it stands here, nobody has
// signed in. Called on the main thread only.
struct GameLink {
  // The signed-in player.
  std::function<int64_t()> playerId = [] { return int64_t{-1}; };
  std::function<std::string()> chatToken = [] { return std::string(); };  // the real-time channel's password
  std::function<int64_t()> clanId = [] { return int64_t{0}; };            // 0 or -1 without a clan
  std::function<void(int level, int maxXp)> setLevel = [](int, int) {};
  // What an event changes in the player's records, once, however many screens listen to it.
  std::function<void(PushEventType, const Json&)> takeEvent = [](auto, auto&) {};

  // The real-time channel has begun; what was sent before is lost.
  std::function<void()> tunedIn = [] {};

  // The server takes this sign-in no more, and says why.
  std::function<void(const Json& refusal)> signedOut = [](auto&) {};

  std::function<std::string()> advertisingId = [] { return std::string("notDetected"); };
  std::function<void(const std::string& event, const Form& parameters)> logEvent = [](auto&, auto&) {};

  // Rows of the local database. 5 of "last" holds the user name; the others hold the pieces of the tokens
  // that earlier versions of the game left there.
  std::function<std::optional<std::string>(int row)> lastRow = [](int) { return std::nullopt; };
  std::function<std::optional<std::string>(int row)> clanMembersRow = [](int) { return std::nullopt; };
  std::function<void()> deleteTokenRows = [] {};
  std::function<void(const std::string& name)> saveUserName = [](auto&) {};
};
inline GameLink gameLink;

}  // namespace velmora
