/*
 * Finds the program's folders and reads and writes whole files. A folder comes from setHome,
 * VELMORA_HOME, an XDG variable or HOME, in that order; the chosen home and the set of folders
 * already made share one lock. write() fills a temporary file beside the target and renames it as
 * its last step. Folder lookups and writes throw FileError, while read, exists and remove answer
 * with none or false.
 */
#include "core/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <mutex>
#include <set>

namespace velmora::Files {

namespace fs = std::filesystem;

namespace {

std::mutex lock;
fs::path home;

fs::path variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

std::string folder(const char* inHome, const char* standard, const char* inUserFolder) {
  static std::set<fs::path> made;  // asked for with every preference that is read
  std::lock_guard guard(lock);
  // With the home /v the data folder is /v/data. Without one, XDG_DATA_HOME=/x gives /x/velmora,
  // and failing that it is .local/share/velmora under HOME. A variable that is set but empty
  // counts as unset.
  fs::path path = home.empty() ? variable("VELMORA_HOME") : home;
  if (!path.empty())
    path /= inHome;
  else if (path = variable(standard); !path.empty())
    path /= "velmora";
  else
    path = variable("HOME") / inUserFolder / "velmora";
  if (made.contains(path)) return path.string();
  std::error_code error;
  fs::create_directories(path, error);
  if (error)
    throw FileError("can't make the folder " + path.string() + ": " + error.message() +
                    "; VELMORA_HOME can name another place");
  // Noted after success alone, so that a failed attempt is repeated at the next call.
  made.insert(path);
  return path.string();
}

[[noreturn]] void fail(const fs::path& path, int error) {
  throw FileError("can't write " + path.string() + ": " + std::strerror(error));
}

}  // namespace

std::string dataFolder() { return folder("data", "XDG_DATA_HOME", ".local/share"); }
std::string cacheFolder() { return folder("cache", "XDG_CACHE_HOME", ".cache"); }
std::string configFolder() { return folder("config", "XDG_CONFIG_HOME", ".config"); }

void setHome(const fs::path& folder) {
  std::lock_guard guard(lock);
  home = folder;
}

std::optional<std::string> read(const fs::path& path) {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return {};
  std::ifstream file(path, std::ios::binary);
  if (!file) return {};
  std::string bytes{std::istreambuf_iterator<char>(file), {}};
  if (file.bad()) return {};
  return bytes;
}

std::optional<std::string> readIfThere(const fs::path& path) {
  auto bytes = read(path);
  if (!bytes && Files::exists(path))
    throw FileError(path.string() +
                    " can't be read. After a start with sudo it belongs to root; chown gives it back.");
  return bytes;
}

void write(const fs::path& path, std::string_view bytes, Access access) {
  static std::atomic<int> count;
  std::error_code unmade;
  if (path.has_parent_path()) fs::create_directories(path.parent_path(), unmade);
  if (unmade) fail(path, unmade.value());
  fs::path aside = path;
  // Process id and counter keep writers of the same target apart, in other processes and other
  // threads. The file must lie in the target's folder, as rename can't cross file systems.
  aside += "." + std::to_string(getpid()) + "-" + std::to_string(++count) + ".part";

  int file =
      open(aside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, access == Access::Private ? 0600 : 0644);
  if (file < 0) fail(path, errno);
  int error = 0;
  while (!error && !bytes.empty()) {
    // The system may take just a part of the bytes; the loop then goes on with the rest, and an
    // interrupted call is repeated.
    auto written = ::write(file, bytes.data(), bytes.size());
    if (written > 0)
      bytes.remove_prefix(static_cast<size_t>(written));
    else if (errno != EINTR)
      error = errno ? errno : EIO;
  }
  // Has to come before the rename, or the new name could reach the disk ahead of the content.
  if (access == Access::Private && !error && fdatasync(file)) error = errno;
  // Closed after a failure too, but the first error is the one that is reported.
  if (close(file) && !error) error = errno;
  if (!error && rename(aside.c_str(), path.c_str())) error = errno;
  if (error) {
    unlink(aside.c_str());
    fail(path, error);
  }
}

bool exists(const fs::path& path) {
  std::error_code error;
  return fs::exists(path, error);
}

bool remove(const fs::path& path) {
  std::error_code error;
  fs::remove(path, error);
  // The result of fs::remove is false for a missing file as well, so the error code decides.
  return !error;
}

}  // namespace velmora::Files
