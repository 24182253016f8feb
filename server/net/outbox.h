#pragma once
#include <string>

namespace velmora::server {

// Letters and text messages to players, as one file each: there is nobody here who would carry them further.
class Outbox {
 public:
  explicit Outbox(std::string folder) : folder_(std::move(folder)) {}
  void write(const std::string& to, const std::string& text);

 private:
  std::string folder_;
  int count_ = 0;
};

}  // namespace velmora::server
