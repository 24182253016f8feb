/*
 * Follows a settings file from the fresh values through saving to loading and reading. Loading
 * must explain what is missing, unreadable or of the wrong kind; after it, the static getters
 * answer from the file, or from built-in values for what the file leaves out. Fresh settings bring
 * their own random keys.
 */
#include "core/settings.h"

#include <gtest/gtest.h>

#include "core/files.h"
#include "temporary_folder.h"

using namespace velmora;

namespace {

// Gives an empty text when loading succeeds, so a search for words in the message fails then as
// well.
std::string messageOf(const std::string& path) {
  try {
    Settings::load(path);
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST(Settings, SayWhatIsMissing) {
  TemporaryFolder folder;
  auto path = folder / "settings.json";
  EXPECT_NE(messageOf(path).find("velmora-server"), std::string::npos);
  Files::write(path, "[1]");
  EXPECT_NE(messageOf(path).find("JSON"), std::string::npos);
  std::filesystem::remove(path);
  // A folder at this path is there but can't be read as a file, which must not be reported as
  // missing settings.
  std::filesystem::create_directory(path);
  EXPECT_NE(messageOf(path).find("can't be read"), std::string::npos) << "a server would write over them";
  std::filesystem::remove(path);

  auto values = Settings::fresh();
  values.set("server.mena", "https://localhost:5443");
  Settings::save(path, values);
  auto message = messageOf(path);
  EXPECT_NE(message.find("mqtt.international"), std::string::npos);
  EXPECT_EQ(message.find("server.mena"), std::string::npos);
  // The message names settings but must not show the value of a key.
  EXPECT_EQ(message.find(values["cipher.keyPart"].toText()), std::string::npos);

  const std::pair<const char*, Json> wrong[] = {{"mqtt.port", "soon"},
                                                {"recordMode", Json::object()},
                                                {"language", Json::array({"ar"})},
                                                {"server.tests", "none"},
                                                {"attribution.events", "none"}};
  for (const auto& [name, value] : wrong) {
    Settings::save(path, Json(values).set(name, value));
    // The hosts are still missing from these files, and that must not hide the value of the wrong
    // kind.
    EXPECT_NE(messageOf(path).find(name), std::string::npos);
  }
}

TEST(Settings, TheFileHoldsOnlyWhatDiffers) {
  TemporaryFolder folder;
  auto path = folder / "settings.json";
  auto values = Settings::fresh();
  // Once these five are set, loading no longer throws.
  for (auto host : {"server.mena", "server.europe", "server.iran", "mqtt.international", "mqtt.regional"})
    values.set(host, "localhost");
  // Left out of the file, the port comes from the built-in values below.
  values.erase("mqtt.port");
  values.set("links.site", "http://localhost:1");
  values.set("links.start", "https://elsewhere.example/");
  Settings::save(path, values);
  // The file holds keys, so only its owner may read and write it.
  EXPECT_EQ(std::filesystem::status(path).permissions() & std::filesystem::perms(0777),
            std::filesystem::perms(0600));

  Settings::load(path);
  EXPECT_EQ(Settings::text("cipher.keyPart"), values["cipher.keyPart"].toText());
  EXPECT_EQ(Settings::number("mqtt.port"), 64529);
  EXPECT_FALSE(Settings::flag("recordMode"));
  // A link without an entry of its own is the site's address, a slash and its name; an entry of
  // its own, like "start" below, takes precedence.
  EXPECT_EQ(Settings::link("community"), "http://localhost:1/community");
  EXPECT_EQ(Settings::link("start"), "https://elsewhere.example/");
  // Names are case-sensitive, and an unknown one throws instead of giving an empty text.
  EXPECT_THROW(Settings::text("cipher.keypart"), SettingsError);
}

TEST(Settings, EachInstallationHasItsOwnKeys) {
  auto one = Settings::fresh(), other = Settings::fresh();
  EXPECT_EQ(one["cipher.keyPart"].toText().size(), 10u);
  EXPECT_EQ(one["storage.gameKey"].toText().size(), 16u);
  EXPECT_NE(one["cipher.keyPart"], other["cipher.keyPart"]);
}
