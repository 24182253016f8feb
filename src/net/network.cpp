/*
 * Sends encoded forms to the game server and sorts each reply into success or failure. Post()
 * files the request under a number, the HTTP client carries the message, and arrive() takes the
 * request out again on the main thread for HandlePostRequest() to judge. SynchronizedPost() waits
 * for the reply and goes straight to that last step. A rejected token leads through
 * RefreshToken(), which itself uses Post() and then sends the first request again.
 */
#include "net/network.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

#include "config/market_links.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "config/time_zone_country_detector.h"
#include "core/cipher/payload_cipher.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "engine/preferences.h"
#include "engine/wall.h"
#include "net/game_link.h"
#include "net/http_client.h"
#include "net/message_pipe.h"
#include "net/protected_answers.h"
#include "net/status_name.h"
#include "net/token_store.h"

namespace velmora::Network {

namespace {

// Everything that is needed to send it again.
struct Request {
  std::string url;
  Form parameters;
  std::string name;
  JsonCallback success, failure;
  int retryCount;
  int timeout;
  // Set by prepare() at each sending, so the response time of a repeated request counts from its
  // last one.
  double sentAt = 0;
};

// Those under way stay on this thread, with the screens that they keep; the network's thread knows their
// numbers.
std::unordered_map<int, Request> underWay;

struct Region {
  std::string locale = "Asia/Dubai", country = "AE";  // what the player's content is chosen by
  std::string realLocale, realCountry;
};

// The real values are the device's own. The other two follow them only for a supported country and
// a language other than Fa; otherwise they stay at Asia/Dubai and AE.
Region InitLocale() {
  TimeZoneCountryDetector detector;
  Region region;
  region.realLocale = detector.GetTimeZoneId();
  region.realCountry = detector.GetCountryCode(region.realLocale);
  if (AppConstants::market == StoreMarket::Direct) AppConstants::SetMarketFromCountry(region.realCountry);
  if (Localization::currentLanguage != Language::Fa && detector.IsSupportedCountry(region.realCountry)) {
    region.locale = region.realLocale;
    region.country = region.realCountry;
  }
  return region;
}

const Region& region() {
  // Found once and kept while the program runs, so a later change of language doesn't alter it.
  static const Region found = InitLocale();
  return found;
}

const char* languageName() {
  switch (Localization::currentLanguage) {
    case Language::Eng:
      return "eng";
    case Language::Fa:
      return "fa";
    default:
      return "ar";
  }
}

// What every request says first.
Form AddDefaultBody() {
  auto cipher = PayloadCipher::GetInstance();
  auto id = std::to_string(gameLink.playerId());
  // The player's id goes into each enciphered value, so another player needs a new body even when
  // all else is the same.
  auto twin = [&](const std::string& value) { return cipher.XorTransform(value, id); };
  auto device = MarketLinks::GetDeviceId();
  return {{"special", 1},
          {"dorvik", 1},
          {"harmful_apps_version", 1},
          {"res_type_id", 1},
          {"client", MarketLinks::PlatformName},
          {"encrypted_client", twin(MarketLinks::PlatformName)},
          {"asset_version", Preferences::getInt("assetUpdateVersion")},
          {"locale", region().locale},
          {"country", region().country},
          {"real_locale", region().realLocale},
          {"real_country", region().realCountry},
          {"new_ios", true},
          {"UDID", device},
          {"encrypted_UDID", twin(device)},
          {"new_UDID", device},
          {"new_encrypted_UDID", twin(device)},
          {"encrypted_app_version", twin(AppConstants::appVersion)},
          {"encrypted_application_type", twin(MarketLinks::MarketName)},
          {"application_type", MarketLinks::MarketName},
          {"lang", languageName()},
          {"device_type", MarketLinks::DeviceModel},
          {"encrypted_device_type", twin(MarketLinks::DeviceModel)},
          {"app_version", AppConstants::appVersion},
          {"android_sdk_level", MarketLinks::GetAndroidSdkLevel()}};
}

// The same, encoded. Enciphering it takes longer than the whole way to the server, so it is kept until one of
// its values changes.
const std::string& defaultBody() {
  static std::string body;
  static std::tuple<int64_t, int64_t, std::string, std::string, Language> madeFor;
  // Whatever in AddDefaultBody() can change while the program runs has to be listed here too, or
  // the old body goes on being sent.
  std::tuple now(gameLink.playerId(), Preferences::getInt("assetUpdateVersion"), MarketLinks::GetDeviceId(),
                 MarketLinks::MarketName, Localization::currentLanguage);
  if (body.empty() || now != madeFor) {
    body = AddDefaultBody().encoded();
    madeFor = std::move(now);
  }
  return body;
}

std::vector<std::string> AddHeaders() {
  std::vector<std::string> headers;
  if (!accessToken().empty()) headers.push_back("Authorization: Bearer " + accessToken());
  headers.push_back("Content-Type: application/x-www-form-urlencoded");
  headers.push_back("Accept-Language: " + Localization::GetLanguageCode());
  return headers;
}

// Builds the message at the moment of sending, so a repeated request carries the token and default
// values of now. The request's own fields follow the default ones after an "&", which is left out
// when there are none.
HttpRequest prepare(Request& request) {
  auto own = request.parameters.encoded();
  request.sentAt = Clock::sinceStart();
  return {request.url, defaultBody() + (own.empty() ? "" : "&") + own, AddHeaders(), request.timeout};
}

// Has no "status", and by that isRefusal() and isSignedOut() tell it from an answer of the
// server's own.
Json MakeNetworkError(int code) {
  return Json::object(
      {{"message", Localization::GetText("network error")}, {"statusCode", StatusName(code)}});
}

// A fault in analytics must not cost the player the reply.
void logEvent(const char* event, const std::function<Form()>& parameters) {
  // The parameters come as a function so that they are gathered inside the wall as well.
  Wall::around(event, [&] { gameLink.logEvent(event, parameters()); });
}

void LogResponseTime(const Request& request, int code) {
  logEvent("NetworkResponse", [&] {
    // From seconds: 0.25 becomes 250.
    auto milliseconds = static_cast<int64_t>((Clock::sinceStart() - request.sentAt) * 1000);
    Form parameters{{"APIName", request.name},
                    {"ResponseTime", milliseconds},
                    {"ResponseCode", StatusName(code)},
                    {"DeviceIdentifier", MarketLinks::GetDeviceId()},
                    {"GoogleAdID", gameLink.advertisingId()},
                    {"Country", region().realCountry}};
    // -1 stands for no player, and is left out.
    if (gameLink.playerId() != -1) parameters.add("PlayerID", gameLink.playerId());
    return parameters;
  });
}

void LogBadRequest(const Request& request, const Json& reply) {
  logEvent("Network Bad Request", [&] {
    Form parameters{{"APIName", request.name},
                    {"DeviceIdentifier", MarketLinks::GetDeviceId()},
                    {"GoogleAdID", gameLink.advertisingId()},
                    {"Country", region().realCountry}};
    for (const char* member : {"message", "code"})
      if (!reply[member].empty()) parameters.add(member, reply[member].toText(""));
    return parameters;
  });
}

void answer(const Request& request, const JsonCallback& callback, const Json& reply) {
  Wall::aroundReply("reply to " + request.name, [&] { callback(reply); });
}

void arrive(int number, const HttpReply& reply);

void send(Request request) {
  static int last = 0;
  int number = ++last;
  // It writes sentAt into the request, so it must run before the request moves into the table.
  HttpRequest message = prepare(request);
  underWay.emplace(number, std::move(request));
  HttpClient::post(std::move(message), [number, errand = Errand()](HttpReply reply) {
    MainThread::post([number, errand, reply = std::move(reply)] { arrive(number, reply); });
  });
}

// The server has said that this sign-in is over, unlike one that is in trouble or out of reach.
bool isSignedOut(const Json& refusal) {
  const std::string code = refusal["statusCode"].toText("");
  // Needs the server's own "status", with 401, 403 or no code at all. A 503 therefore leaves the
  // player signed in, and so does a network error made here.
  return !refusal["status"].empty() && (code.empty() || code == StatusName(401) || code == StatusName(403));
}

// The server doesn't take the sign-in token any more: a new one is asked for, and the request sent again.
// When it is refused as well, nobody is signed in; the stored tokens stay until somebody signs in again.
// Whoever has signed in meanwhile keeps their own.
void RefreshToken(Request rejected) {
  // Counted down before anything is sent, which is what ends the loop: with the default of 1 both
  // the renewal and the repeated request go out with 0, and a second rejection goes to the failure
  // callback.
  --rejected.retryCount;
  auto pending = std::make_shared<Request>(std::move(rejected));
  // Compares the refresh token sent with the one in use when the reply comes. They differ when
  // somebody has signed in or another request has renewed it meanwhile, and then this reply
  // changes nothing.
  const auto isInUse = [sent = refreshToken()] { return refreshToken() == sent; };
  auto OnTokenRefreshed = [pending, isInUse](const Json& reply) {
    if (isInUse() && !reply["refresh_token"].empty() && !reply["access_token"].empty()) {
      auto refresh = reply["refresh_token"].toText(""), access = reply["access_token"].toText("");
      SetJwtToken(refresh, access);
      Wall::around("storing the renewed token", [&] { SaveJwtToken(refresh, access); });
    }
    // Sent in any case: when the reply's tokens weren't taken, it goes out with those in use now.
    send(std::move(*pending));
  };
  Post(
      AppConstants::baseUrl + ServerPaths::playerTokenRefresh, {{"refresh_token", refreshToken()}},
      RequestNames::refresh, OnTokenRefreshed,
      [pending, isInUse](const Json& reply) {
        if (isInUse() && isSignedOut(reply)) {
          SetJwtToken("", "");
          Wall::around("ending the sign-in", [&] { gameLink.signedOut(reply); });
        }
        // The caller gets the refusal of the renewal, not that of its own request.
        answer(*pending, pending->failure, reply);
      },
      pending->retryCount);
}

bool isTokenRejected(int code, const Json& reply) {
  // The message counts with other error codes too: a 400 that carries it renews the token and
  // isn't logged as a bad request.
  return code == 401 || code == 403 || reply["message"] == "errors.player.not_logged_in";
}

void HandleRefusal(Request request, int code, Json reply) {
  if (isTokenRejected(code, reply)) {
    if (request.retryCount >= 1) return RefreshToken(std::move(request));
  } else if (code == 400) {
    LogBadRequest(request, reply);
  }
  // Replaces a "statusCode" that the server may have sent, since isRefusal() and isSignedOut()
  // compare it with these names.
  reply.set("statusCode", StatusName(code));
  answer(request, request.failure, reply);
}

// Reads what is protected. False when the server says that the request has failed.
bool readReply(Json& reply, const std::string& requestName) {
  // A reply without "status" counts as a success. A failed one returns before its protected parts
  // are read.
  if (!reply["status"].empty() && !reply["status"].toBool()) return false;
  CheckEncryption(reply, requestName);
  return true;
}

void HandlePostRequest(Request request, const HttpReply& message) {
  LogResponseTime(request, message.code);
  if (!message.error.empty()) Log::warning("no reply to " + request.name + ": " + message.error);
  // Refers to the request, so it mustn't be called once that has been moved to HandleRefusal().
  auto fail = [&] { answer(request, request.failure, MakeNetworkError(message.code)); };

  auto reply = Json::parse(message.body);
  if (!reply || !reply->isObject()) return fail();
  if (message.code < 200 || message.code > 299)
    return HandleRefusal(std::move(request), message.code, *reply);

  bool succeeded;
  // Only the reading is inside. The callback runs after it, so a fault of the screen isn't taken
  // for an unreadable reply and answered a second time.
  try {
    succeeded = readReply(*reply, request.name);
  } catch (const std::exception& error) {
    Log::warning("unreadable reply to " + request.name + ": " + error.what());
    return fail();
  }
  // Before the callback, so that the screen already finds the new level applied.
  if (succeeded) MessagePipe::ChangeLevelHandler((*reply)["data"]);
  answer(request, succeeded ? request.success : request.failure, *reply);
}

void arrive(int number, const HttpReply& reply) {
  // Taken out before any callback runs, so that a callback can send further requests and change
  // the table freely.
  auto request = underWay.extract(number);
  HandlePostRequest(std::move(request.mapped()), reply);
}

}  // namespace

void Post(const std::string& url, const Form& parameters, const std::string& requestName,
          JsonCallback success, JsonCallback failure, int retryCount, int timeout) {
  // Pinned callbacks keep their screens until the reply has been handled.
  send({url, parameters, requestName, success.pinned(), failure.pinned(), retryCount, timeout});
}

void SynchronizedPost(const std::string& url, const Form& parameters, const std::string& requestName,
                      JsonCallback success, JsonCallback failure, int retryCount, int timeout) {
  Request request{url, parameters, requestName, success.pinned(), failure.pinned(), retryCount, timeout};
  auto reply = HttpClient::postAndWait(prepare(request));
  // This request never enters the table. Only a token renewal passes it on to send(), and then its
  // callback runs in a later frame.
  HandlePostRequest(std::move(request), reply);
}

// With a "status", a 400 is a refusal and a 503 isn't; without one nothing is.
bool isRefusal(const Json& failure) {
  constexpr int kTroubles[] = {500, 502, 503, 504};
  const std::string code = failure["statusCode"].toText("");
  return !failure["status"].empty() &&
         std::ranges::none_of(kTroubles, [&](int trouble) { return code == StatusName(trouble); });
}

// The device's country, also where the content is chosen by AE.
std::string GetCountryCode() { return region().realCountry; }

}  // namespace velmora::Network
