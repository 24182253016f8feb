#include "engine/wall.h"

#include "core/log.h"

namespace velmora::Wall {

void report(const std::string& where, const char* what) {
  Log::write(LogKind::Exception, where + ": " + what);
}

}  // namespace velmora::Wall
