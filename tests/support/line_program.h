#pragma once
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/files.h"
#include "core/json.h"

namespace velmora {

// Another program of the build folder, which says when it is ready, does what each line of its input asks
// for, answers with a line, and ends with its input.
class LineProgram {
 public:
  LineProgram(std::vector<std::string> words, const std::string& logFile)
      : name_(words.front()), logFile_(logFile) {
    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) || pipe2(output, O_CLOEXEC)) throw std::runtime_error("no pipes");
    words.front() = BUILD_DIR "/" + name_;  // the child of a program with threads can't ask for memory
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    process_ = fork();
    if (process_ == 0) {
      dup2(input[0], STDIN_FILENO);
      dup2(output[1], STDOUT_FILENO);
      dup2(open(logFile_.c_str(), O_WRONLY | O_CREAT, 0600), STDERR_FILENO);
      execv(arguments[0], arguments.data());
      _exit(127);
    }
    close(input[0]);
    close(output[1]);
    commands_ = input[1];
    answers_ = fdopen(output[0], "r");
    if (readLine().empty()) throw std::runtime_error(name_ + " doesn't start: " + log());
  }
  ~LineProgram() {
    close(commands_);
    int status = 0;
    waitpid(process_, &status, 0);
    fclose(answers_);
    if (status == 0) return;
    std::fprintf(stderr, "%s ended badly:\n%s", name_.c_str(), log().c_str());
    std::abort();  // its fault is a failed test, whatever the test has seen
  }
  LineProgram(const LineProgram&) = delete;
  LineProgram& operator=(const LineProgram&) = delete;

  std::string log() const { return Files::read(logFile_).value_or(""); }

  // Throws when the answer isn't "ok".
  Json command(const Json& command) {
    auto line = command.dump() + "\n";
    if (write(commands_, line.data(), line.size()) != static_cast<ssize_t>(line.size()))
      throw std::runtime_error(name_ + " has ended");
    auto answer = Json::parse(readLine()).value_or(Json());
    if (!answer["ok"].toBool(false)) throw std::runtime_error(name_ + ": " + answer.dump());
    return answer;
  }

 private:
  std::string readLine() {
    std::string line;
    for (int c; (c = fgetc(answers_)) != EOF && c != '\n';) line += static_cast<char>(c);
    return line;
  }

  std::string name_, logFile_;
  int process_ = 0, commands_ = -1;
  FILE* answers_ = nullptr;
};

}  // namespace velmora
