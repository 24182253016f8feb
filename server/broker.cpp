/*
 * Runs mosquitto as a child process and talks to it as a client. The constructor writes the
 * configuration, starts the process and waits until the client has connected and subscribed. The
 * library's own thread then brings messages to receive and calls greet after every connection,
 * while other threads may call publish and setClan. `lock_` guards `client_` and `clans_` between
 * them.
 */
#include "server/broker.h"

#include <fcntl.h>
#include <mosquitto.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include "core/files.h"
#include "core/log.h"
#include "server/signature.h"

namespace velmora::server {

namespace {

constexpr int kExactlyOnce = 2;
constexpr const char* kClans = "$CONTROL/velmora/clans";  // the rules learn from it who may hear which clan

int freePort() {
  int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  // The port in the address is 0, so the system picks a free one, and getsockname tells which. If
  // the socket couldn't be made, bind fails and the throw below follows.
  bool found = !bind(probe, reinterpret_cast<sockaddr*>(&address), size) &&
               !getsockname(probe, reinterpret_cast<sockaddr*>(&address), &size);
  close(probe);
  if (!found) throw std::runtime_error("no free port");
  return ntohs(address.sin_port);
}

// The player's id in a topic such as "/international/player/7/status"; 0 when it isn't one.
int64_t whoLeft(std::string_view topic) {
  constexpr std::string_view kPlayer = "/player/", kStatus = "/status";
  auto begin = topic.find(kPlayer);
  if (begin == std::string_view::npos || !topic.ends_with(kStatus)) return 0;
  begin += kPlayer.size();
  return Json(topic.substr(begin, topic.size() - kStatus.size() - begin)).toInt64(0);
}

}  // namespace

Broker::Broker(Setup setup) : setup_(std::move(setup)) {
  // The port must be settled before the configuration is written, as the client later connects to
  // the same number.
  if (!setup_.port) setup_.port = freePort();
  mosquitto_lib_init();
  writeConfiguration();
  start();
}

Broker::~Broker() {
  stop();
  mosquitto_lib_cleanup();
}

std::string Broker::logFile() const { return setup_.folder + "/mosquitto.log"; }

void Broker::writeConfiguration() const {
  std::string text;
  auto line = [&](const char* key, const std::string& value) {
    text += std::string(key) + " " + value + "\n";
  };
  line("listener", std::to_string(setup_.port) + " 127.0.0.1");
  line("cafile", setup_.authority.authorityFile);
  line("certfile", setup_.authority.certificateFile);
  line("keyfile", setup_.authority.keyFile);
  line("allow_anonymous", "false");
  line("plugin", BROKER_RULES);
  line("plugin_opt_secret", setup_.secret);
  // The broker forgets everything when it ends, which is why greet tells it all the clans again.
  line("persistence", "false");
  line("set_tcp_nodelay", "true");
  // start leads stderr into logFile, from where waitFor quotes it when the broker ends.
  line("log_dest", "stderr");
  for (const char* kind : {"error", "warning"}) line("log_type", kind);
  if (geteuid() == 0) line("user", "root");  // else it gives up its rights and can't read the key
  // Private, since the secret stands in it.
  Files::write(setup_.folder + "/mosquitto.conf", text, Files::Access::Private);
}

void Broker::start() {
  if (process_) return;
  // Put together before the fork, so that the child needn't allocate memory, which can hang if
  // another thread held the allocator's lock.
  auto configuration = setup_.folder + "/mosquitto.conf", log = logFile();
  int parent = getpid();
  process_ = fork();
  if (process_ == 0) {
    // Blocked signals stay blocked across exec. Without this the broker might not notice the
    // SIGTERM from stop.
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // If the parent ended before prctl took effect, no signal would come any more; the changed
    // parent id shows it.
    if (getppid() != parent) _exit(0);
    int output = open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    dup2(output, STDERR_FILENO);
    // execlp returns just when it fails. The second try helps where /usr/sbin isn't in the PATH,
    // and 127 tells waitFor that neither was found.
    for (const char* program : {"mosquitto", "/usr/sbin/mosquitto"})
      execlp(program, "mosquitto", "-c", configuration.c_str(), nullptr);
    _exit(127);
  }
  try {
    connect();
  } catch (...) {
    // Takes down both the client and the process, so that a failed start leaves nothing running
    // and can be tried again.
    stop();
    throw;
  }
}

void Broker::connect() {
  auto* client = mosquitto_new(nullptr, true, this);
  {
    std::lock_guard guard(lock_);
    client_ = client;
  }
  mosquitto_username_pw_set(client, "server", sign(setup_.secret, "server").c_str());
  mosquitto_tls_set(client, setup_.authority.authorityFile.c_str(), nullptr, nullptr, nullptr, nullptr);
  mosquitto_int_option(client, MOSQ_OPT_TCP_NODELAY, 1);
  mosquitto_reconnect_delay_set(client, 1, 1, false);
  // This runs after reconnecting too, so subscriptions and clans are sent anew each time. The
  // library takes plain functions, so the object comes in as `self`.
  mosquitto_connect_callback_set(client, [](mosquitto* client, void* self, int refused) {
    if (!refused) static_cast<Broker*>(self)->greet(client);
  });
  mosquitto_subscribe_callback_set(client, [](mosquitto*, void* self, int, int, const int*) {
    static_cast<Broker*>(self)->listening_ = true;
  });
  mosquitto_message_callback_set(client, [](mosquitto*, void* self, const mosquitto_message* message) {
    static_cast<Broker*>(self)->receive(message->topic, {static_cast<const char*>(message->payload),
                                                         static_cast<size_t>(message->payloadlen)});
  });

  // May still be true from an earlier start, and the wait below would then end too soon.
  listening_ = false;
  // The process needs a moment before it listens, so connecting is tried again until it works.
  waitFor([&] { return mosquitto_connect(client, "localhost", setup_.port, 30) == MOSQ_ERR_SUCCESS; });
  mosquitto_loop_start(client);
  // The subscriptions are acknowledged by now, so messages published after start returns are
  // heard.
  waitFor([&] { return listening_.load(); });
}

void Broker::waitFor(const std::function<bool()>& done) {
  using namespace std::chrono;
  auto deadline = steady_clock::now() + seconds(10);
  while (!done()) {
    int status = 0;
    if (waitpid(process_, &status, WNOHANG) == process_) {
      // waitpid has already collected the process. With the id cleared, stop doesn't signal a
      // number that may belong to another process by then.
      process_ = 0;
      bool missing = WIFEXITED(status) && WEXITSTATUS(status) == 127;
      throw std::runtime_error(missing ? "mosquitto isn't installed"
                                       : "mosquitto ended:\n" + Files::read(logFile()).value_or(""));
    }
    if (steady_clock::now() > deadline) throw std::runtime_error("mosquitto doesn't answer");
    std::this_thread::sleep_for(milliseconds(5));
  }
}

// Everything that has to be told again after each connection.
void Broker::greet(mosquitto* client) {
  std::vector<std::string> topics;
  // Three regions by three topics make nine, such as "/international/player/+/status". A "+"
  // stands for one level.
  for (const char* region : {"", "/international", "/international/mena"})
    for (const char* topic : {"/player/+", "/player/+/status", "/clan/+"})
      topics.push_back(std::string(region) + topic);
  std::vector<char*> pointers;
  // Taken after the list is complete, as a growing vector moves its strings and the pointers would
  // go stale.
  for (auto& topic : topics) pointers.push_back(topic.data());
  mosquitto_subscribe_multiple(client, nullptr, static_cast<int>(pointers.size()), pointers.data(),
                               kExactlyOnce, 0, nullptr);

  // The whole map goes out here, while setClan sends single changes. Holding the lock for both
  // keeps a change from being overtaken by an older map.
  std::lock_guard guard(lock_);
  Json clans = Json::object();
  for (auto [player, clan] : clans_) clans.set(std::to_string(player), clan);
  send(kClans, clans.dump());
}

void Broker::stop() {
  mosquitto* client;
  {
    std::lock_guard guard(lock_);
    // From here on send finds no client and drops what it is given. The lock is let go before the
    // thread is waited for, since greet may be waiting for it on that thread.
    client = std::exchange(client_, nullptr);
  }
  if (client) {
    // The order matters: the thread ends by itself once disconnected, loop_stop waits for that,
    // and only then may the client be freed.
    mosquitto_disconnect(client);
    mosquitto_loop_stop(client, false);
    mosquitto_destroy(client);
  }
  if (!process_) return;
  kill(process_, SIGTERM);
  // Waits for the end, so that no dead process is left over and the port is free for another
  // start.
  waitpid(process_, nullptr, 0);
  process_ = 0;
}

void Broker::publish(const std::string& topic, const std::string& message) {
  std::lock_guard guard(lock_);
  send(topic, message);
}

// The caller must hold `lock_`, or stop could free the client meanwhile.
void Broker::send(const std::string& topic, const std::string& message) {
  if (!client_) return;
  int failed = mosquitto_publish(client_, nullptr, topic.c_str(), static_cast<int>(message.size()),
                                 message.data(), kExactlyOnce, false);
  if (failed) Log::warning("an event waits for the broker: " + std::string(mosquitto_strerror(failed)));
}

void Broker::setClan(int64_t player, int64_t clan) {
  std::lock_guard guard(lock_);
  // Remembered even while there is no client; greet passes it on after the next connection.
  clans_[player] = clan;
  send(kClans, Json::object({{std::to_string(player), clan}}).dump());
}

void Broker::receive(const std::string& topic, const std::string& payload) {
  constexpr int kPlayerMessage = 101;
  // Called from the C library, which exceptions mustn't pass through, so a bad message is logged
  // and the next one still gets its turn.
  try {
    if (auto player = whoLeft(topic)) return setup_.leave(player);
    auto message = Json::parse(payload);
    // Text that isn't JSON, or has no `type`, is passed over in silence.
    if (message && (*message)["type"].toInt(-1) == kPlayerMessage) setup_.hear(*message);
  } catch (const std::exception& error) {
    Log::error("a message on " + topic + ": " + error.what());
  }
}

}  // namespace velmora::server
