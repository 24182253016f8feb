#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "core/json.h"

namespace velmora {

struct SettingsError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Everything that differs between installations: hosts, ports, links, keys, certificates, switches. One JSON
// file with one flat object, such as {"mqtt.port": 64529}; what the file leaves out has the default of the
// table in settings.cpp.
namespace Settings {

std::string
defaultPath();  // the environment variable VELMORA_SETTINGS, else settings.json in the data folder
// Throws SettingsError, with a text for the user, when the file is missing, can't be read or lacks a value
// that has no default.
void load(const std::string& path = defaultPath());
Json read(const std::string& path);  // what the file says, if there is one; it may lack anything
void use(Json values);               // instead of a file

// A text that stands for an unknown name throws SettingsError, and so does a value that is nowhere given.
const Json& get(std::string_view name);
std::string text(std::string_view name);
int number(std::string_view name);
bool flag(std::string_view name);
// A web address of the table's "links": those that begin with "/" lie on the site "links.site".
std::string link(std::string_view name);

// For whoever sets up an installation: every setting with its default, and fresh random keys. The hosts are
// still empty.
Json fresh();
void save(const std::string& path, const Json& values);  // readable by the owner alone

}  // namespace Settings
}  // namespace velmora
