#include "net/http_client.h"

#include <curl/curl.h>

#include <algorithm>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

#include "core/cipher/base64.h"
#include "core/cipher/payload_cipher.h"
#include "core/log.h"
#include "core/settings.h"
#include "net/certificate_callback.h"

namespace velmora::HttpClient {

namespace {

struct Transfer {
  CURL* handle = curl_easy_init();
  curl_slist* headers = nullptr;
  HttpRequest request;
  bool sent = false;
  HttpReply reply;
  std::function<void(HttpReply)> done;

  Transfer() = default;
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;
  ~Transfer() {
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
  }
};

size_t receive(char* data, size_t, size_t size, void* reply) {
  static_cast<HttpReply*>(reply)->body.append(data, size);
  return size;
}

// On a kept connection that breaks before the first byte of a reply, libcurl repeats a request by itself, and
// a purchase that the server has already counted would be made twice.
int allowOnce(void* transfer, char*, char*, int, int) {
  return std::exchange(static_cast<Transfer*>(transfer)->sent, true) ? CURL_PREREQFUNC_ABORT
                                                                     : CURL_PREREQFUNC_OK;
}

bool onThisMachine(const std::string& url) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) ||
      curl_url_get(parts.get(), CURLUPART_HOST, &host, 0))
    return false;
  std::string name(host);
  curl_free(host);
  return name == "localhost" || name == "127.0.0.1" || name == "[::1]";
}

// Servers drop connections that were idle for a while, some after five seconds, and a request sent on such a
// one is lost: longer pauses are usual in a match. libcurl keeps them for two minutes and doesn't see a
// goodbye in TLS.
constexpr long kSecondsIdle = 3;

// The PKCS#12 container that the client shows to the server; empty when the settings have none.
std::string readClientCertificate() {
  auto enciphered = Settings::text("tls.clientCertificate");
  if (enciphered.empty()) return {};
  try {
    auto text = PayloadCipher::GetInstance().Decrypt(enciphered, Settings::text("tls.clientCertificateKey"));
    if (auto container = Base64::decode(text)) return *container;
  } catch (const CipherError&) {
  }
  Log::error("the client certificate of the settings can't be read");
  return {};
}

void addClientCertificate(CURL* handle) {
  static const std::string container = readClientCertificate();
  if (container.empty()) return;
  curl_blob blob{const_cast<char*>(container.data()), container.size(), CURL_BLOB_NOCOPY};
  curl_easy_setopt(handle, CURLOPT_SSLCERT_BLOB, &blob);
  curl_easy_setopt(handle, CURLOPT_SSLCERTTYPE, "P12");
  curl_easy_setopt(handle, CURLOPT_KEYPASSWD, Settings::text("tls.clientCertificatePassword").c_str());
}

std::unique_ptr<Transfer> prepare(HttpRequest request, std::function<void(HttpReply)> done) {
  auto transfer = std::make_unique<Transfer>();
  transfer->request = std::move(request);
  transfer->done = std::move(done);
  CURL* handle = transfer->handle;
  const auto& asked = transfer->request;
  for (const auto& header : asked.headers)
    transfer->headers = curl_slist_append(transfer->headers, header.c_str());
  curl_easy_setopt(handle, CURLOPT_URL, asked.url.c_str());
  const bool near = onThisMachine(asked.url);
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, asked.url.starts_with("http:") && near ? "http" : "https");
  if (near) curl_easy_setopt(handle, CURLOPT_PROXY, "");  // not the one that the environment names
  curl_easy_setopt(handle, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer->headers);
  curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, std::max(0, asked.timeout) * 1000L);
  curl_easy_setopt(handle, CURLOPT_MAXAGE_CONN, kSecondsIdle);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // whoever gives up waits for no look-up of a name
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer->reply);
  CertificateCallback::install(handle);
  return transfer;
}

// Going to sleep and waking up takes longer than a near server does, so the thread looks this often before it
// sleeps.
constexpr int kLooks = 100;

