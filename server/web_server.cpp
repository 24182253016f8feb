/*
 * Answers clients over TLS on the loopback address. Each POST becomes a Request for the handler,
 * whose reply goes back as JSON, and no reply means that the connection is cut; GET reaches only
 * the mounted folders. The constructor returns once the listening thread runs, and the destructor
 * stops it and waits for its end. The handler is called from the pool's threads, so it has to bear
 * several calls at once.
 */
#include "server/web_server.h"

#include <httplib.h>
#include <netinet/in.h>

#include <thread>

#include "core/log.h"

namespace velmora::server {

namespace {

constexpr size_t kLongestForm = 256 * 1024;

int hexDigit(char c) {
  return c >= '0' && c <= '9'   ? c - '0'
         : c >= 'a' && c <= 'f' ? c - 'a' + 10
         : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                : -1;
}

std::string decoded(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // "%41+b" becomes "A b", while an incomplete or wrong escape such as "%4" or "%zz" stays as
    // written.
    int high = text[i] == '%' && i + 2 < text.size() ? hexDigit(text[i + 1]) : -1;
    int low = high >= 0 ? hexDigit(text[i + 2]) : -1;
    if (low >= 0) {
      plain += static_cast<char>(high * 16 + low);
      i += 2;
    } else {
      plain += text[i] == '+' ? ' ' : text[i];
    }
  }
  return plain;
}

// The library's own reading refuses forms beyond 8 KB, which long answers reach.
Json readForm(std::string_view body) {
  Json form = Json::object();
  // "a=1&b&=2" gives a as "1" and b as empty, and drops the third, which has no name. The last
  // field has no '&' behind it, hence the limit on what is removed.
  while (!body.empty()) {
    auto field = body.substr(0, body.find('&'));
    body.remove_prefix(std::min(field.size() + 1, body.size()));
    auto equals = std::min(field.find('='), field.size());
    auto value = field.substr(std::min(equals + 1, field.size()));
    if (equals) form.set(decoded(field.substr(0, equals)), decoded(value));
  }
  return form;
}

// The library waits for idle connections to time out and has no way to drop one, so this cuts them at the
// socket: all of the port, or the one that leads to the other end's port.
void cut(int port, int otherPort = 0) {
  for (int socket = 3; socket < 1024; ++socket) {
    sockaddr_in own{}, other{};
    socklen_t size = sizeof own, otherSize = sizeof other;
    if (getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size) || own.sin_family != AF_INET ||
        ntohs(own.sin_port) != port || getpeername(socket, reinterpret_cast<sockaddr*>(&other), &otherSize))
      continue;
    // Only shut down, not closed: the library still owns the descriptor, and its number could
    // otherwise go to a new connection before the library closes it.
    if (!otherPort || ntohs(other.sin_port) == otherPort) shutdown(socket, SHUT_RDWR);
  }
}

Request readRequest(const httplib::Request& from, std::string_view body) {
  Request request;
  request.path = from.path;
  // Version 1 is what everybody means; another one stays visible, as in "/v2/payments/init".
  for (std::string_view base : {"/api/v1", "/api"})
    if (request.path.starts_with(std::string(base) + "/")) {
      // The longer base is tried first, since "/api" fits "/api/v1/games" too and would leave
      // "/v1/games".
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

struct WebServer::Parts {
  httplib::SSLServer server;
  int port = 0;
  std::thread thread;

  explicit Parts(const Authority& authority)
      : server([&](SSL_CTX& context) { return setUp(context, authority); }) {}

  // Clients are asked for a certificate. They may have none, but what they show has to be one of ours.
  static bool setUp(SSL_CTX& context, const Authority& authority) {
    constexpr unsigned char kName[] = "velmora";
    SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION);
    // With client certificates asked for, OpenSSL fails resumed sessions unless this is set.
    SSL_CTX_set_session_id_context(&context, kName, sizeof kName);
    SSL_CTX_set_client_CA_list(&context, SSL_load_client_CA_file(authority.authorityFile.c_str()));
    // Adding SSL_VERIFY_FAIL_IF_NO_PEER_CERT would shut out clients that have none.
    SSL_CTX_set_verify(&context, SSL_VERIFY_PEER, nullptr);
    return SSL_CTX_use_certificate_chain_file(&context, authority.certificateFile.c_str()) == 1 &&
           SSL_CTX_use_PrivateKey_file(&context, authority.keyFile.c_str(), SSL_FILETYPE_PEM) == 1 &&
           SSL_CTX_load_verify_locations(&context, authority.authorityFile.c_str(), nullptr) == 1;
  }
};

WebServer::WebServer(const Authority& authority, int port, const std::string& pictures, Handler handler)
    : parts_(std::make_unique<Parts>(authority)) {
  auto& server = parts_->server;
  server.set_socket_options([](int socket) {  // by default two servers would share a port and its players
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  server.set_tcp_nodelay(true);  // else every answer waits 40 ms for more to send
  server.set_keep_alive_max_count(1'000'000);
  server.set_keep_alive_timeout(60);
  // A connection holds its thread while it is open, even idle, so 32 are served at once and
  // further ones wait.
  server.new_task_queue = [] { return new httplib::ThreadPool(32); };
  server.set_mount_point("/pictures", pictures);
  server.set_mount_point("/pages", SERVER_DATA "/pages");
  server.set_exception_handler([](const auto& request, auto& response, std::exception_ptr) {
    Log::error("couldn't answer " + request.path);
    response.status = 500;
  });
  server.Post(".*", [this, handler](const httplib::Request& request, httplib::Response& response,
                                    const httplib::ContentReader& content) {
    std::string body;
    // Returning false ends the reading, so an overlong body isn't collected to its end.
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
      cut(parts_->port, request.remote_port);
    }
  });

  const char* host = "127.0.0.1";
  parts_->port = port ? (server.bind_to_port(host, port) ? port : -1) : server.bind_to_any_port(host);
  if (parts_->port <= 0)
    throw std::runtime_error("port " + std::to_string(port) + " is taken; --port 0 takes a free one");
  // The port is bound before this, so a failure reaches the caller and leaves no thread to join.
  // The wait matters because stop does nothing on a server that isn't running yet, and an early
  // destructor would then hang in join.
  parts_->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

WebServer::~WebServer() {
  // Stopped first, so that no new connection slips in after the cut. The cut wakes threads that
  // read from idle connections, which could otherwise delay the join by up to 60 seconds.
  parts_->server.stop();
  cut(parts_->port);
  parts_->thread.join();
}

int WebServer::port() const { return parts_->port; }

}  // namespace velmora::server
