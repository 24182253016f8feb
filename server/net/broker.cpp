/*
 * Runs mosquitto as a child process and talks to it over TLS as the client "server". One thread,
 * in keep(), starts the process and starts it again if it ends after the server was once
 * listening; another, in talk(), moves the client's traffic and reconnects. Incoming messages are
 * handed to heard_, which calls receive(). What the threads share, such as ending_, listening_,
 * process_ and untold_, is guarded by lock_, and changed_ wakes those who wait. publish() sends
 * only between start() and stop(), and stop() can be called again without harm.
 */
#include "server/net/broker.h"

#include <fcntl.h>
#include <mosquitto.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include "core/files.h"
#include "core/log.h"
#include "server/net/events.h"
#include "server/net/signature.h"

namespace velmora::server {

namespace {

constexpr int kAtLeastOnce = 1;

// A socket that holds a free port, so that nobody else is given it before mosquitto listens there, which it
// can beside it.
int reservePort(int& port) {
  const int holder = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  // Set before bind(): Linux lets a second socket with this option take the same port as long as
  // this one doesn't listen, and it never does.
  setsockopt(holder, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  // The address asks for port 0, so the system picks a free one, and getsockname() tells which.
  if (bind(holder, reinterpret_cast<sockaddr*>(&address), size) ||
      getsockname(holder, reinterpret_cast<sockaddr*>(&address), &size)) {
    close(holder);
    throw std::runtime_error("no free port");
  }
  port = ntohs(address.sin_port);
  return holder;
}

// The player's id in a topic such as "/international/player/7/status"; 0 when it isn't one.
int64_t whoLeft(std::string_view topic) {
  constexpr std::string_view kPlayer = "/player/", kStatus = "/status";
  auto begin = topic.find(kPlayer);
  if (begin == std::string_view::npos || !topic.ends_with(kStatus)) return 0;
  // In "/international/player/7/status" the search finds 14, so the id begins at 22; of the 30
  // characters, 30 - 7 - 22 = 1 is left, the "7".
  begin += kPlayer.size();
  return Json(topic.substr(begin, topic.size() - kStatus.size() - begin)).toInt64(0);
}

}  // namespace

Broker::Broker(Setup setup) : setup_(std::move(setup)) {
  // Fills in the port before the configuration is written, so that mosquitto and connect() use the
  // same one.
  if (!setup_.port) reservation_ = reservePort(setup_.port);
  mosquitto_lib_init();
  writeConfiguration();
}

Broker::~Broker() {
  stop();
  mosquitto_lib_cleanup();
  // Held until the end, because a mosquitto that is started again needs the same port.
  if (reservation_ >= 0) close(reservation_);
}

std::string Broker::logFile() const { return setup_.folder + "/mosquitto.log"; }

void Broker::writeConfiguration() const {
  std::string text;
  auto line = [&](const char* key, const std::string& value) {
    text += std::string(key) + " " + value + "\n";
  };
  line("listener", std::to_string(setup_.port) + " " + kHost);
  line("cafile", setup_.authority.authorityFile);
  line("certfile", setup_.authority.certificateFile);
  line("keyfile", setup_.authority.keyFile);
  line("allow_anonymous", "false");
  line("plugin", BROKER_RULES);
  // The plugin is given the secret with which connect() signs the name "server" for its password.
  // That is also why the file is written as private.
  line("plugin_opt_secret", setup_.secret);
  line("persistence", "false");
  line("set_tcp_nodelay", "true");
  line("log_dest", "stderr");
  for (const char* kind : {"error", "warning"}) line("log_type", kind);
  if (geteuid() == 0) line("user", "root");  // else it gives up its rights and can't read the key
  Files::write(setup_.folder + "/mosquitto.conf", text, Files::Access::Private);
}

void Broker::start() {
  if (keeper_.joinable()) return;
  // An earlier run may have left its values. -1 stands for "hasn't ended", and all of it must be
  // set before the thread reads it.
  ended_ = -1;
  ending_ = listening_ = false;
  keeper_ = std::thread([this] { keep(); });
  try {
    connect();
  } catch (...) {
    // Ends the thread and the process again. Otherwise keeper_ would stay joinable and the next
    // start() would return at once without a connection.
    stop();
    throw;
  }
}

// On a thread that lives as long as mosquitto runs: the child would end with the thread that made it.
void Broker::keep() {
  std::unique_lock guard(lock_);
  while (!ending_) {
    const int process = process_ = launch();
    guard.unlock();
    siginfo_t end;
    // WNOWAIT leaves the ended process unreaped, so its number can't be given to another one while
    // process_ still holds it. Only after process_ is 0 under the lock does waitpid() release it.
    waitid(P_PID, static_cast<id_t>(process), &end, WEXITED | WNOWAIT);  // stop() can still name it
    guard.lock();
    process_ = 0;
    int status = 0;
    waitpid(process, &status, 0);
    // Ended before the server was ever subscribed: a failed start, which isn't repeated. waitFor()
    // finds the status and throws.
    if (!listening_) {
      ended_ = status;
      return;
    }
    if (ending_) return;
    Log::warning("mosquitto has ended and is started again");
    // The pause keeps a mosquitto that ends at once from being started in a tight loop; stop()
    // cuts it short.
    changed_.wait_for(guard, std::chrono::milliseconds(500), [&] { return ending_; });
  }
}

int Broker::launch() const {
  auto configuration = setup_.folder + "/mosquitto.conf", log = logFile();
  int parent = getpid();
  int process = fork();
  if (process < 0) throw std::runtime_error("no process for mosquitto");
  if (process) return process;
  // Blocked signals are inherited through fork and exec, and a blocked SIGTERM would leave stop()
  // waiting.
  sigset_t none;
  sigemptyset(&none);
  sigprocmask(SIG_SETMASK, &none, nullptr);
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  // The parent may have ended before prctl() took effect, and then no signal would come any more.
  if (getppid() != parent) _exit(0);
  // Emptied at each launch, so the text that waitFor() reports is from the latest run.
  int output = open(log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  dup2(output, STDERR_FILENO);
  closefrom(STDERR_FILENO + 1);  // a player's connection would go on there when we have ended it
  for (const char* program : {"mosquitto", "/usr/sbin/mosquitto"})
    execlp(program, "mosquitto", "-c", configuration.c_str(), nullptr);
  // Reached only if neither program could be run; waitFor() reads 127 as not installed. _exit()
  // leaves out the exit handlers copied from the parent.
  _exit(127);
}

void Broker::connect() {
  // A clean session: the broker keeps no subscriptions between connections, so greet() makes them
  // each time.
  auto* client = mosquitto_new(nullptr, true, this);
  {
    std::lock_guard guard(lock_);
    client_ = client;
  }
  mosquitto_username_pw_set(client, "server", sign(setup_.secret, "server").c_str());
  mosquitto_tls_set(client, setup_.authority.authorityFile.c_str(), nullptr, nullptr, nullptr, nullptr);
  mosquitto_int_option(client, MOSQ_OPT_TCP_NODELAY, 1);
  // Tells the library that its loop runs on a thread of ours while others publish.
  mosquitto_threaded_set(client, true);
  mosquitto_connect_callback_set(client, [](mosquitto* client, void* self, int refused) {
    if (!refused) static_cast<Broker*>(self)->greet(client);
  });
  // Not the connection but the confirmed subscription counts, so start() returns only once
  // messages can arrive.
  mosquitto_subscribe_callback_set(client, [](mosquitto*, void* self, int, int, const int*) {
    auto& broker = *static_cast<Broker*>(self);
    std::lock_guard guard(broker.lock_);
    broker.listening_ = true;
  });
  mosquitto_publish_callback_set(client, [](mosquitto*, void* self, int number) {
    auto& broker = *static_cast<Broker*>(self);
    std::lock_guard guard(broker.lock_);
    if (broker.untold_.erase(number)) broker.changed_.notify_all();
  });
  // No confirmation will come over this connection any more, so catchUp() needn't wait for it.
  mosquitto_disconnect_callback_set(client, [](mosquitto*, void* self, int) {
    auto& broker = *static_cast<Broker*>(self);
    std::lock_guard guard(broker.lock_);
    broker.untold_.clear();
    broker.changed_.notify_all();
  });
  // The library frees the message after the callback, so topic and payload are copied; the payload
  // goes by its length.
  mosquitto_message_callback_set(client, [](mosquitto*, void* self, const mosquitto_message* message) {
    auto& broker = *static_cast<Broker*>(self);
    broker.heard_.run([&broker, topic = std::string(message->topic),
                       payload = std::string(static_cast<const char*>(message->payload),
                                             static_cast<size_t>(message->payloadlen))] {
      broker.receive(topic, payload);
    });
  });

  // Tried repeatedly, since mosquitto may still be starting. The loop's thread begins only when a
  // connection exists.
  waitFor([&] { return mosquitto_connect(client, kHost, setup_.port, 30) == MOSQ_ERR_SUCCESS; });
  talker_ = std::thread([this, client] { talk(client); });
  waitFor([&] {
    std::lock_guard guard(lock_);
    return listening_;
  });
}

// The library's own loop gives up for good on what a broken connection can look like.
void Broker::talk(mosquitto* client) {
  while (true) {
    const int failed = mosquitto_loop(client, 1000, 1);
    std::unique_lock guard(lock_);
    if (ending_) return;
    // Pauses only after a failure. If stop() comes meanwhile, the next pass returns above.
    if (!failed || changed_.wait_for(guard, std::chrono::milliseconds(200), [&] { return ending_; }))
      continue;
    // Released because reconnecting can take a while, and publish() and the callbacks need the
    // lock.
    guard.unlock();
    mosquitto_reconnect(client);
  }
}

void Broker::waitFor(const std::function<bool()>& done) {
  using namespace std::chrono;
  auto deadline = steady_clock::now() + seconds(10);
  // done() is called without the lock, since it may take it itself. An ended mosquitto is reported
  // at once instead of after the ten seconds.
  while (!done()) {
    std::unique_lock guard(lock_);
    if (ended_ != -1) {
      bool missing = WIFEXITED(ended_) && WEXITSTATUS(ended_) == 127;
      throw std::runtime_error(missing ? "mosquitto isn't installed"
                                       : "mosquitto ended:\n" + Files::read(logFile()).value_or(""));
    }
    if (steady_clock::now() > deadline) throw std::runtime_error("mosquitto doesn't answer");
    guard.unlock();
    std::this_thread::sleep_for(milliseconds(5));
  }
}

// Everything that has to be told again after each connection.
void Broker::greet(mosquitto* client) {
  // An exception must not travel through the C library that calls this, so it is logged and the
  // subscriptions are still made.
  try {
    setup_.greet();
  } catch (const std::exception& error) {
    Log::error(std::string("the broker learns nothing about players: ") + error.what());
  }
  std::vector<std::string> topics;
  for (const char* region : {kRegions.ar, kRegions.fa, kRegions.en})
    for (const char* topic : {"/player/+", "/player/+/status", "/clan/+"})
      topics.push_back(std::string(region) + topic);
  // Gathered only when the list is complete, because a growing vector moves its strings and with
  // them the text of short ones.
  std::vector<char*> pointers;
  for (auto& topic : topics) pointers.push_back(topic.data());
  mosquitto_subscribe_multiple(client, nullptr, static_cast<int>(pointers.size()), pointers.data(),
                               kAtLeastOnce, 0, nullptr);
}

void Broker::stop() {
  mosquitto* client;
  {
    std::lock_guard guard(lock_);
    // From here on publish() finds no client and drops its message. The client itself is destroyed
    // only after talk() has left it.
    client = std::exchange(client_, nullptr);
    untold_.clear();
    ending_ = true;
    if (client) mosquitto_disconnect(client);
  }
  changed_.notify_all();
  if (talker_.joinable()) talker_.join();
  if (client) mosquitto_destroy(client);
  {
    std::lock_guard guard(lock_);
    // Tested because kill() with 0 would signal the server's own process group.
    if (process_) kill(process_, SIGTERM);
  }
  if (keeper_.joinable()) keeper_.join();
  heard_.wait();
}

void Broker::publish(const std::string& topic, const std::string& message) {
  std::lock_guard guard(lock_);
  if (!client_) return;
  int number = 0;
  int failed = mosquitto_publish(client_, &number, topic.c_str(), static_cast<int>(message.size()),
                                 message.data(), kAtLeastOnce, false);
  if (failed)
    return Log::warning("an event waits for the broker: " + std::string(mosquitto_strerror(failed)));
  // Still under the lock, so the confirmation's callback can't look for the number before it is
  // there. A message that failed above isn't noted, and catchUp() doesn't wait for it.
  untold_.insert(number);
}

void Broker::catchUp() {
  std::unique_lock guard(lock_);
  const auto isUntold = [&](int number) { return untold_.contains(number); };
  // Waits for what was unconfirmed at the call, for two seconds at most. With 4 and 5 open, a 6
  // published meanwhile doesn't prolong it.
  changed_.wait_for(guard, std::chrono::seconds(2),
                    [&, all = untold_] { return std::ranges::none_of(all, isUntold); });
}

void Broker::receive(const std::string& topic, const std::string& payload) {
  try {
    if (auto player = whoLeft(topic)) return setup_.leave(player);
    auto message = Json::parse(payload);
    // Unreadable text or a missing type becomes -1, so such a message is passed over.
    const auto type = static_cast<Event>(message ? (*message)["type"].toInt(-1) : -1);
    if (type == Event::NEW_MESSAGE || type == Event::CLAN_MESSAGE) setup_.hear(topic, *message);
  } catch (const std::exception& error) {
    Log::error("a message on " + topic + ": " + error.what());
  }
}

}  // namespace velmora::server
