#pragma once
#include <string>

namespace velmora::server {

// People look for a name by any part of it, on another keyboard than the one on which it was typed:
// blanks and half-spaces, capitals, the kind of digits and Persian or Arabic letters make no difference.
std::string hasInName(const std::string& column);   // a condition, whose value is the next one
std::string spellingsOf(const std::string& typed);  // of what somebody looks for

}  // namespace velmora::server
