#include "https_server.h"

#include <httplib.h>
#include <openssl/ssl.h>
#include <sys/socket.h>

#include <mutex>
#include <thread>

namespace velmora {

struct HttpsServer::Parts {
  httplib::SSLServer server;
  std::mutex lock;
  Handler handler;
  std::thread thread;
};

namespace {

std::string subjectOf(const httplib::Request& request) {
  X509* certificate = request.ssl ? SSL_get1_peer_certificate(request.ssl) : nullptr;
  if (!certificate) return "";
  char name[100] = "";
  X509_NAME_get_text_by_NID(X509_get_subject_name(certificate), NID_commonName, name, sizeof name);
  X509_free(certificate);
  return name;
}

HttpsServer::Request readRequest(const httplib::Request& from) {
  HttpsServer::Request request;
  request.path = from.path;
  request.clientCertificate = subjectOf(from);
  request.headers.assign(from.headers.begin(), from.headers.end());
  httplib::detail::split(
      from.body.data(), from.body.data() + from.body.size(), '&', [&](const char* b, const char* e) {
        std::string field(b, e);
        auto equals = field.find('=');
        request.form.emplace_back(httplib::detail::decode_url(field.substr(0, equals), true),
                                  httplib::detail::decode_url(field.substr(equals + 1), true));
      });
  return request;
}

}  // namespace

std::string HttpsServer::Request::operator[](const std::string& field) const {
  std::string value;
  for (const auto& [name, text] : form)
    if (name == field) value = text;
  return value;
}

std::string HttpsServer::Request::header(const std::string& name) const {
  for (const auto& [each, text] : headers)
    if (each == name) return text;
  return "";
}

HttpsServer::HttpsServer(const server::Authority& authority)
    : parts_(new Parts{.server{authority.certificateFile.c_str(), authority.keyFile.c_str(),
                               authority.authorityFile.c_str()}}) {
  auto& server = parts_->server;
  server.set_tcp_nodelay(true);
  server.Post(".*", [parts = parts_](const httplib::Request& request, httplib::Response& response) {
    Handler handler;
    {
      std::lock_guard guard(parts->lock);
      handler = parts->handler;
    }
    auto reply = handler(readRequest(request));
    if (reply.lost) shutdown(SSL_get_fd(request.ssl), SHUT_RDWR);
    response.status = reply.status;
    if (!reply.cutOff) return response.set_content(reply.body, "application/json");
    response.set_content_provider(reply.body.size() + 1, "application/json",
                                  [body = reply.body](size_t, size_t, httplib::DataSink& sink) {
                                    sink.write(body.data(), body.size());
                                    return false;
                                  });
  });
  port_ = server.bind_to_any_port("0.0.0.0");
  parts_->thread = std::thread([this] { parts_->server.listen_after_bind(); });
}

void HttpsServer::answer(Handler handler) {
  std::lock_guard guard(parts_->lock);
  parts_->handler = std::move(handler);
}

}  // namespace velmora
