/*
 * Answers HTTPS requests with Asio coroutines on a fixed set of threads. One coroutine accepts
 * connections and starts another for each, which shakes hands, then reads a request, calls the
 * handler and writes its reply, again and again until the connection isn't to be kept. The handler
 * runs inside that coroutine and holds its thread until it returns. The socket listens and the
 * first coroutine is queued before any thread starts, and the destructor joins the threads before
 * anything they use goes.
 */
#include "server/net/https.h"

#include <algorithm>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/string.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>
#include <thread>

#include "core/log.h"
#include "core/percent_decoded.h"

namespace velmora::server {

namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::use_awaitable;
using asio::ip::tcp;
using Line = asio::ssl::stream<boost::beast::tcp_stream>;

constexpr int kThreads = 64;  // which also wait: for each other, for the broker, and for passwords
// A longer body gets a 413, after which the connection ends.
constexpr uint64_t kLongestBody = 256 * 1024;
// Set anew before the handshake, each read and each write, so it also bounds how long a kept
// connection may idle between requests. It doesn't bound the handler.
constexpr auto kPatience = std::chrono::seconds(60);

// Clients are asked for a certificate. They may have none, but what they show has to be one of ours.
asio::ssl::context showing(const Authority& authority) {
  constexpr unsigned char kName[] = "velmora";
  asio::ssl::context tls(asio::ssl::context::tls_server);
  tls.use_certificate_chain_file(authority.certificateFile);
  tls.use_private_key_file(authority.keyFile, asio::ssl::context::pem);
  tls.load_verify_file(authority.authorityFile);
  tls.set_verify_mode(asio::ssl::verify_peer);
  SSL_CTX* context = tls.native_handle();
  SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION);
  // OpenSSL needs such a context to resume sessions when it asks for client certificates; without
  // one, resuming fails.
  SSL_CTX_set_session_id_context(context, kName, sizeof kName);
  // Sent along when the client is asked for a certificate, so that it can choose a fitting one.
  // Loading the file for verification doesn't fill this list. The context owns the list from here
  // on.
  SSL_CTX_set_client_CA_list(context, SSL_load_client_CA_file(authority.authorityFile.c_str()));
  return tls;
}

std::string nameOfClient(SSL* tls) {
  // This call takes a reference of its own, which has to be freed.
  const std::unique_ptr<X509, void (*)(X509*)> certificate(SSL_get1_peer_certificate(tls), X509_free);
  char name[100] = "";
  if (certificate)
    X509_NAME_get_text_by_NID(X509_get_subject_name(certificate.get()), NID_commonName, name, sizeof name);
  return name;
}

Https::Request readRequest(const http::request<http::string_body>& from, const std::string& client) {
  // The path is cut before it is decoded, so an encoded question mark stays part of it:
  // "/a%3Fb?c=1" becomes "/a?b".
  const std::string target(from.target());
  Https::Request request{std::string(from.method_string()),
                         percentDecoded(target.substr(0, target.find('?'))),
                         from.body(),
                         {},
                         client};
  for (const auto& field : from) request.headers.emplace_back(field.name_string(), field.value());
  return request;
}

std::string decoded(std::string_view text) {
  std::string plain(text);
  // Must come before the percent signs are decoded, or an encoded plus would turn into a space
  // too: "a+b%2Bc" becomes "a b+c".
  std::ranges::replace(plain, '+', ' ');
  return percentDecoded(plain);
}

}  // namespace

// Case doesn't matter in names, and the first of several equal ones counts.
std::string Https::Request::header(std::string_view name) const {
  for (const auto& [each, value] : headers)
    if (boost::beast::iequals(each, {name.data(), name.size()})) return value;
  return "";
}

// "a=1&b&=2" gives a with "1" and b with an empty value; "=2" has no name and is dropped, as are
// empty fields. A name that comes twice stays in the list twice.
Https::Fields Https::Request::form() const {
  Fields fields;
  for (std::string_view rest = body; !rest.empty();) {
    const auto field = rest.substr(0, rest.find('&'));
    // The last field has no "&" behind it, so one more than its size would reach past the end.
    rest.remove_prefix(std::min(field.size() + 1, rest.size()));
    const auto equals = std::min(field.find('='), field.size());
    if (equals)
      fields.emplace_back(decoded(field.substr(0, equals)),
                          decoded(field.substr(std::min(equals + 1, field.size()))));
  }
  return fields;
}

// The order of members matters when they are destroyed: the context goes before the handler and
// the TLS settings, since coroutines that still wait in it may refer to both.
struct Https::Parts {
  Handler handler;
  asio::ssl::context tls;
  asio::io_context work;
  tcp::acceptor acceptor{work};
  std::vector<std::thread> threads;

