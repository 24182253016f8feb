#pragma once
#include <atomic>
#include <string>
#include <thread>

#include "server/net/authority.h"

typedef struct ssl_ctx_st SSL_CTX;

namespace velmora {

// The way between a phone and the broker, which breaks exactly where a test says. It reads both sides, over
// real TLS, packet by packet.
class BreakableLine {
 public:
  BreakableLine(const server::Authority& authority, int brokerPort);
  ~BreakableLine();
  int port() const { return port_; }

  // Lets so many more packets pass that belong to messages, whichever way they go, and breaks in place of the
  // next one. Phones can connect again at once.
  void breakAfter(int packets) { left_ = packets; }
  bool isQuiet() const { return open_ == 0; }  // each message that has passed is confirmed
  bool hasBroken() const { return left_ < 0; }
  // Messages of the phone that have passed, and those of them that the broker has confirmed.
  int written() const { return written_; }
  int confirmed() const { return confirmed_; }

 private:
  struct End;
  void serve();
  void carry(End& phone, End& broker);
  bool passes(char packet, bool fromBroker);

  SSL_CTX *toPhone_, *toBroker_;
  int listener_, brokerPort_, port_ = 0;
  std::atomic<int> left_ = -1, written_ = 0, confirmed_ = 0, open_ = 0;
  std::atomic<bool> ending_ = false;
  std::thread thread_;
};

}  // namespace velmora
