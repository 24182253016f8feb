#include "content/picture_files.h"

#include <filesystem>

#include "core/files.h"
#include "engine/preferences.h"

namespace velmora::Utils {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kScheme = "https://";

// Host and path, also of what is such a path already; empty without a path behind the host, since the
// program's own files lie beside the hosts' folders.
std::string placeOf(std::string_view url, const std::string& folder) {
  if (url.starts_with(folder + "/")) url.remove_prefix(folder.size() + 1);
  if (url.ends_with('/')) url.remove_suffix(1);
  std::string place(url);
  for (size_t at; (at = place.find(kScheme)) != std::string::npos;) place.erase(at, kScheme.size());

  const fs::path path(place);
  if (path.is_absolute() || !path.has_parent_path() || place.find('\0') != std::string::npos) return {};
  for (const fs::path& step : path)
    if (step == "." || step == "..") return {};
  return place;
}

std::string inFolder(const std::string& folder, std::string_view url) {
  const std::string place = placeOf(url, folder);
  return place.empty() ? place : folder + "/" + place;
}

// A path that was written down earlier may only name a picture of the program's own.
bool isOwnPicture(const fs::path& path) {
  const fs::path ending = path.extension();
  if (ending != ".png" && ending != ".jpg") return false;
  const fs::path within = path.lexically_normal().lexically_relative(Files::dataFolder());
  return !within.empty() && *within.begin() != "..";
}

}  // namespace

std::string GetCachePath(std::string_view url) { return inFolder(Files::dataFolder(), url); }
std::string GetTemporaryPath(std::string_view url) { return inFolder(Files::cacheFolder(), url); }

void DeleteCachedFile(std::string_view url) {
  std::error_code none;
  for (const std::string& path : {GetTemporaryPath(url), GetCachePath(url)})
    if (fs::is_regular_file(path, none)) return void(Files::remove(path));
}

void UpdateCachedUrl(const std::string& newUrl, std::string_view key, bool force) {
  const std::string before = Preferences::getText(key);
  if (!before.empty() && (force || before != newUrl)) {
    if (before.find(kScheme) != std::string::npos) {
      if (const std::string path = GetCachePath(before); !path.empty()) Files::remove(path);
    } else if (isOwnPicture(before)) {
      Files::remove(before);
    }
  }
  Preferences::setText(key, newUrl);
}

bool IsDirectory(const std::string& path) {
  std::error_code error;
  return fs::is_directory(path, error);
}

}  // namespace velmora::Utils
