#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/json.h"

namespace velmora {

// Files of one JSON object. What fails is logged and read as none or false.
namespace FileHelper {
std::optional<Json> ReadJson(const std::string& path);  // objects only
bool WriteJson(const std::string& path, const Json& object);
bool DeleteFile(const std::string& path);  // true when the file is gone, also when there was none
}  // namespace FileHelper

// The content catalogues, each a file in the data folder that has the name of its type, such as
// "AvatarDataModel".
namespace FileBytesIO {
std::string GetPath(const std::string& name);
void SaveModel(const std::string& name, const Json& model);  // throws FileError
std::optional<Json> LoadModel(const std::string& name);      // a damaged catalogue counts as missing
}  // namespace FileBytesIO

}  // namespace velmora
