/*
 * Gives each test a home folder of its own, known server and broker names, and texts read from the
 * program's resources. All of it is in place before a derived fixture's constructor runs.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/localization.h"
#include "core/settings.h"
#include "engine/resources.h"
#include "temporary_folder.h"

namespace velmora {

// A fresh installation with the program's own texts, whose servers are named after their regions.
struct Installation : testing::Test {
  Installation() {
    Files::setHome(folder.path());
    Json values = Settings::fresh();
    values.set("server.mena", "https://mena:5443");
    values.set("server.europe", "https://europe:5443");
    values.set("server.iran", "https://iran:5443");
    values.set("server.tests", Json::object({{"lab", "http://127.0.0.1:8081"}}));
    values.set("mqtt.international", "broker");
    values.set("mqtt.regional", "regional-broker");
    Settings::use(values);
    Localization::textResource = [](std::string_view name) {
      return Resources::read(Resources::Kind::Text, name);
    };
  }
  // The home is moved away here because the folder, a member, is destroyed only after this body.
  ~Installation() override { Files::setHome(""); }

  TemporaryFolder folder;
};

}  // namespace velmora
