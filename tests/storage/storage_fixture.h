#pragma once
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/localization.h"
#include "temporary_folder.h"

namespace velmora {

// An empty data folder for each test.
struct StorageTest : testing::Test {
  StorageTest() {
    Files::setHome(folder.path());
    Localization::textResource = [](std::string_view name) {
      return Files::read(SOURCE_DIR "/assets/" + std::string(name) + ".csv");
    };
  }
  ~StorageTest() override { Files::setHome(""); }

  static std::string file(const std::string& name) { return Files::dataFolder() + "/" + name; }
  // Overwrites the middle of a file, as a failing disk would.
  static void damage(const std::string& name) {
    auto bytes = Files::read(file(name)).value();
    for (size_t i = bytes.size() / 4; i < bytes.size() * 3 / 4; ++i) bytes[i] = static_cast<char>(i * 31);
    Files::write(file(name), bytes);
  }

  TemporaryFolder folder;
};

}  // namespace velmora
