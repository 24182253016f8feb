#pragma once
#include <functional>
#include <string>
#include <vector>

namespace velmora {

struct HttpRequest {
  std::string url, body;
  std::vector<std::string> headers;  // such as "Accept-Language: ar"
  int timeout = 0;                   // seconds; no limit below 1
};

struct HttpReply {
  int code = 0;  // 0 when no whole reply came: see `error`
  std::string body;
  std::string error;  // for the log
};

// Any number of requests at once, on one thread and over connections that stay open. Addresses have to be
// https, except on this machine.
namespace HttpClient {

void post(HttpRequest request, std::function<void(HttpReply)> done);  // `done` runs on the network's thread
HttpReply postAndWait(HttpRequest request);
// A file of any server, such as a picture: without the client's certificate, and for as long as something
// arrives.
void get(const std::string& url, std::function<void(HttpReply)> done);

}  // namespace HttpClient
}  // namespace velmora
