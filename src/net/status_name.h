#pragma once
#include <string>

namespace velmora {

// A status code of HTTP as analytics and screens know it, such as "NotFound"; one without a name in decimal.
std::string StatusName(int code);

}  // namespace velmora
