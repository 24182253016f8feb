#include "server/net/web_server.h"

#include <httplib.h>
#include <poll.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <set>
#include <thread>

#include "core/log.h"
#include "core/percent_decoded.h"
#include "server/world.h"

namespace velmora::server {

namespace {

constexpr size_t kLongestForm = 256 * 1024;

std::string decoded(std::string_view text) {
  std::string plain(text);
  std::ranges::replace(plain, '+', ' ');
  return percentDecoded(plain);
}

// The library's own reading refuses forms beyond 8 KB, which long answers reach.
Json readForm(std::string_view body) {
  Json form = Json::object();
  while (!body.empty()) {
    auto field = body.substr(0, body.find('&'));
    body.remove_prefix(std::min(field.size() + 1, body.size()));
    auto equals = std::min(field.find('='), field.size());
    auto value = field.substr(std::min(equals + 1, field.size()));
    if (equals) form.set(decoded(field.substr(0, equals)), decoded(value));
  }
  return form;
}

// What the library reads requests from and writes answers to.
class TlsStream : public httplib::Stream {
 public:
  explicit TlsStream(SSL* tls) : tls_(tls) {}

  // Sleeps until a request begins. False when none does.
  bool waitForRequest(time_t seconds) {
    pollfd news{socket(), POLLIN, 0};
    return begin_ != end_ || SSL_pending(tls_) > 0 || poll(&news, 1, static_cast<int>(seconds) * 1000) > 0;
  }

  bool is_readable() const override { return true; }
  bool is_writable() const override { return true; }
  ssize_t read(char* into, size_t size) override {  // the library reads headers byte by byte
    if (begin_ == end_) {
      const int got = SSL_read(tls_, buffer_, sizeof buffer_);
      if (got <= 0) return got;
      begin_ = 0;
      end_ = static_cast<size_t>(got);
    }
    size = std::min(size, end_ - begin_);
    std::copy_n(buffer_ + begin_, size, into);
    begin_ += size;
    return static_cast<ssize_t>(size);
  }
  ssize_t write(const char* from, size_t size) override {
    return SSL_write(tls_, from, static_cast<int>(size));
  }
  void get_remote_ip_and_port(std::string&, int&) const override {}
  void get_local_ip_and_port(std::string&, int&) const override {}
  int socket() const override { return SSL_get_fd(tls_); }

 private:
  SSL* tls_;
  char buffer_[4096];
  size_t begin_ = 0, end_ = 0;
};

Request readRequest(const httplib::Request& from, std::string_view body) {
  Request request;
  request.path = from.path;
  // Version 1 is what everybody means; another one stays visible, as in "/v2/payments/init".
  for (std::string_view base : {"/api/v1", "/api"})
    if (request.path.starts_with(std::string(base) + "/")) {
      request.path.erase(0, base.size());
      break;
    }
  for (std::string_view region : {"/international/mena", "/international"})
    if (request.path.starts_with(std::string(region) + "/")) request.path.erase(0, region.size());
  request.form = readForm(body);
  auto bearer = from.get_header_value("Authorization");
  if (bearer.starts_with("Bearer ")) request.token = bearer.substr(7);
  request.language = from.get_header_value("Accept-Language");
  return request;
}

}  // namespace

// Each connection has a thread of its own, which sleeps until a request arrives. The library's own threads
// are a fixed number, and each looks after its connection a hundred times a second.
struct WebServer::Parts : httplib::SSLServer {
  int port = 0;
  std::thread listener;
  std::mutex lock;  // of what follows
  std::set<int> open;
  std::condition_variable closed;

  explicit Parts(const Authority& authority)
      : SSLServer([&](SSL_CTX& context) { return setUp(context, authority); }) {
    struct AtOnce : httplib::TaskQueue {
      void enqueue(std::function<void()> connection) override { connection(); }
      void shutdown() override {}
    };
    new_task_queue = [] { return new AtOnce; };
  }

