#pragma once
#include <stdexcept>

namespace velmora {

// What can't be enciphered or deciphered: a damaged text, a wrong key, a missing argument.
struct CipherError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace velmora
