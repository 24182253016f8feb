#include "core/settings.h"

#include <cstdlib>
#include <vector>

#include "core/cipher/random_text.h"
#include "core/files.h"

namespace velmora::Settings {

namespace {

constexpr std::string_view kSmall = "abcdefghijklmnopqrstuvwxyz";
constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr std::string_view kSmallAndDigits = "abcdefghijklmnopqrstuvwxyz0123456789";
constexpr std::string_view kCapitalsAndDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
constexpr std::string_view kLettersAndDigits =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

// A key is never built in: each installation draws its own.
struct Key {
  size_t length;
  std::string_view alphabet;
  int count = 1;
};

struct Setting {
  std::string_view name;
  Json value;  // none: the file must give it
  Key key{};
};

const std::vector<Setting>& table() {
  static const std::vector<Setting> settings = {
      // The edition: "ar", "fa" or "en", and whether its record tab opens record mode or the statistics page.
      {"language", "ar"},
      {"recordMode", false},

      // Origins of the game servers, such as "https://host:5443". Record mode always plays on the one of
      // "iran".
      {"server.mena", {}},
      {"server.europe", {}},
      {"server.iran", {}},
      {"server.tests", Json::object()},  // name of a test server to its origin

      {"mqtt.international", {}},
      {"mqtt.regional", {}},
      {"mqtt.port", 64529},

      // One more certificate authority that HTTP and MQTT trust, as a PEM file.
      {"tls.authorityFile", ""},
      // What the client shows to the server: a PKCS#12 container in Base64, enciphered under the key. Empty:
      // nothing.
      {"tls.clientCertificate", ""},
      {"tls.clientCertificateKey", {}, {10, kLettersAndDigits}},
      {"tls.clientCertificatePassword", {}, {16, kLettersAndDigits}},

      // The payload cipher's parts, equal on both sides, and those of the lucky wheel's ad verification.
      {"cipher.keyPart", {}, {10, kLetters}},
      {"cipher.saltPart", {}, {10, kLetters}},
      {"cipher.initText", {}, {6, kSmall}},
      {"cipher.adKeyPart", {}, {16, kLettersAndDigits}},
      {"cipher.adSaltPart", {}, {16, kLettersAndDigits}},

      // The public half of the key with which the phone's store signs what it has sold, as Base64 DER.
      {"storeKey", ""},

      // Of the rounds that the client keeps on this device: that of earlier versions, so that it still opens
      // theirs.
      {"storage.gameKey", "f7c2a9e40b3d8165"},

      // Accounts of the analytics and attribution services, one for each store edition.
      {"analytics.regional", {}, {20, kCapitalsAndDigits}},
      {"analytics.sibche", {}, {20, kCapitalsAndDigits}},
      {"analytics.ios", {}, {20, kCapitalsAndDigits}},
      {"analytics.direct", {}, {20, kCapitalsAndDigits}},
      {"analytics.international", {}, {20, kCapitalsAndDigits}},
      {"attribution.regional", {}, {15, kSmall}},
      {"attribution.direct", {}, {15, kSmall}},
      {"attribution.international", {}, {15, kSmall}},
      {"attribution.app", {}, {12, kSmallAndDigits}},
      {"attribution.events", {}, {6, kSmallAndDigits, 33}},  // in the order of AnalyticsEventNames

      // The places in the game at the ad network.
      {"ads.freeCoin", "velmora/1"},
      {"ads.starLeague", "velmora/2"},
      {"ads.extraGame", "velmora/3"},
      {"ads.wheelOfFortune", "velmora/4"},
      {"ads.gameSceneNative", "velmora/5"},
      {"ads.questionScene2", "velmora/6"},
      {"ads.gameExit", "velmora/7"},
      {"ads.questionScene1", "velmora/8"},
      {"ads.pvpInterstitial", "velmora/9"},
      {"ads.tournamentInterstitial", "velmora/10"},

      {"links.site", "https://velmora.example"},
      {"links.privacyArabic", "/privacy/ar"},
      {"links.privacyPersian", "/privacy/fa"},
      {"links.privacyEnglish", "/privacy/en"},
      {"links.faqInternational", "/faq/international/?"},
      {"links.faqRegional", "/faq/?"},
      {"links.start", "/start"},
      {"links.blog", "/blog"},
      {"links.community", "/community"},
      {"links.giftShop", "/gift-shop"},
      {"links.landing", "/landing"},
      {"links.redirect", "/get"},  // followed by the store's path
      {"links.downloadTracker", "/get/download"},
      {"links.shareTracker", "/get/share"},
      {"links.storeBazaar", "/store/bazaar"},
      {"links.storeMyket", "/store/myket"},
      {"links.storeDirect", "/store/direct"},
      {"links.storeInternational", "/store/international"},
      {"links.telegram", "/social/telegram"},
      {"links.instagram", "/social/instagram"},
      {"links.facebook", "/social/facebook"},
      {"links.twitter", "/social/twitter"},
      {"supportMail", "support@velmora.example"},
  };
  return settings;
}

Json given = Json::object();

const Setting& find(std::string_view name) {
  for (const auto& setting : table())
    if (setting.name == name) return setting;
  throw SettingsError("there is no setting " + std::string(name));
}

bool canBeRead(const Json& value, const Setting& setting) try {
  const Json& usual = setting.value;
  if (value.isNull()) return true;
  if (usual.isObject()) return value.isObject();
  if (setting.key.count > 1) return value.isArray();
  if (usual.isNumber())
    value.toInt();
  else if (usual == Json(false))
    value.toBool();
  else
    value.toText();
  return true;
} catch (const JsonError&) {
  return false;
}

Json draw(const Key& key) {
  if (key.count == 1) return randomText(key.length, key.alphabet);
  Json list = Json::array();
  for (int i = 0; i < key.count; ++i) list.add(randomText(key.length, key.alphabet));
  return list;
}

}  // namespace

std::string defaultPath() {
  const char* path = std::getenv("VELMORA_SETTINGS");
  return path && *path ? path : Files::dataFolder() + "/settings.json";
}

Json read(const std::string& path) {
  const auto values = Json::parse(Files::readIfThere(path).value_or("{}"));
  if (!values || !values->isObject())
    throw SettingsError("The settings at " + path +
                        " are not a JSON object. Without the file, velmora-server makes a new one.");
  std::string wrong;
  for (const auto& setting : table())
    if (!canBeRead((*values)[setting.name], setting)) wrong += "\n  " + std::string(setting.name);
  if (!wrong.empty())
    throw SettingsError("The settings at " + path + " have values of the wrong kind:" + wrong);
  return *values;
}

void load(const std::string& path) {
  constexpr auto kHelp = "\nvelmora-server writes what is missing when it starts; ./play starts both.";
  if (!Files::exists(path)) throw SettingsError("There are no settings at " + path + "." + kHelp);
  Json values = read(path);
  std::string missing;
  for (const auto& setting : table())
    if (setting.value.isNull() && values[setting.name].empty()) missing += "\n  " + std::string(setting.name);
  if (!missing.empty())
    throw SettingsError("The settings at " + path + " lack these values:" + missing + kHelp);
  use(std::move(values));
}

void use(Json values) { given = std::move(values); }

const Json& get(std::string_view name) {
  const auto& setting = find(name);
  const Json& value = given[name];
  if (!value.isNull()) return value;
  if (setting.value.isNull()) throw SettingsError("no value for the setting " + std::string(name));
  return setting.value;
}

std::string text(std::string_view name) { return get(name).toText(); }
int number(std::string_view name) { return get(name).toInt(); }
bool flag(std::string_view name) { return get(name).toBool(); }

std::string link(std::string_view name) {
  auto address = text("links." + std::string(name));
  return address.starts_with('/') ? text("links.site") + address : address;
}

Json fresh() {
  Json values = Json::object();
  for (const auto& setting : table()) {
    if (setting.key.length)
      values.set(setting.name, draw(setting.key));
    else
      values.set(setting.name, setting.value.isNull() ? Json("") : setting.value);
  }
  return values;
}

void save(const std::string& path, const Json& values) {
  Files::write(path, values.dump(2) + "\n", Files::Access::Private);
}

}  // namespace velmora::Settings