  void start() {
    listener = std::thread([this] { listen_after_bind(); });
    while (!is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ::listen(svr_sock_, SOMAXCONN);  // the library lets five wait, and the others try again after a second
  }
  void end() {
    stop();
    listener.join();
    std::unique_lock guard(lock);
    for (int socket : open) shutdown(socket, SHUT_RDWR);
    closed.wait(guard, [this] { return open.empty(); });
  }

 private:
  bool process_and_close_socket(int socket) override {
    std::lock_guard guard(lock);
    try {
      open.insert(socket);
      std::thread([this, socket] {
        serve(socket);
        std::lock_guard guard(lock);
        close(socket);
        open.erase(socket);
        closed.notify_all();
      }).detach();
      return true;
    } catch (const std::system_error& error) {
      Log::error(std::string("no thread for a connection: ") + error.what());
      open.erase(socket);
      close(socket);
      return false;
    }
  }

  void serve(int socket) {
    const std::unique_ptr<SSL, void (*)(SSL*)> tls(SSL_new(ssl_context()), SSL_free);
    if (!tls || !SSL_set_fd(tls.get(), socket) || SSL_accept(tls.get()) != 1) return;
    TlsStream stream(tls.get());
    bool closing = false;
    while (!closing && stream.waitForRequest(keep_alive_timeout_sec_))
      if (!process_request(stream, false, closing,
                           [&](httplib::Request& request) { request.ssl = tls.get(); }))
        return;
    SSL_shutdown(tls.get());
  }

  // Clients are asked for a certificate. They may have none, but what they show has to be one of ours.
  static bool setUp(SSL_CTX& context, const Authority& authority) {
    constexpr unsigned char kName[] = "velmora";
    SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION);
    SSL_CTX_set_session_id_context(&context, kName, sizeof kName);
    SSL_CTX_set_client_CA_list(&context, SSL_load_client_CA_file(authority.authorityFile.c_str()));
    SSL_CTX_set_verify(&context, SSL_VERIFY_PEER, nullptr);
    return SSL_CTX_use_certificate_chain_file(&context, authority.certificateFile.c_str()) == 1 &&
           SSL_CTX_use_PrivateKey_file(&context, authority.keyFile.c_str(), SSL_FILETYPE_PEM) == 1 &&
           SSL_CTX_load_verify_locations(&context, authority.authorityFile.c_str(), nullptr) == 1;
  }
};

WebServer::WebServer(const Authority& authority, int port, const std::string& pictures, Handler handler)
    : parts_(std::make_unique<Parts>(authority)) {
  auto& server = *parts_;
  server.set_socket_options([](int socket) {  // by default two servers would share a port and its players
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  server.set_tcp_nodelay(true);  // else every answer waits 40 ms for more to send
  server.set_keep_alive_max_count(1'000'000);
  server.set_keep_alive_timeout(60);
  server.set_mount_point("/pictures", pictures);
  for (const char* language : {"", "/ar", "/fa", "/en"})  // which a page can read from its address
    server.set_mount_point(std::string("/pages") + language, SERVER_DATA "/pages");
  server.set_post_routing_handler([](const auto&, auto& response) {  // by which pages can tell the time
    const std::time_t time = now();
    std::tm utc{};
    char text[40];
    std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", gmtime_r(&time, &utc));
    response.set_header("Date", text);
  });
  server.set_exception_handler([](const auto& request, auto& response, std::exception_ptr) {
    Log::error("couldn't answer " + request.path);
    response.status = 500;
  });
  server.Post(".*", [handler](const httplib::Request& request, httplib::Response& response,
                              const httplib::ContentReader& content) {
    if (request.is_multipart_form_data()) {
      response.status = 415;
      return;
    }
    std::string body;
    bool whole = content([&](const char* data, size_t size) {
      body.append(data, size);
      return body.size() <= kLongestForm;
    });
    if (!whole) {
      response.status = 413;
      return;
    }
    if (auto reply = handler(readRequest(request, body))) {
      response.status = reply->status;
      response.set_content(reply->body.dump(), "application/json");
    } else {
      shutdown(SSL_get_fd(request.ssl), SHUT_RDWR);
    }
  });

  const char* host = "127.0.0.1";
  parts_->port = port ? (server.bind_to_port(host, port) ? port : -1) : server.bind_to_any_port(host);
  if (parts_->port <= 0)
    throw std::runtime_error("port " + std::to_string(port) + " is taken; --port 0 takes a free one");
  parts_->start();
}

WebServer::~WebServer() { parts_->end(); }

int WebServer::port() const { return parts_->port; }

}  // namespace velmora::server