  Parts(const Authority& authority, int port, Handler handler)
      : handler(std::move(handler)), tls(showing(authority)) {
    const tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port));
    acceptor.open(address.protocol());
    acceptor.set_option(tcp::acceptor::reuse_address(true));
    boost::system::error_code taken;
    acceptor.bind(address, taken);
    if (taken)
      throw std::runtime_error("port " + std::to_string(port) + " is taken; --port 0 takes a free one");
    acceptor.listen();
    // Has to be queued before the threads start, as run() returns at once when there is nothing to
    // do.
    asio::co_spawn(work, accept(), asio::detached);
    for (int i = 0; i < kThreads; ++i) threads.emplace_back([this] { work.run(); });
  }
  ~Parts() {
    // Doesn't wait for open connections, but a handler that is running finishes before its thread
    // can be joined.
    work.stop();
    for (auto& thread : threads) thread.join();
  }

  asio::awaitable<void> accept() {
    asio::steady_timer pause(work);
    for (;;) {
      // Each connection gets its own strand, so that its reads, writes and timeouts never run at
      // the same time on two threads.
      const asio::any_io_executor place = asio::make_strand(work);
      // Taken as a value, because an exception would end this coroutine, and with it all
      // accepting.
      boost::system::error_code failure;
      tcp::socket socket =
          co_await acceptor.async_accept(place, asio::redirect_error(use_awaitable, failure));
      if (!failure) {
        asio::co_spawn(place, serve(std::move(socket)), asio::detached);
        continue;
      }
      // The client has gone already, or there are too many.
      pause.expires_after(std::chrono::milliseconds(10));
      // Without the pause, a failure that lasts, such as having no descriptors left, would keep
      // this loop spinning.
      co_await pause.async_wait(use_awaitable);
    }
  }

  // Ends with an error when the connection does.
  asio::awaitable<void> serve(tcp::socket socket) {
    socket.set_option(tcp::no_delay(true));  // else every answer waits 40 ms for more to send
    Line line(std::move(socket), tls);
    auto& wire = line.next_layer();
    wire.expires_after(kPatience);
    co_await line.async_handshake(Line::server, use_awaitable);
    // Read once after the handshake, so all requests on this connection carry the same name.
    const std::string client = nameOfClient(line.native_handle());
    // Outlives the single request, as a read may already bring in the beginning of the next one.
    boost::beast::flat_buffer received;
    for (bool goesOn = true; goesOn;) {
      // A parser serves for one message only.
      http::request_parser<http::string_body> parser;
      parser.body_limit(kLongestBody);
      boost::system::error_code failure;
      wire.expires_after(kPatience);
      co_await http::async_read(line, received, parser, asio::redirect_error(use_awaitable, failure));
      const bool tooLong = failure == http::error::body_limit;
      // Also the usual end, when the client closes the connection or stays idle too long.
      if (failure && !tooLong) co_return;
      const auto& request = parser.get();
      const auto reply = tooLong ? Reply{413} : answer(readRequest(request, client));
      if (!reply) co_return;
      auto response = written(*reply, request);
      // After a body that was too long its rest is still unread, and would be taken for the next
      // request.
      goesOn = response.keep_alive() && !tooLong;
      wire.expires_after(kPatience);
      co_await http::async_write(line, response, use_awaitable);
    }
    co_await line.async_shutdown(use_awaitable);
  }

  // Turns what the handler throws into a 500, so that the connection can go on. An empty result is
  // passed on, and serve() then drops the connection without a reply.
  std::optional<Reply> answer(const Request& request) const {
    try {
      return handler(request);
    } catch (const std::exception& error) {
      Log::error("couldn't answer " + request.path + ": " + error.what());
      return Reply{500};
    }
  }

  static http::response<http::string_body> written(const Reply& reply,
                                                   const http::request<http::string_body>& request) {
    http::response<http::string_body> response(static_cast<http::status>(reply.status), request.version());
    response.keep_alive(request.keep_alive());
    // Set by hand from the reply's body, so that the answer to HEAD tells the length although it
    // carries no body.
    response.content_length(reply.body.size());
    if (!reply.type.empty()) response.set(http::field::content_type, reply.type);
    // These come last and replace fields of the same name, the content type included. A
    // "Connection: close" among them also ends the loop in serve().
    for (const auto& [name, value] : reply.headers) response.set(name, value);
    if (request.method() != http::verb::head) response.body() = reply.body;
    return response;
  }
};

Https::Https(const Authority& authority, int port, Handler handler)
    : parts_(std::make_unique<Parts>(authority, port, std::move(handler))) {}

Https::~Https() = default;

// Asks the socket, so it tells the real number when port 0 was given.
int Https::port() const { return parts_->acceptor.local_endpoint().port(); }

}  // namespace velmora::server