class Transfers {
 public:
  Transfers() : connections_(curl_multi_init()), thread_([this] { run(); }) {}
  ~Transfers() {
    {
      std::lock_guard guard(lock_);
      ending_ = true;
    }
    curl_multi_wakeup(connections_);
    thread_.join();
    curl_multi_cleanup(connections_);
  }

  void add(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard guard(lock_);
      added_.push_back(std::move(transfer));
    }
    curl_multi_wakeup(connections_);
  }

 private:
  void run() {
    int quiet = 0;  // looks since something last happened
    while (takeAdded(quiet)) {
      int running = 0, left = 0;
      curl_multi_perform(connections_, &running);
      while (CURLMsg* message = curl_multi_info_read(connections_, &left)) {
        if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
        quiet = 0;
      }
      curl_multi_poll(connections_, nullptr, 0, ++quiet < kLooks ? 0 : 60000, nullptr);
    }
    for (auto& transfer : running_) curl_multi_remove_handle(connections_, transfer->handle);
    running_.clear();
  }

  bool takeAdded(int& quiet) {
    std::lock_guard guard(lock_);
    if (!added_.empty()) quiet = 0;
    for (auto& transfer : added_) {
      curl_multi_add_handle(connections_, transfer->handle);
      running_.push_back(std::move(transfer));
    }
    added_.clear();
    return !ending_;
  }

  void finish(CURL* handle, CURLcode result) {
    auto found = std::ranges::find(running_, handle, [](const auto& transfer) { return transfer->handle; });
    auto transfer = std::move(*found);
    running_.erase(found);
    if (result == CURLE_OK) {
      long code = 0;
      curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
      transfer->reply.code = static_cast<int>(code);
    } else {
      transfer->reply = {0, "", curl_easy_strerror(result)};  // half a reply is none
    }
    curl_multi_remove_handle(connections_, handle);
    transfer->done(std::move(transfer->reply));
  }

  CURLM* connections_;
  std::mutex lock_;
  std::vector<std::unique_ptr<Transfer>> added_;  // under the lock, and so is:
  bool ending_ = false;
  std::vector<std::unique_ptr<Transfer>> running_;
  std::thread thread_;
};

Transfers& transfers() {
  static const auto ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  static Transfers all;
  if (ready != CURLE_OK) throw std::runtime_error("libcurl doesn't start");
  return all;
}

}  // namespace

void post(HttpRequest request, std::function<void(HttpReply)> done) {
  auto& all = transfers();
  auto transfer = prepare(std::move(request), std::move(done));
  const auto& body = transfer->request.body;
  curl_easy_setopt(transfer->handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
  curl_easy_setopt(transfer->handle, CURLOPT_POSTFIELDS, body.c_str());
  curl_easy_setopt(transfer->handle, CURLOPT_PREREQFUNCTION, allowOnce);
  curl_easy_setopt(transfer->handle, CURLOPT_PREREQDATA, transfer.get());
  addClientCertificate(transfer->handle);
  all.add(std::move(transfer));
}

void get(const std::string& url, std::function<void(HttpReply)> done) {
  auto& all = transfers();
  auto transfer = prepare({url}, std::move(done));
  curl_easy_setopt(transfer->handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(transfer->handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
  curl_easy_setopt(transfer->handle, CURLOPT_CONNECTTIMEOUT, 30L);
  curl_easy_setopt(transfer->handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
  curl_easy_setopt(transfer->handle, CURLOPT_LOW_SPEED_TIME, 30L);
  all.add(std::move(transfer));
}

HttpReply postAndWait(HttpRequest request) {
  auto reply = std::make_shared<std::promise<HttpReply>>();  // outlives the other thread's last step in it
  post(std::move(request), [reply](HttpReply received) { reply->set_value(std::move(received)); });
  return reply->get_future().get();
}

}  // namespace velmora::HttpClient
