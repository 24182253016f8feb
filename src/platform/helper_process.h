#pragma once
#include <functional>
#include <string>
#include <thread>

#include "core/json.h"

namespace velmora {

// A program of the game's own that takes orders and tells events, one JSON object a line. It ends with this
// object, and has none of the game's files and connections.
class HelperProcess {
 public:
  // `heard` runs on a thread of its own; it gets an empty value when the program has ended by itself.
  HelperProcess(const std::string& program, std::function<void(const Json&)> heard);
  ~HelperProcess();
  HelperProcess(const HelperProcess&) = delete;
  HelperProcess& operator=(const HelperProcess&) = delete;

  void send(const Json& order);  // nothing happens when it has ended

 private:
  void listen(const std::function<void(const Json&)>& heard);

  int process_ = 0;
  int socket_ = -1;
  std::thread listener_;
};

}  // namespace velmora
