/*
 * Joins web server, broker, world and a clock thread around one mutex, lock_. Requests, broker
 * messages, test commands and the clock take that lock before they touch the world. After a
 * request or a command the broker catches up and the clock thread is woken, because something may
 * now be due earlier than it expected. The constructor builds the parts in the order in which they
 * need each other, and the destructor ends the web server first, then the clock, then the broker.
 */
#include "server/game_server.h"

#include <netinet/in.h>
#include <unistd.h>

#include <chrono>

#include "core/cipher/base64.h"
#include "core/cipher/random_text.h"
#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/settings.h"
#include "server/chat.h"
#include "server/clans/own_clans.h"
#include "server/client_config.h"
#include "server/control.h"
#include "server/days.h"
#include "server/due.h"
#include "server/net/hearing.h"
#include "server/players/people.h"
#include "server/questions/reviews.h"

namespace velmora::server {

namespace {

constexpr const char* kHost = "localhost";

std::string accountsIn(const Options& options) { return options.folder + "/server/velmora.sqlite"; }

// Signs the tokens, so it lasts as long as the accounts do: a token must never name somebody else's.
std::string secretOf(const Options& options) {
  const auto path = options.folder + "/server/secret";
  // Without an accounts file a secret that still lies there is passed over and replaced, so tokens
  // for accounts that are gone stop being valid.
  const bool accounts = !options.memory && Files::exists(accountsIn(options));
  if (auto kept = accounts ? Files::readIfThere(path) : std::nullopt) return *kept;
  auto secret = randomText(40, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
  // A run in memory leaves the stored secret alone, since the accounts on disk still depend on it.
  if (!options.memory) Files::write(path, secret, Files::Access::Private);
  return secret;
}

// What the client's settings say already stays, above all the keys of what it has stored.
Json settingsIn(const std::string& path) {
  auto settings = Settings::fresh();
  const Json saved = Settings::read(path);
  // An empty saved value gives way to the fresh one.
  for (const auto& [name, value] : saved.members())
    if (!value.empty()) settings.set(name, value);
  return settings;
}

bool isFree(int port) {
  const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
  // Old connections of the former server may linger in TIME_WAIT, and without this its port would
  // count as taken.
  setsockopt(probe, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(static_cast<uint16_t>(port));
  const bool free = !bind(probe, reinterpret_cast<sockaddr*>(&address), sizeof address);
  close(probe);
  return free;
}

// When any port will do, a server that comes back takes those where running games look for it.
Options withFormerPorts(Options options, const Json& settings) {
  // writeSettings puts the address here at each start, so it is empty only if no server has
  // written these settings yet.
  const std::string address = settings["server.mena"].toText("");
  if (address.empty()) return options;
  // A port that was asked for by number is kept. A former port of 0 does no harm: the result is
  // still 0, any free one.
  auto choose = [](int& port, int former) {
    if (port == 0 && isFree(former)) port = former;
  };
  choose(options.port, Json(address.substr(address.rfind(':') + 1)).toInt(0));
  choose(options.brokerPort, settings["mqtt.port"].toInt(0));
  return options;
}

// Both ciphers share the initText; only the names of the key and salt parts change with the
// arguments.
PayloadCipher::Parts cipherParts(const Json& settings, const char* key = "cipher.keyPart",
                                 const char* salt = "cipher.saltPart") {
  return {settings[key].toText(), settings[salt].toText(), settings["cipher.initText"].toText()};
}

}  // namespace

GameServer::GameServer(const Options& asked)
    : settings_(settingsIn(asked.folder + "/settings.json")),
      settingsFile_(asked.folder + "/settings.json"),
      authority_(asked.folder + "/server") {
  // Has to come before writeSettings, which overwrites the former address and broker port in
  // settings_.
  const Options options = withFormerPorts(asked, settings_);
  auto folder = options.folder + "/server";
  auto secret = secretOf(options);
  // The three callbacks run on the broker's behalf and go through work(), which takes the lock and
  // does nothing as long as there is no world.
  auto greet = [this] { work([&] { tellBrokerOfAll(*world_); }); };
  auto hear = [this](const std::string& topic, const Json& message) {
    work([&] { keepMessage(*world_, topic, message); });
  };
  auto leave = [this](int64_t player) { work([&] { world_->player(player).seenAt = 0; }); };
  // Made before the world, which publishes through it and whose config needs its port. It starts
  // only once the world is settled.
  broker_ = std::make_unique<Broker>(Broker::Setup{.authority = authority_,
                                                   .folder = folder,
                                                   .secret = secret,
                                                   .port = options.brokerPort,
                                                   .greet = greet,
                                                   .hear = hear,
                                                   .leave = leave});
  world_ = std::make_unique<World>(World::Setup{
      .database = options.memory ? ":memory:" : accountsIn(options),
      .questions = SERVER_DATA,
      .outbox = folder + "/outbox",
      .secret = secret,
      .storeKey = options.memory ? "" : folder + "/store.key",
      .cipher = cipherParts(settings_),
      .videoCipher = cipherParts(settings_, "cipher.adKeyPart", "cipher.adSaltPart"),
      .publish = [this](const auto& topic, const auto& message) { broker_->publish(topic, message); }});
  world_->config = clientConfig(Broker::kHost, broker_->port());
  // Neither the web server nor the clock thread exists and the broker has not started, so the
  // world is worked on here without lock_.
  world_->work([this] { settlePeople(*world_); });
  world_->work([this] { settleClans(*world_); });
  world_->work([this] { planNextDay(*world_); });
  world_->work([this] { planWhatRuns(*world_); });
  world_->work([this] { sendOwnPlayersQuestions(*world_); });
  broker_->start();
  // Held to the end of the constructor: broker messages, first requests and the clock thread wait
  // until the addresses and settings are in place.
  std::lock_guard guard(lock_);
  // Requests are answered with lock_ held. What is handed to this callback runs without it, so
  // that others are not held up; the world may have changed when it returns, and the work itself
  // must not touch the world.
  requests_ = std::make_unique<Requests>(*world_, [this](const auto& work) {
    lock_.unlock();
    work();
    lock_.lock();
  });
  // Comes after requests_, which answer() uses, and before address(), which asks it for the port.
  web_ = std::make_unique<WebServer>(authority_, options.port, SERVER_PICTURES,
                                     [this](const Request& request) { return answer(request); });
  world_->pictures = address() + "/pictures/";
  world_->pages = address() + "/pages/";
  writeSettings(options);
  clock_ = std::thread([this] { followClock(); });
}

GameServer::~GameServer() {
  // Done without lock_, because an answer that is still under way needs the lock to finish.
  web_.reset();
  {
    // Under the lock, the flag cannot change between the clock thread's check and its wait.
    // Otherwise it could miss the call below and sleep on until something is due.
    std::lock_guard guard(lock_);
    ending_ = true;
  }
  changed_.notify_all();
  clock_.join();
  // Due work may publish until the clock thread has ended, so the broker stops after it, while the
  // world that its callbacks use is still there.
  broker_->stop();
}

// The mutex is not recursive: a task must not call work() or anything else that takes lock_.
void GameServer::work(const std::function<void()>& task) {
  std::lock_guard guard(lock_);
  if (world_) world_->work(task);
}

std::string GameServer::address() const {
  return std::string("https://") + kHost + ":" + std::to_string(web_->port());
}

// Needs the web server, the broker and world_->pages, since ports and links are known only then.
void GameServer::writeSettings(const Options& options) {
  // Comes first, because the links below carry the language.
  if (!options.language.empty()) settings_.set("language", options.language);
  // All regions lead to this one server. withFormerPorts reads the port back from "server.mena" at
  // the next start.
  for (const char* region : {"server.mena", "server.europe", "server.iran"}) settings_.set(region, address());
  for (const char* broker : {"mqtt.international", "mqtt.regional"}) settings_.set(broker, Broker::kHost);
  const std::string& pages = world_->pages;
  settings_.set("links.privacyArabic", pages + "privacy.html?lang=ar");
  settings_.set("links.privacyPersian", pages + "privacy.html?lang=fa");
  settings_.set("links.privacyEnglish", pages + "privacy.html?lang=en");
  for (const char* faq : {"links.faqInternational", "links.faqRegional"})
    settings_.set(faq, pages + "faq.html?");
  settings_.set("links.start", pages + "faq.html?lang=fa");  // where Persian players get help
  for (const std::string page : {"blog", "community", "telegram", "instagram", "facebook", "twitter"})
    settings_.set("links." + page, pages + page + ".html?lang=" + settings_["language"].toText());
  const std::string store = pages + "store.html?lang=" + settings_["language"].toText();
  for (const char* link :
       {"links.storeBazaar", "links.storeMyket", "links.storeDirect", "links.storeInternational",
        "links.landing", "links.downloadTracker", "links.shareTracker"})
    settings_.set(link, store);
  settings_.set("links.redirect", store + "&store=");
  settings_.set("mqtt.port", broker_->port());
  settings_.set("tls.authorityFile", authority_.authorityFile);
  settings_.set("storeKey", world_->storeKey.publicKey());
  settings_.set("recordMode", true);
  // Always anew, since the authority may be: one that a former authority has signed is refused.
  auto container = authority_.clientContainer(settings_["tls.clientCertificatePassword"].toText());
  PayloadCipher cipher(cipherParts(settings_));
  // The container is binary, so it becomes Base64 text before the cipher works on it.
  settings_.set("tls.clientCertificate", cipher.XorTransform(Base64::encode(container),
                                                             settings_["tls.clientCertificateKey"].toText()));
  Settings::save(settingsFile_, settings_);
}

// An empty result ends the connection without a reply.
std::optional<Reply> GameServer::answer(const Request& request) {
  Reply reply;
  bool lost = false;
  double slowness;
  {
    std::lock_guard guard(lock_);
    auto& switches = world_->switches;
    // Works once: a match clears the switch. With "/news/seen" set, the next request to that path
    // is lost and the one after it goes through.
    auto takes = [&](std::string& path) { return path == request.path && (path.clear(), true); };
    if (switches.unreachable || takes(switches.loseRequestTo)) return {};
    reply = requests_->answer(request);
    // The request has been carried out by now; only its reply is lost, so a client that repeats it
    // meets the changed world.
    lost = takes(switches.loseReplyTo);
    // Copied because the switches may be read only under the lock, and the sleep comes after it.
    slowness = switches.slowness;
  }
  // The lock is free again here: the broker's callbacks take it too, and a slow answer must not
  // hold up the others.
  broker_->catchUp();
  changed_.notify_all();
  if (slowness > 0) std::this_thread::sleep_for(std::chrono::duration<double>(slowness));
  return lost ? std::nullopt : std::optional(reply);
}

void GameServer::followClock() {
  using std::chrono::milliseconds;
  std::unique_lock guard(lock_);
  while (!ending_) {
    milliseconds pause{0};  // in which requests get their turn
    try {
      // If something was done, the pause stays 0 and the loop looks again at once, as that work
      // may have made more due.
      if (!doWhatIsDue(*world_)) pause = milliseconds(untilNextDue(*world_));
    } catch (const DatabaseError& error) {
      Log::error(std::string("what is due has to wait: ") + error.what());
      // Tries again later instead of running in a tight circle on a database that keeps failing.
      pause = std::chrono::seconds(10);
    }
    // Gives the lock away while it waits, even for a pause of 0. Waking too early does no harm,
    // since the loop then finds nothing due and waits again.
    changed_.wait_for(guard, pause);
  }
}

Json GameServer::control(const Json& command) {
  // Handled without lock_, which the broker's own callbacks may want while it starts or stops.
  if (command["do"].toText("") == "broker") {
    if (command["on"].toBool())
      broker_->start();
    else
      broker_->stop();
    return Json::object({{"ok", true}});
  }
  Json said = Json::object({{"ok", true}});
  if (command["do"].toText("") == "let_pass") {
    // One lock over both steps, so that no request sees the new time before what fell due is done.
    // The loop goes on until nothing is left, including what the due work itself has planned for
    // that time.
    std::lock_guard guard(lock_);
    Clock::advance(command["seconds"].toDouble());
    while (doWhatIsDue(*world_)) continue;
  } else {
    work([&] { said = server::control(*world_, command); });
  }
  broker_->catchUp();
  changed_.notify_all();
  return said;
}

}  // namespace velmora::server
