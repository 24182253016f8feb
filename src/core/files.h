#pragma once
#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velmora {

struct FileError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Whole files, and the folders that the program may fill.
namespace Files {

std::string dataFolder();    // what must last; made when it isn't there
std::string cacheFolder();   // what can be fetched again
std::string configFolder();  // keys, apart from what they open
// From here on all folders lie inside this one, as with the environment variable VELMORA_HOME.
void setHome(const std::filesystem::path& folder);

std::optional<std::string> read(const std::filesystem::path& path);  // none when it can't be read
// For what is made anew when it isn't there: throws FileError when it is and can't be read.
std::optional<std::string> readIfThere(const std::filesystem::path& path);
// Written beside the target and then renamed, so that a full disk or a sudden end leaves the old file whole.
// Makes the folder when needed. Only the owner can read a private file, which also waits for the disk: it
// can't be made anew, and a power cut could leave it empty. Throws FileError.
enum class Access { Normal, Private };
void write(const std::filesystem::path& path, std::string_view bytes, Access access = Access::Normal);
bool exists(const std::filesystem::path& path);
// True when the file is gone, also when there was none.
bool remove(const std::filesystem::path& path);

}  // namespace Files
}  // namespace velmora
