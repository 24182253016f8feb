/*
 * Makes and reads the signed tokens of a session. make joins head and body, each in Base64 for
 * addresses, and signs them; read checks that signature before it decodes anything. Besides the
 * session the body holds what the token is for, its end and a generation that endAccess raises.
 */
#include "server/accounts/tokens.h"

#include "core/cipher/base64.h"
#include "core/cipher/random_text.h"
#include "core/clock.h"
#include "core/json.h"
#include "server/net/signature.h"
#include "server/players/player.h"

namespace velmora::server {

namespace {

constexpr int kHour = 3600;
constexpr int kHalfYear = 183 * 24 * kHour;

// JSON Web Tokens use the alphabet that is safe in addresses, without padding.
std::string encode(const Json& json) {
  auto text = Base64::encode(json.dump());
  while (text.ends_with('=')) text.pop_back();
  for (char& c : text) c = c == '+' ? '-' : c == '/' ? '_' : c;
  return text;
}

std::optional<Json> decode(std::string_view part) {
  std::string text(part);
  for (char& c : text) c = c == '-' ? '+' : c == '_' ? '/' : c;
  // Puts back the padding that encode took off: 6 signs become (6 + 3) / 4 * 4 = 8, while 8 stay
  // 8.
  text.resize((text.size() + 3) / 4 * 4, '=');
  auto bytes = Base64::decode(text);
  return bytes ? Json::parse(*bytes) : std::nullopt;
}

}  // namespace

Session Tokens::newSession(const Player& player) {
  return {player.id, randomText(12, "abcdefghijklmnopqrstuvwxyz0123456789"), player.passwordChanges};
}

std::string Tokens::access(const Session& session) const { return make(session, "access", kHour); }
std::string Tokens::refresh(const Session& session) const { return make(session, "refresh", kHalfYear); }
std::string Tokens::chat(const Session& session) const {
  // Session id and password count both go in, so the chat token changes when the password does.
  return chatToken(secret_, std::to_string(session.player),
                   session.id + "-" + std::to_string(session.password));
}

std::string Tokens::email(int64_t player, const std::string& address) const {
  return sign(secret_, "email " + std::to_string(player) + " " + address);
}

std::optional<Session> Tokens::readAccess(std::string_view token) const { return read(token, "access"); }
std::optional<Session> Tokens::readRefresh(std::string_view token) const { return read(token, "refresh"); }

std::string Tokens::make(const Session& session, const char* use, int seconds) const {
  auto head = encode(Json::object({{"alg", "HS256"}, {"typ", "JWT"}}));
  auto body = encode(Json::object({{"sub", std::to_string(session.player)},
                                   {"sid", session.id},
                                   {"pwd", session.password},
                                   {"use", use},
                                   {"gen", generation_.load()},
                                   {"exp", Clock::unixSeconds() + seconds}}));
  auto signedPart = head + "." + body;
  return signedPart + "." + sign(secret_, signedPart);
}

std::optional<Session> Tokens::read(std::string_view token, const char* use) const {
  auto end = token.rfind('.');
  auto begin = token.find('.');
  // With a single dot both searches find the same one, and without any both find none. Either way
  // it isn't a token of three parts.
  if (end == begin || end == std::string_view::npos) return {};
  if (!same(token.substr(end + 1), sign(secret_, token.substr(0, end)))) return {};
  auto body = decode(token.substr(begin + 1, end - begin - 1));
  // Both kinds are signed with the same secret, so this keeps a refresh token from passing as an
  // access token and the other way round.
  if (!body || (*body)["use"].toText("") != use) return {};
  const auto endsAt = (*body)["exp"].toInt64(0);
  const bool isOver = endsAt <= Clock::unixSeconds() || (*body)["gen"].toInt(0) != generation_;
  // A refresh token is given back even when it is over, with its `endsAt`, for the caller to
  // judge. A raised generation likewise ends access tokens but not refresh tokens.
  if (std::string_view(use) == "access" && isOver) return {};
  return Session{(*body)["sub"].toInt64(0), (*body)["sid"].toText(""), (*body)["pwd"].toInt(0), endsAt};
}

}  // namespace velmora::server
