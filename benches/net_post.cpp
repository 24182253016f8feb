// How many requests a second reach the game server and come back, one after another over one connection,
// against plain libcurl sending the same bytes.
#include <curl/curl.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "config/market_links.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/main_thread.h"
#include "core/settings.h"
#include "measure.h"
#include "net/network.h"
#include "server/net/web_server.h"

namespace {

using namespace velmora;

// Sends one and the same form through Network::Post and through a bare libcurl handle, and prints
// how their times compare. A forked child runs the server, which gives /echo its own form back and
// answers other paths with kReply. The parent first posts to /echo to learn which fields
// Network::Post really sends, and hands these to PlainCurl. Each of the 51 turns makes 200
// requests per side, and the median of the turns is printed.
constexpr int kRequests = 200, kTurns = 51;
constexpr auto kReply = R"({"data": {"coins": 250, "xp": 1200, "level": 7}})";

[[noreturn]] void fail(const std::string& what) {
  std::fprintf(stderr, "%s\n", what.c_str());
  std::exit(1);
}

// The server lives in a process of its own, as always, and ends with this one. Returns its port.
int startServer(const server::Authority& authority) {
  int ready[2];
  if (pipe(ready)) fail("no pipe");
  if (fork() == 0) {
    // Asked for before the server starts, so that the kernel kills this child whenever the parent
    // ends, also through fail().
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    server::WebServer web(authority, 0, "/", [](const server::Request& request) {
      return server::Reply{200, request.path == "/echo" ? request.form : Json::parse(kReply).value()};
    });
    int port = web.port();
    // Port 0 lets the system choose, so the parent can only learn the number through the pipe. The
    // pause keeps web alive, which would be destroyed at the end of this block.
    if (write(ready[1], &port, sizeof port) == sizeof port) pause();
    _exit(0);
  }
  int port = 0;
  if (read(ready[0], &port, sizeof port) != sizeof port) fail("the server doesn't start");
  return port;
}

// Turns the callback style of Network into a plain call. Null means "not here yet", so a url whose
// reply is null itself must not be used.
Json post(const std::string& url) {
  Json got;
  Network::Post(
      url, {{"game_id", 123456}}, "bench", [&](const Json& reply) { got = reply; },
      [](const Json& reply) { fail("refused: " + reply.dump()); });
  while (got.isNull()) MainThread::drain();  // awake, or the time that waking takes is measured, too
  return got;
}

class PlainCurl {
 public:
  PlainCurl(const std::string& url, const std::string& authority, std::string body) : body_(std::move(body)) {
    for (const char* header : {"Content-Type: application/x-www-form-urlencoded", "Accept-Language: ar"})
      headers_ = curl_slist_append(headers_, header);
    curl_easy_setopt(handle_, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle_, CURLOPT_CAINFO, authority.c_str());
    curl_easy_setopt(handle_, CURLOPT_HTTPHEADER, headers_);
    // libcurl keeps only the pointer, so body_ has to live and stay unchanged as long as the
    // handle posts.
    curl_easy_setopt(handle_, CURLOPT_POSTFIELDS, body_.c_str());
    curl_easy_setopt(handle_, CURLOPT_WRITEDATA, &reply_);
    curl_easy_setopt(
        handle_, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* reply) {
          static_cast<std::string*>(reply)->append(data, size);
          return size;
        });
  }
  ~PlainCurl() {
    curl_easy_cleanup(handle_);
    curl_slist_free_all(headers_);
  }
  void post() {
    reply_.clear();
    // The handle is used again for each request, which lets libcurl keep its connection open.
    if (curl_easy_perform(handle_) != CURLE_OK || reply_.empty()) fail("libcurl failed");
  }

 private:
  CURL* handle_ = curl_easy_init();
  curl_slist* headers_ = nullptr;
  std::string body_, reply_;
};

}  // namespace

int main() {
  std::string home = std::filesystem::temp_directory_path() / "velmora-bench-XXXXXX";
  if (!mkdtemp(home.data())) fail("no folder");
  Files::setHome(home);
  // Made before the fork, so that the server's copy and the authorityFile that both clients check
  // against belong together.
  server::Authority authority(home);
  auto url = "https://localhost:" + std::to_string(startServer(authority));

  auto settings = Settings::fresh();
  settings.set("tls.authorityFile", authority.authorityFile);
  Settings::use(settings);
  Localization::textResource = [](std::string_view) { return std::nullopt; };
  MarketLinks::DetectDevice();

  Form sent;
  auto echoed = post(url + "/echo");
  for (const auto& [name, value] : echoed.members()) sent.add(name, value.toText());
  PlainCurl plain(url + "/game", authority.authorityFile, sent.encoded());

  auto often = [](auto work) {
    return [work] {
      for (int i = 0; i < kRequests; ++i) work();
    };
  };
  // By the clock on the wall, since most of a request is waiting.
  const double speed =
      bench::ratio(kTurns, often([&] { plain.post(); }), often([&] { post(url + "/game"); }), bench::now);
  std::filesystem::remove_all(home);
  // The plain time stands above: 1 means equally fast, 0.5 that Network::Post takes twice as long.
  bench::print("net.post", speed, "ratio");
}
