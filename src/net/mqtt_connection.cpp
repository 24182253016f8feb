#include "net/mqtt_connection.h"

#include <mosquitto.h>
#include <netdb.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <future>
#include <thread>

#include "core/log.h"
#include "core/main_thread.h"
#include "net/certificate_callback.h"

namespace velmora {

namespace {

// The broker forgets a client with its connection, and with it what a message that takes two trips has left
// there. So each takes one, and comes once more when its confirmation got lost.
constexpr int kAtLeastOnce = 1;
constexpr int kKeepAlive = 30;  // seconds, also for a broker that accepts and then says nothing
constexpr auto kPause = std::chrono::seconds(3);         // before each new attempt
constexpr auto kRefusalPause = std::chrono::seconds(1);  // before a refused topic is asked for again

}  // namespace

MqttConnection::MqttConnection(const Setup& setup)
    : host_(setup.host), port_(setup.port), alarm_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
  static const int ready = mosquitto_lib_init();
  client_ = ready == MOSQ_ERR_SUCCESS ? mosquitto_new(setup.clientId.c_str(), true, this) : nullptr;
  if (!client_) throw std::runtime_error("the real-time channel can't be set up");
  mosquitto_username_pw_set(client_, setup.user.c_str(), setup.password.c_str());
  mosquitto_will_set(client_, setup.statusTopic.c_str(), 1, "0", kAtLeastOnce, false);
  mosquitto_int_option(client_, MOSQ_OPT_TCP_NODELAY, 1);
  CertificateCallback::install(client_);
  mosquitto_connect_callback_set(client_, [](mosquitto*, void* self, int refused) {
    if (!refused) static_cast<MqttConnection*>(self)->greet();
  });
  mosquitto_subscribe_callback_set(
      client_, [](mosquitto*, void* self, int question, int, const int* granted) {
        static_cast<MqttConnection*>(self)->answered(question, *granted <= kAtLeastOnce);
      });
  mosquitto_publish_callback_set(
      client_, [](mosquitto*, void* self, int) { static_cast<MqttConnection*>(self)->confirmed(); });
  mosquitto_message_callback_set(client_, [](mosquitto*, void* self, const mosquitto_message* message) {
    static_cast<MqttConnection*>(self)->receive(message->topic, {static_cast<const char*>(message->payload),
                                                                 static_cast<size_t>(message->payloadlen)});
  });
}

MqttConnection::~MqttConnection() {
  mosquitto_destroy(client_);
  close(alarm_);
}

void MqttConnection::run() {
  bool told = false;  // each outage is told once
  for (;;) {
    auto why = serve();
    std::unique_lock guard(lock_);
    if (std::exchange(connected_, false)) told = false;
    orders_.clear();
    if (!ending_ && !std::exchange(told, true)) Log::warning("no real-time connection: " + why);
    if (ended_.wait_for(guard, kPause, [&] { return ending_; })) return;
  }
}

// Ahead of mosquitto's own, which nobody could end while DNS doesn't answer. This one can be left behind.
std::string MqttConnection::lookUp() {
  std::packaged_task<int()> task([host = host_] {
    addrinfo* found = nullptr;
    const int failure = getaddrinfo(host.c_str(), nullptr, nullptr, &found);
    if (!failure) freeaddrinfo(found);
    return failure;
  });
  auto failure = task.get_future();
  std::thread(std::move(task)).detach();
  while (failure.wait_for(std::chrono::milliseconds(50)) != std::future_status::ready)
    if (!obey()) return "it ends";
  const int why = failure.get();
  return why ? gai_strerror(why) : "";
}

std::string MqttConnection::serve() {
  if (auto why = lookUp(); !why.empty()) return why;
  int failure = mosquitto_connect_async(client_, host_.c_str(), port_, kKeepAlive);
  while (!failure && obey()) {
    pollfd ready[] = {{mosquitto_socket(client_), POLLIN, 0}, {alarm_, POLLIN, 0}};
    if (mosquitto_want_write(client_)) ready[0].events |= POLLOUT;
    poll(ready, 2, 1000);  // the keep-alive looks at the time each second
    eventfd_t ignored;
    eventfd_read(alarm_, &ignored);

    // Also when it is time to write: only there does mosquitto go on with the TLS handshake.
    if (ready[0].revents) failure = mosquitto_loop_read(client_, 1);
    // Of an attempt that was refused mosquitto reads nothing, again and again.
    if (!failure && ready[0].revents & POLLHUP) failure = MOSQ_ERR_CONN_LOST;
    if (!failure && mosquitto_want_write(client_)) failure = mosquitto_loop_write(client_, 1);
    if (!failure) failure = mosquitto_loop_misc(client_);
    if (!failure) askAgain();
  }
  return mosquitto_strerror(failure);
}

