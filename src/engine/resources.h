#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The files that come with the program, by name: "localisation", "LocalData/Avatar",
// "Images/currency/bankCoin". Neither letter case nor the file's ending matters, and no name leads out of the
// resource folders.
namespace velmora::Resources {

enum class Kind {
  Text,      // assets/*.csv, .json, .txt
  Picture,   // .png, .jpg
  Sound,     // assets/sounds
  Template,  // assets/templates, by their bare names: each feature keeps its own in a folder
  Scene,     // assets/scenes
};

std::filesystem::path find(Kind kind, std::string_view name);  // empty when there is none
std::optional<std::string> read(Kind kind, std::string_view name);
std::vector<std::string> names(Kind kind);  // in alphabetical order, in lower case and without endings

// The folders to look in, the first one first. Without this call: the program's own assets and those beside
// it.
void setFolders(std::vector<std::filesystem::path> folders);

}  // namespace velmora::Resources
