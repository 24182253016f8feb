#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>

namespace velmora::server {

// How often somebody may guess at a password or a code, or have one sent: a few times at once, and then the
// more slowly the longer it goes on, but never not at all.
class Guesses {
 public:
  bool allowed(const std::string& whose) const;
  void wrong(const std::string& whose);

 private:
  // For each of the two paces: when all guesses will have been made up for.
  std::map<std::string, std::array<int64_t, 2>> until_;
};

}  // namespace velmora::server
