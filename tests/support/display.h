#pragma once
#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <optional>
#include <string>

#include "variable.h"

namespace velmora {

// A display of the test's own, without a screen, on which windows open from now on. Its name is empty when
// this machine has no such program.
class Display {
 public:
  Display() {
    int ready[2];
    if (pipe2(ready, O_CLOEXEC) != 0) return;
    process_ = fork();
    if (process_ == 0) {
      dup2(ready[1], STDOUT_FILENO);
      dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
      execlp("Xvfb", "Xvfb", "-noreset", "-displayfd", "1", "-screen", "0", "720x1280x24", nullptr);
      _exit(127);
    }
    close(ready[1]);
    std::string number;
    for (char digit; read(ready[0], &digit, 1) == 1 && digit != '\n';) number += digit;
    if (!number.empty()) name = ":" + number;
    close(ready[0]);
    display_.emplace("DISPLAY", name);
  }
  ~Display() {
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
  }
  std::string name;

 private:
  pid_t process_ = 0;
  std::optional<Variable> display_;
  const Variable driver_{"SDL_VIDEODRIVER", "x11"};
};

}  // namespace velmora
