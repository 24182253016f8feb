/*
 * Finds asset files by kind and name through an index that is built at first use, from
 * ASSETS_FOLDER and then from the assets folder beside the program. The index stores names in
 * lower case and without their ending, and lookups bring a name into the same form. setFolders()
 * replaces its whole content.
 */
#include "engine/resources.h"

#include <SDL_filesystem.h>

#include <algorithm>
#include <map>

#include "core/files.h"
#include "core/log.h"
#include "core/text/text.h"

namespace velmora {
namespace {

namespace fs = std::filesystem;
using Resources::Kind;

// Every file there is, so that a name can only ever lead to one of them.
struct Index {
  std::map<Kind, std::map<std::string, fs::path>> files;

  void add(const fs::path& folder);
  void add(const std::string& name, const fs::path& file);
};

void Index::add(const fs::path& folder) {
  std::error_code error;
  // With error codes, a folder that is missing or can't be read leads to a warning below instead
  // of an exception.
  for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
    if (at->is_regular_file(error))
      add(lowerCase(at->path().lexically_relative(folder).generic_string()), at->path());
  if (error) Log::warning("Resources: " + folder.string() + ": " + error.message());
}

void Index::add(const std::string& name, const fs::path& file) {
  static const struct {
    Kind kind;
    std::string_view folder;
    std::vector<std::string_view> endings;
  } rules[] = {
      {Kind::Sound, "sounds/", {".ogg", ".wav"}},  {Kind::Template, "templates/", {".xml"}},
      {Kind::Scene, "scenes/", {".xml"}},          {Kind::Picture, "", {".png", ".jpg", ".jpeg"}},
      {Kind::Text, "", {".csv", ".json", ".txt"}},
  };
  const size_t dot = name.rfind('.');
  if (dot == std::string::npos) return;
  // The first rule that fits both folder and ending takes the file; a file that fits none is left
  // out.
  for (const auto& rule : rules)
    if (name.starts_with(rule.folder) && std::ranges::count(rule.endings, name.substr(dot))) {
      // Templates go by their bare file name, other kinds keep their subfolders:
      // "templates/shop/row.xml" becomes "row", but "scenes/shop/main.xml" becomes "shop/main".
      const size_t start = rule.kind == Kind::Template ? name.rfind('/') + 1 : rule.folder.size();
      // emplace keeps an existing entry, so when two folders have the same name, the folder added
      // first wins.
      files[rule.kind].emplace(name.substr(start, dot - start), file);
      return;
    }
}

Index& index() {
  static Index instance = [] {
    Index made;
    made.add(ASSETS_FOLDER);
    if (char* beside = SDL_GetBasePath()) {
      made.add(fs::path(beside) / "assets");
      SDL_free(beside);
    }
    return made;
  }();
  return instance;
}

}  // namespace

fs::path Resources::find(Kind kind, std::string_view name) {
  const auto& files = index().files[kind];
  std::string key = lowerCase(name);
  auto found = files.find(key);
  // The full name is tried first because it may contain a dot itself, as "v1.2" for "v1.2.png".
  // Only then is an ending cut off, so "ui/background.png" finds "ui/background".
  if (found == files.end()) found = files.find(key.substr(0, key.rfind('.')));
  return found == files.end() ? fs::path() : found->second;
}

std::optional<std::string> Resources::read(Kind kind, std::string_view name) {
  const fs::path file = find(kind, name);
  return file.empty() ? std::nullopt : Files::read(file);
}

std::vector<std::string> Resources::names(Kind kind) {
  std::vector<std::string> result;
  for (const auto& [name, file] : index().files[kind]) result.push_back(name);
  return result;
}

void Resources::setFolders(std::vector<fs::path> folders) {
  // Old entries must go first, or they would win over the new folders.
  index() = {};
  for (const fs::path& folder : folders) index().add(folder);
}

}  // namespace velmora
