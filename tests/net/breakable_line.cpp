/*
 * Stands between a phone and the broker on the loopback interface and hands MQTT packets on until
 * it is told to break. A single thread takes one caller at a time in serve(), opens a connection
 * to the broker for it, and stays in carry() until a side ends, passes() refuses a packet or the
 * destructor asks it to stop. Leaving carry() destroys both ends and so closes both sockets, which
 * is the break itself; the next caller is then accepted. The counters are atomic because tests
 * read them from their own thread.
 */
#include "breakable_line.h"

#include <netinet/in.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace velmora {

namespace {

sockaddr_in local(int port) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(static_cast<uint16_t>(port));
  return address;
}

// Of the first packet, with its header; 0 while it isn't whole.
size_t lengthOf(const std::string& bytes) {
  // The length follows the first byte, seven bits a byte with the lowest first, and a set top bit
  // means that another byte follows. After the first byte, 0x82 0x01 gives 2 + (1 << 7) = 130, so
  // the packet has 1 + 2 + 130 = 133 bytes.
  size_t length = 0;
  for (size_t at = 1; at < bytes.size() && at < 5; ++at) {
    length |= static_cast<size_t>(bytes[at] & 127) << 7 * (at - 1);
    if (!(bytes[at] & 128)) return bytes.size() > at + length ? at + 1 + length : 0;
  }
  return 0;
}

}  // namespace

struct BreakableLine::End {
  End(SSL_CTX* context, int socket) : ssl(SSL_new(context)), socket(socket) { SSL_set_fd(ssl, socket); }
  ~End() {
    // SSL_set_fd leaves the socket to the caller, so freeing ssl doesn't close it.
    SSL_free(ssl);
    close(socket);
  }
  bool read() {  // false at the end
    char some[4096];
    // Goes on while OpenSSL holds decrypted bytes, since poll sees just the socket and wouldn't
    // report them.
    do {
      const int size = SSL_read(ssl, some, sizeof some);
      if (size <= 0) return SSL_get_error(ssl, size) == SSL_ERROR_WANT_READ;
      bytes.append(some, static_cast<size_t>(size));
    } while (SSL_pending(ssl));
    return true;
  }

  SSL* ssl;
  int socket;
  std::string bytes;  // that have come and haven't been passed on
};

BreakableLine::BreakableLine(const server::Authority& authority, int brokerPort)
    : toPhone_(SSL_CTX_new(TLS_server_method())),
      toBroker_(SSL_CTX_new(TLS_client_method())),
      listener_(socket(AF_INET, SOCK_STREAM, 0)),
      brokerPort_(brokerPort) {
  SSL_CTX_use_certificate_chain_file(toPhone_, authority.certificateFile.c_str());
  SSL_CTX_use_PrivateKey_file(toPhone_, authority.keyFile.c_str(), SSL_FILETYPE_PEM);
  // With automatic retry, SSL_read would block after a record without data, such as a session
  // ticket, and hold up the other direction. Without it, read() gets SSL_ERROR_WANT_READ and goes
  // back to poll.
  for (auto* context : {toPhone_, toBroker_}) SSL_CTX_clear_mode(context, SSL_MODE_AUTO_RETRY);
  // Port 0 lets the system choose a free one, which getsockname then tells.
  auto address = local(0);
  socklen_t size = sizeof address;
  bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
  getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
  port_ = ntohs(address.sin_port);
  listen(listener_, 8);
  thread_ = std::thread([this] { serve(); });
}

BreakableLine::~BreakableLine() {
  ending_ = true;
  // The thread uses the listener and the contexts, so it has to end before they go. While nothing
  // comes, its loops look at ending_ every 50 ms.
  thread_.join();
  close(listener_);
  for (auto* context : {toPhone_, toBroker_}) SSL_CTX_free(context);
}

void BreakableLine::serve() {
  while (!ending_) {
    pollfd caller{listener_, POLLIN, 0};
    if (poll(&caller, 1, 50) <= 0) continue;
    End phone(toPhone_, accept(listener_, nullptr, nullptr));
    End broker(toBroker_, socket(AF_INET, SOCK_STREAM, 0));
    const auto address = local(brokerPort_);
    if (SSL_accept(phone.ssl) == 1 &&
        !connect(broker.socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) &&
        SSL_connect(broker.ssl) == 1)
      carry(phone, broker);
  }
}

void BreakableLine::carry(End& phone, End& broker) {
  // Confirmations still owed on the last connection don't come on this one as such, so the count
  // starts anew.
  open_ = 0;
  while (!ending_) {
    pollfd ready[] = {{phone.socket, POLLIN, 0}, {broker.socket, POLLIN, 0}};
    poll(ready, 2, 50);
    for (auto* from : {&phone, &broker}) {
      if (!ready[from == &broker].revents) continue;
      if (!from->read()) return;
      auto& to = from == &phone ? broker : phone;
      while (const size_t length = lengthOf(from->bytes)) {
        // The refused packet is dropped unsent, along with whatever stands behind it.
        if (!passes(from->bytes[0], from == &broker)) return;
        SSL_write(to.ssl, from->bytes.data(), static_cast<int>(length));
        from->bytes.erase(0, length);
      }
    }
  }
}

// Their first four bits say what they are: from 3, a message, to 7, the last confirmation of one.
bool BreakableLine::passes(char packet, bool fromBroker) {
  constexpr int kMessage = 3, kArrived = 4, kDone = 7;
  const int kind = packet >> 4 & 15;
  if (kind < kMessage || kind > kDone) return true;
  // After breakAfter(1) the first packet finds 1 and passes, the second finds 0 and is refused.
  // That leaves -1, which means both that the line has broken and that later packets pass freely.
  if (left_ >= 0 && left_-- == 0) return false;
  // Kinds 5 and 6 are the steps in between of a message that ends with 7, so they change no count
  // but do use up left_.
  open_ += (kind == kMessage) - (kind == kArrived || kind == kDone);
  written_ += !fromBroker && kind == kMessage;
  confirmed_ += fromBroker && (kind == kArrived || kind == kDone);
  return true;
}

}  // namespace velmora
