/*
 * Holds all preferences as one JSON object in memory and writes the whole object to a file when a
 * value changes. Reading and writing both go through store(), which loads the file when it is
 * first needed.
 */
#include "engine/preferences.h"

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"

namespace velmora::Preferences {

namespace {

struct Store {
  std::string path;
  Json values = Json::object();

  void save() const {
    try {
      Files::write(path, values.dump(1));
    } catch (const FileError& error) {
      Log::error(error.what());  // the value holds until the program ends
    }
  }
};

Store& store() {
  static Store store;
  auto path = Files::dataFolder() + "/preferences.json";
  // The path is worked out on each call, so a change of the data folder drops the values in memory
  // and loads those of the new folder.
  if (path == store.path) return store;
  // Emptied before reading: a missing or damaged file leaves an empty object.
  store = {path};
  if (auto bytes = Files::read(path)) {
    auto values = Json::parse(*bytes);
    if (values && values->isObject())
      store.values = *values;
    else
      Log::error("the preferences are damaged and start anew");
  }
  return store;
}

void change(std::string_view key, Json value) {
  Store& all = store();
  // Setting the same value again costs no write.
  if (all.values[key] == value) return;
  all.values.set(key, std::move(value));
  all.save();
}

}  // namespace

bool has(std::string_view key) { return store().values.has(key); }

void remove(std::string_view key) {
  if (!has(key)) return;
  store().values.erase(key);
  store().save();
}

int64_t getInt(std::string_view key, int64_t fallback) { return store().values[key].toInt64(fallback); }
void setInt(std::string_view key, int64_t value) { change(key, value); }
std::string getText(std::string_view key, std::string_view fallback) {
  return store().values[key].toText(fallback);
}
void setText(std::string_view key, std::string_view value) { change(key, value); }

}  // namespace velmora::Preferences
