/*
 * Writes each message into a new numbered file, passing over numbers already used in the folder,
 * as the count begins anew with each object.
 */
#include "server/net/outbox.h"

#include "core/files.h"

namespace velmora::server {

void Outbox::write(const std::string& to, const std::string& text) {
  std::string path;
  do {
    auto number = std::to_string(++count_);
    // 7 becomes "0007.txt", 12345 stays as it is.
    path = folder_ + "/" + std::string(number.size() < 4 ? 4 - number.size() : 0, '0') + number + ".txt";
  } while (Files::exists(path));
  Files::write(path, "To: " + to + "\n\n" + text + "\n", Files::Access::Private);
}

}  // namespace velmora::server
