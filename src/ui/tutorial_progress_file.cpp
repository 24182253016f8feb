/*
 * Keeps which steps are done as JSON booleans; a question reads the file anew, and a change reads
 * it, alters it and writes it back whole.
 */
#include "ui/tutorial_progress_file.h"

#include "core/file_helper.h"
#include "core/files.h"
#include "core/log.h"

namespace velmora::TutorialProgressFile {
namespace {

constexpr int kSteps = 22;

std::string path() { return Files::dataFolder() + "/Tutorials.json"; }

// All steps, whatever a missing or damaged file lacks.
Json read() {
  const Json stored = Files::exists(path()) ? FileHelper::ReadJson(path()).value_or(Json()) : Json();
  Json all = Json::object();
  for (int i = 0; i < kSteps; ++i) all.set(std::to_string(i), stored[std::to_string(i)].toBool(false));
  return all;
}

}  // namespace

bool Passed(const std::string& id) { return read()[id].toBool(false); }

void Set(const std::string& id, bool passed) {
  Json all = read();
  // read() supplies the ids "0" to "21" and no others, so an id outside them is logged and not
  // written.
  if (!all.has(id)) return Log::warning("invalid tutorial " + id);
  all.set(id, passed);
  FileHelper::WriteJson(path(), all);
}

void SetAll(bool passed) {
  Json all = read();
  for (int i = 0; i < kSteps; ++i) all.set(std::to_string(i), passed);
  FileHelper::WriteJson(path(), all);
}

}  // namespace velmora::TutorialProgressFile
