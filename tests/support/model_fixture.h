/*
 * Gives each model test a world of its own. The constructor points files, settings, texts and the
 * player's singleton at a fresh temporary home, and the destructor closes what the test has opened
 * in it.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/clock.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/settings.h"
#include "core/utils.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "storage/game_db.h"
#include "temporary_folder.h"

namespace velmora {

// The models alone: a fresh installation, nobody signed in, and a clock that stands.
struct ModelTest : testing::Test {
  static constexpr int64_t now = 1'700'000'000;

  ModelTest() {
    Files::setHome(home.path());
    Settings::use(Settings::fresh());
    Localization::textResource = [](std::string_view name) {
      return Files::read(SOURCE_DIR "/assets/" + std::string(name) + ".csv");
    };
    // The factor 1000 makes this the same moment as the server time set next, so the two clocks
    // agree.
    Clock::hold(now * 1000, "UTC");
    Utils::SetServerTime(now);
    LocalPlayer::ResetInstance();
  }
  ~ModelTest() override {
    // This body runs before home is destroyed, so the database closes while its folder still
    // exists.
    GameDB::GetInstance().CloseDb();
    CurrentGameHolder::Game = nullptr;
    LocalPlayer::ResetInstance();
    Clock::release();
    Files::setHome("");
  }

  static LocalPlayer& me() { return LocalPlayer::GetInstance(); }
  static Json parsed(std::string_view text) { return Json::parse(text).value(); }

  TemporaryFolder home;
};

}  // namespace velmora