// False when the connection is to end.
bool MqttConnection::obey() {
  std::vector<Order> orders;
  bool ending;
  {
    std::lock_guard guard(lock_);
    const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
    if (connected_ && !underWay_ && !unsent_.empty() && pace_.allows(now.count())) {
      underWay_ = true;
      orders.push_back([this, next = unsent_.front()] { send(next); });
    }
    std::ranges::move(std::exchange(orders_, {}), std::back_inserter(orders));
    ending = ending_;
  }
  for (auto& order : orders) order();
  return !ending;
}

void MqttConnection::end(Farewell farewell) {
  std::lock_guard guard(lock_);
  if (farewell == Farewell::Yes && connected_) give([this] { mosquitto_disconnect(client_); });
  ending_ = true;
  ended_.notify_all();
  eventfd_write(alarm_, 1);
}

bool MqttConnection::connected() const {
  std::lock_guard guard(lock_);
  return connected_;
}

void MqttConnection::subscribe(const std::string& topic) {
  std::lock_guard guard(lock_);
  if (std::ranges::find(subscribedTopics_, topic) == subscribedTopics_.end())
    subscribedTopics_.push_back(topic);
  give([this, topic] { ask(topic); });
}

void MqttConnection::unsubscribe(const std::string& topic) {
  std::lock_guard guard(lock_);
  std::erase(subscribedTopics_, topic);
  give([this, topic] { mosquitto_unsubscribe(client_, nullptr, topic.c_str()); });
}

// It waits for a connection, and until those before it have arrived: after a hole in the network they would
// come all at once, faster than the broker takes them.
void MqttConnection::publish(const Publication& next) {
  std::lock_guard guard(lock_);
  unsent_.push_back(next);
  unsentChanged_ = true;
  eventfd_write(alarm_, 1);
}

std::optional<std::deque<MqttConnection::Publication>> MqttConnection::unsent() {
  std::lock_guard guard(lock_);
  if (!std::exchange(unsentChanged_, false)) return {};
  return unsent_;
}

// If the connection is lost on the way, mosquitto sends it again over the next one. What it can't send at all
// gets no number, and mustn't hold up the others.
void MqttConnection::send(const Publication& next) {
  int number = 0;
  mosquitto_publish(client_, &number, next.topic.c_str(), static_cast<int>(next.message.size()),
                    next.message.data(), kAtLeastOnce, false);
  if (!number) confirmed();
}

void MqttConnection::confirmed() {
  std::lock_guard guard(lock_);
  underWay_ = false;
  unsent_.pop_front();
  unsentChanged_ = true;
}

// Without a connection there is nobody to give it to; greet() sees to the topics.
void MqttConnection::give(Order order) {
  if (!connected_) return;
  orders_.push_back(std::move(order));
  eventfd_write(alarm_, 1);
}

void MqttConnection::greet() {
  asked_.clear();
  refused_.clear();
  std::lock_guard guard(lock_);
  connected_ = true;
  for (const auto& topic : subscribedTopics_) ask(topic);
}

void MqttConnection::ask(const std::string& topic) {
  int question = 0;
  if (mosquitto_subscribe(client_, &question, topic.c_str(), kAtLeastOnce) == MOSQ_ERR_SUCCESS)
    asked_[question] = topic;
}

void MqttConnection::answered(int question, bool agreed) {
  auto topic = asked_.extract(question);
  if (topic.empty()) return;
  if (!agreed) {  // it may not have heard yet that the player has joined a clan
    refused_.push_back(topic.mapped());
    refusedAt_ = std::chrono::steady_clock::now();
  }
  hearsMore_ |= agreed;
  if (!asked_.empty() || !std::exchange(hearsMore_, false)) return;
  std::lock_guard guard(lock_);
  tunedIn_ = true;
  MainThread::post([] {});
}

void MqttConnection::askAgain() {
  if (refused_.empty() || std::chrono::steady_clock::now() - refusedAt_ < kRefusalPause) return;
  std::lock_guard guard(lock_);
  for (const auto& topic : std::exchange(refused_, {}))
    if (std::ranges::find(subscribedTopics_, topic) != subscribedTopics_.end()) ask(topic);
}

bool MqttConnection::hasTunedIn() {
  std::lock_guard guard(lock_);
  return std::exchange(tunedIn_, false);
}

void MqttConnection::receive(const std::string& topic, std::string_view payload) {
  auto message = Json::parse(payload);
  if (!message || !message->isObject()) return Log::warning("no JSON object came on " + topic);
  received_.put(std::move(*message));
}

}  // namespace velmora
