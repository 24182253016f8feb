#include "support/every_screen/every_screen.h"

#include <cstdlib>

#include "support/every_screen/screen_check.h"

using namespace velmora;

namespace {

struct Screens : EveryScreen, testing::WithParamInterface<const char*> {
  Screens() : EveryScreen(GetParam()) {}
};

}  // namespace

// With VELMORA_SCREENS set it also leaves a picture of each: pictures/screens in the build folder, under the
// same names in each language.
TEST_P(Screens, OpenAndShowTheirTextsWhole) {
  ScreenCheck check;
  walk([&](const std::string& name) {
    check.look(name);
    if (!std::getenv("VELMORA_SCREENS")) return;
    char number[8];
    std::snprintf(number, sizeof number, "%03d_", count());
    picture(std::string("screens/") + GetParam() + "/" + number + name);
  });
  EXPECT_EQ(check.neverSeen(), "menu_button web_view_toolbar ") << "no popup has a menu now";
}

INSTANTIATE_TEST_SUITE_P(Languages, Screens, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return std::string(language.param); });
