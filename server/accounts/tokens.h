#pragma once
#include <atomic>
#include <optional>
#include <string>
#include <string_view>

namespace velmora::server {

struct Player;

// One sign-in on one device. Several of one player work side by side.
struct Session {
  int64_t player = 0;
  std::string id;
  int password = 0;    // the player's `passwordChanges` when it was last renewed
  int64_t endsAt = 0;  // of the token that it was read from
};

// The tokens that say who sends a request: signed JSON Web Tokens, so nothing has to be kept.
class Tokens {
 public:
  explicit Tokens(std::string secret) : secret_(std::move(secret)) {}

  static Session newSession(const Player& player);
  std::string access(const Session& session) const;   // good for an hour
  std::string refresh(const Session& session) const;  // good for half a year, and more than once
  std::string chat(const Session& session) const;
  // Proves that somebody has read what was sent to a player's address.
  std::string email(int64_t player, const std::string& address) const;
  // None when the token is damaged, not of this kind or over. Whether a refresh token is over depends on its
  // player: see `endsAt`.
  std::optional<Session> readAccess(std::string_view token) const;
  std::optional<Session> readRefresh(std::string_view token) const;

  // Every access token handed out so far counts as over from here on.
  void endAccess() { ++generation_; }

 private:
  std::string make(const Session& session, const char* use, int seconds) const;
  std::optional<Session> read(std::string_view token, const char* use) const;

  std::string secret_;
  std::atomic<int> generation_ = 0;
};

}  // namespace velmora::server
