#pragma once
#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/files.h"
#include "core/json.h"
#include "temporary_folder.h"

namespace velmora {

// The real game server with its real broker, for one test: on free ports, keeping nothing, gone with this
// object. Its opponents answer at once. A client that loads `settings()` talks to it.
class LocalServer {
 public:
  explicit LocalServer(const std::string& language = "ar") {
    signal(SIGPIPE, SIG_IGN);  // a server that has ended is an exception, not the end of the test program
    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) || pipe2(output, O_CLOEXEC)) throw std::runtime_error("no pipes");
    auto logPath = logFile();  // the child of a program with threads can't ask for memory
    process_ = fork();
    if (process_ == 0) {
      dup2(input[0], STDIN_FILENO);
      dup2(output[1], STDOUT_FILENO);
      dup2(open(logPath.c_str(), O_WRONLY | O_CREAT, 0600), STDERR_FILENO);
      execl(BUILD_DIR "/velmora-server", "velmora-server", "--test", "--memory", "--port", "0",
            "--broker-port", "0", "--language", language.c_str(), "--data", folder_.path().c_str(), nullptr);
      _exit(127);
    }
    close(input[0]);
    close(output[1]);
    commands_ = input[1];
    answers_ = fdopen(output[0], "r");
    if (readLine().empty()) throw std::runtime_error("velmora-server doesn't start: " + log());
    opponentsAnswer(0);
  }
  ~LocalServer() {
    close(commands_);  // it takes this for the end
    int status = 0;
    waitpid(process_, &status, 0);
    fclose(answers_);
    if (status == 0) return;
    std::fprintf(stderr, "velmora-server ended badly:\n%s", log().c_str());
    std::abort();  // a fault of the server is a failed test, whatever the test has seen
  }
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  std::string settings() const { return folder_ / "settings.json"; }
  std::string log() const { return Files::read(logFile()).value_or(""); }

  // The server's own opponents move after so many milliseconds and get so many answers of each round right: 3
  // wins against anybody who errs, 0 loses against anybody who doesn't. -1 is as people do it.
  void opponentsAnswer(int delay, int correct = -1) {
    tell("set", {{"opponent_delay", delay}, {"opponent_correct", correct}});
  }
  void opponents(bool on) { tell("set", {{"opponents", on}}); }  // whether there are any
  void opponentsRefuseInvitations(bool refuse = true) { tell("set", {{"opponents_refuse", refuse}}); }
  void opponentGivesUp(int64_t game, int64_t player) {
    tell("opponent_gives_up", {{"id", game}, {"player", player}});
  }
  // Whoever has the move loses the game.
  void expireGame(int64_t game) { tell("expire_game", {{"id", game}}); }

  // The next request to this path, such as "/question/submit", ends without an answer: before it is counted,
  // or after.
  void loseRequest(const std::string& path) { tell("set", {{"lose_request_to", path}}); }
  void loseReply(const std::string& path) { tell("set", {{"lose_reply_to", path}}); }
  // Every request to this path is refused; an empty path ends it.
  void refuse(const std::string& path, const std::string& message = "Refused by a test.") {
    tell("set", {{"refuse", path}, {"refuse_message", message}});
  }
  void answerAfter(double seconds) { tell("set", {{"slowness", seconds}}); }
  void endTokens() { tell("end_tokens", {}); }  // each has to be renewed
  void offerUpdate(bool forced) { tell("set", {{"new_update", true}, {"force_update", forced}}); }
  void broker(bool on) { tell("broker", {{"on", on}}); }

  // Changes what the player has: "coins", "level", "xp", "hearts".
  void setPlayer(int64_t player, const char* what, int value) {
    tell("player", {{"id", player}, {what, value}});
  }
  // The next finished game brings a new level.
  void almostNextLevel(int64_t player) { tell("player", {{"id", player}, {"almost_next_level", true}}); }
  void send(int64_t player, int type, Json data) {
    tell("send", {{"player", player}, {"type", type}, {"data", std::move(data)}});
  }

  // The latest letter or text message that the server has written, such as one with a code. Empty when there
  // is none.
  std::string lastLetter() const {
    std::string latest;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder_ / "server/outbox", none))
      latest = std::max(latest, entry.path().string());
    return Files::read(latest).value_or("");
  }

  // Any other command that `velmora-server --help` names.
  Json command(const Json& command) {
    auto line = command.dump() + "\n";
    if (write(commands_, line.data(), line.size()) != static_cast<ssize_t>(line.size()))
      throw std::runtime_error("velmora-server has ended");
    auto answer = Json::parse(readLine()).value_or(Json());
    if (!answer["ok"].toBool(false)) throw std::runtime_error("velmora-server: " + answer.dump());
    return answer;
  }

 private:
  std::string logFile() const { return folder_ / "server.log"; }
  Json tell(const char* what, std::initializer_list<Json::Member> members) {
    Json all = Json::object(members);
    return command(all.set("do", what));
  }
  std::string readLine() {
    std::string line;
    for (int c; (c = fgetc(answers_)) != EOF && c != '\n';) line += static_cast<char>(c);
    return line;
  }

  TemporaryFolder folder_;
  int process_ = 0, commands_ = -1;
  FILE* answers_ = nullptr;
};

}  // namespace velmora
