/*
 * Starts a program whose standard input and output are one end of a socket pair, and keeps the
 * other end. send() writes orders from the caller's thread, while listen() reads events on its own
 * thread until the connection ends.
 */
#include "platform/helper_process.h"

#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

namespace velmora {

HelperProcess::HelperProcess(const std::string& program, std::function<void(const Json&)> heard) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
    throw std::runtime_error("no socket pair");
  socket_ = ends[0];

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
  // Standard error stays shared with the game; everything from descriptor 3 up is closed.
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  char* arguments[] = {const_cast<char*>(program.c_str()), nullptr};
  const int error = posix_spawn(&process_, program.c_str(), &files, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&files);
  // If the game kept this end open, recv would not notice that the program has ended.
  close(ends[1]);
  if (error) {
    close(socket_);
    throw std::runtime_error("can't start " + program);
  }
  listener_ = std::thread([this, heard = std::move(heard)] { listen(heard); });
}

HelperProcess::~HelperProcess() {
  // Wakes the listener out of recv, so that join() below can return. The socket is closed after
  // that, when nobody reads from it any more.
  shutdown(socket_, SHUT_RDWR);
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
  listener_.join();
  close(socket_);
}

void HelperProcess::send(const Json& order) {
  const std::string line = order.dump() + "\n";
  for (size_t sent = 0; sent < line.size();) {
    // It may take just a part, say 10 of 25 bytes; the loop then sends the other 15. Without
    // MSG_NOSIGNAL a program that has ended would bring SIGPIPE upon the game.
    const ssize_t now = ::send(socket_, line.data() + sent, line.size() - sent, MSG_NOSIGNAL);
    if (now <= 0) return;
    sent += static_cast<size_t>(now);
  }
}

void HelperProcess::listen(const std::function<void(const Json&)>& heard) {
  std::string text;
  char bytes[4096];
  for (ssize_t count; (count = recv(socket_, bytes, sizeof bytes, 0)) > 0;) {
    text.append(bytes, static_cast<size_t>(count));
    // A piece may hold several lines or end within one; the unfinished rest waits for the next
    // piece. Lines that aren't JSON are skipped.
    for (size_t end; (end = text.find('\n')) != std::string::npos; text.erase(0, end + 1))
      if (const auto event = Json::parse(std::string_view(text).substr(0, end))) heard(*event);
  }
  heard({});
}

}  // namespace velmora
