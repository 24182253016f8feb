/*
 * Stores JSON as whole files and reads it back by way of Files. Both readers share readObject,
 * which turns a missing file, broken JSON and a value that isn't an object into none. FileHelper
 * takes paths and reports a failed write as false, while FileBytesIO takes catalogue names and
 * lets the FileError of a write reach its caller.
 */
#include "core/file_helper.h"

#include "core/files.h"
#include "core/log.h"

namespace velmora {

namespace {

bool write(const std::string& path, const Json& value) {
  try {
    Files::write(path, value.dump());
    return true;
  } catch (const FileError& error) {
    Log::error(error.what());
    return false;
  }
}

std::optional<Json> readObject(const std::string& path) {
  auto bytes = Files::read(path);
  auto value = bytes ? Json::parse(*bytes) : std::nullopt;
  return value && value->isObject() ? value : std::nullopt;
}

}  // namespace

std::optional<Json> FileHelper::ReadJson(const std::string& path) {
  auto object = readObject(path);
  if (!object) Log::error("no JSON object in " + path);
  return object;
}

bool FileHelper::WriteJson(const std::string& path, const Json& object) { return write(path, object); }

bool FileHelper::DeleteFile(const std::string& path) {
  if (Files::remove(path)) return true;
  Log::error("can't delete " + path);
  return false;
}

std::string FileBytesIO::GetPath(const std::string& name) { return Files::dataFolder() + "/" + name; }

void FileBytesIO::SaveModel(const std::string& name, const Json& model) {
  Files::write(GetPath(name), model.dump());
}

std::optional<Json> FileBytesIO::LoadModel(const std::string& name) {
  auto path = GetPath(name);
  auto model = readObject(path);
  // readObject doesn't tell why it failed, so a second look at the disk chooses the message.
  if (!model) Log::error((Files::exists(path) ? "damaged catalogue " : "file not fount in ") + path);
  return model;
}

}  // namespace velmora
