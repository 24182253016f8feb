#include "ui/mirroring.h"
#include "core/localization.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/scene_file.h"
#include "engine/stage_fixture.h"

namespace velmora {
namespace {

struct Mirroring : StageTest {
  ~Mirroring() override { Localization::currentLanguage = Language::Ar; }
};

// The whole of a template, also when a copy of the copy is made; what keeps its sides isn't touched.
TEST_F(Mirroring, TurnsAWholeTemplateOverOnce) {
  Localization::currentLanguage = Language::Eng;
  Node& screen = root.add("screen");
  screen.add<MirrorForLtr>();
  screen.setActive(false);
  Node& switches = instantiate("toggle_switch", screen);
  Node& tabs = instantiate("tabs", screen);
  screen.setActive(true);
  for (Node* each : {&tabs, &screen.add(tabs.clone())}) {
    Node& row = *each->child("Row");
    EXPECT_LT(row.child("First Tab")->worldPosition().x, row.child("Third Tab")->worldPosition().x);
  }
  EXPECT_LT(switches.child("Left")->worldPosition().x, switches.child("Right")->worldPosition().x);
}

}  // namespace
}  // namespace velmora
