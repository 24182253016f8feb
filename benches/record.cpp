// What lies between the tap on an answer and the next question in record mode: the processor's time, of game
// and server together. The frames in which the card moves don't count: that is seen, and wanted.
#include <ctime>
#include <fstream>

#include "features/record/record_gameplay.h"
#include "measure.h"
#include "support/local_server.h"
#include "support/phone.h"

using namespace velmora;

namespace {

// This program's only child.
class ServerClock {
 public:
  // The id of the main thread is that of the process, so this file lists the children that the
  // main thread started. The server must therefore be running already.
  ServerClock() {
    const auto self = std::to_string(getpid());
    int server = 0;
    std::ifstream("/proc/self/task/" + self + "/children") >> server;
    if (clock_getcpuclockid(server, &clock_)) throw std::runtime_error("no game server");
  }
  double seconds() const {
    timespec used{};
    clock_gettime(clock_, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
  }

 private:
  clockid_t clock_ = 0;
};

class Session : public Phone {
 public:
  explicit Session(LocalServer& server) : server_(server) {
    settings = server.settings();
    signUp();
    // The id is known only after the sign-up.
    server.setPlayer(me().id, "level", 5);
    knowTheGame();
    restart();
    press("Record");
    player.tap("Start Record");
    enterZone();
  }

  // Answers one question rightly and returns the seconds of processor time spent on it. Up to the
  // tap on "Go On" and the draw after it everything counts; of the frames that follow, only the
  // one in which the question's text changes.
  double next() {
    const auto choice = "Choice " + std::to_string(server_.rightChoice(me().id));
    const double begin = now();
    player.tap(choice);
    draw();
    player.see("Go On");
    draw();
    player.tap("Go On");
    draw();
    double cost = now() - begin;
    const std::string before = question();
    while (question() == before && !player.sees("Enter Zone")) {
      const double frame = now();
      player.step();
      draw();
      // With 3 ms up to here, 20 frames of moving card and 2 ms in the frame that brings the
      // question, the cost is 5 ms.
      if (question() != before) cost += now() - frame;
    }
    // Lets the screen come to rest after the cost is taken, so that the next call starts from a
    // question that can be answered.
    player.step(0.5);
    if (player.sees("Enter Zone")) enterZone();
    return cost;
  }

 private:
  // Adds the two processes, so work counts the same on whichever side it is done, and waiting
  // between them doesn't count.
  double now() const { return bench::cpuSeconds() + clock_.seconds(); }
  void draw() {
    Scenery::paint(window_->beginFrame());
    window_->present();
  }
  std::string question() const {
    return Stage::get().find<RecordGameplay>(true)->questionCard->questionText->text();
  }
  void enterZone() {
    player.see("Enter Zone");
    player.step(0.3);
    player.tap("Enter Zone");
    player.see("Choice 1");
    player.step(0.5);
  }

  LocalServer& server_;
  const ServerClock clock_;
  std::unique_ptr<Window> window_ = Window::offScreen(1);
};

}  // namespace

int main() {
  LocalServer server;
  const TemporaryFolder home;
  Files::setHome(home.path());
  Session session(server);
  std::vector<double> costs;
  for (int i = 0; i < 30; ++i) costs.push_back(session.next() * 1000);
  bench::print("record.next", bench::median(costs), "ms");
  session.close();
}
