/*
 * Serves replies that a test makes up in a handler, which can be exchanged while the server runs.
 * One has to be set before the first request comes, as an empty one can't be called.
 */
#include "https_server.h"

namespace velmora {

std::string HttpsServer::Request::operator[](const std::string& field) const {
  std::string value;
  for (const auto& [name, text] : form())
    if (name == field) value = text;
  return value;
}

HttpsServer::HttpsServer(const server::Authority& authority)
    : https_(authority, 0, [this](const auto& request) -> std::optional<server::Https::Reply> {
        Handler handler;
        {
          // Copied under the lock but called outside it, so a handler may itself call answer()
          // without a deadlock.
          std::lock_guard guard(lock_);
          handler = handler_;
        }
        const Reply reply = handler({request});
        if (reply.lost) return {};
        server::Https::Reply written{reply.status, "application/json", reply.body};
        // Promises one byte more than there is, 3 for "{}", so the client is still waiting when
        // the connection closes.
        if (reply.cutOff)
          written.headers = {{"Content-Length", std::to_string(reply.body.size() + 1)},
                             {"Connection", "close"}};
        return written;
      }) {}

void HttpsServer::answer(Handler handler) {
  std::lock_guard guard(lock_);
  handler_ = std::move(handler);
}

}  // namespace velmora
