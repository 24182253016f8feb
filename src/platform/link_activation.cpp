/*
 * Passes links between two starts of the game through a datagram socket in the data folder. A new
 * start first tries handOver(); if no game answers, begin() binds the socket and a thread receives
 * from then on. Each link is posted to the main thread, where take() gives it to the listener or
 * keeps it, so those two variables need no lock.
 */
#include "platform/link_activation.h"

#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <thread>

#include "core/files.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "engine/game_loop.h"

namespace velmora::LinkActivation {

namespace {

constexpr size_t kLongest = 4096;

Callback<const std::string&> listener;
std::string kept;  // while there is none

// Where this user's running game can be reached.
sockaddr_un door() {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  const std::string path = Files::dataFolder() + "/links.socket";
  // Strictly shorter, so that a closing zero remains.
  if (path.size() < sizeof address.sun_path) path.copy(address.sun_path, path.size());
  return address;
}

void take(const std::string& link) { listener ? listener(link) : void(kept = link); }

void receive(int socket) {
  char link[kLongest];
  // A datagram of length 0 is a message too and doesn't end the loop.
  for (ssize_t length; (length = recv(socket, link, sizeof link, 0)) >= 0;) {
    MainThread::post([text = std::string(link, static_cast<size_t>(length))] { take(text); });
    GameLoop::raise();
  }
}

}  // namespace

bool handOver(const std::string& link) {
  const int socket = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const sockaddr_un to = door();
  const bool taken =
      link.size() <= kLongest && sendto(socket, link.data(), link.size(), MSG_DONTWAIT,
                                        reinterpret_cast<const sockaddr*>(&to), sizeof to) >= 0;
  close(socket);
  return taken;
}

void begin(const std::string& link) {
  kept = link;
  const int socket = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const sockaddr_un at = door();
  // bind() fails on a path that exists. This would also cut off a running game, so handOver() has
  // to be tried before.
  unlink(at.sun_path);  // left over by a game that has ended
  if (bind(socket, reinterpret_cast<const sockaddr*>(&at), sizeof at) == 0) {
    chmod(at.sun_path, 0600);
    std::thread(receive, socket).detach();  // until the program ends
  } else {
    Log::warning("Links from outside don't reach the game");
    close(socket);
  }
}

void listen(Callback<const std::string&> activated) {
  listener = std::move(activated);
  // Emptied before the call, so that the kept link is delivered once.
  if (const std::string link = std::exchange(kept, {}); !link.empty()) listener(link);
}

}  // namespace velmora::LinkActivation
