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

  Node& anchored(float x, float offset) {
    Node& node = root.add("node");
    node.setAnchors({x, 0.5f}, {x, 0.5f});
    node.setPivot({x, 0.5f});
    node.setPosition({offset, 7});
    return node;
  }
};

TEST_F(Mirroring, TurnsPartsOverInLeftToRightLanguagesOnly) {
  Node &right = anchored(1, -40), &left = anchored(0, 25), &middle = anchored(0.5f, 10),
       &title = anchored(1, -30);
  title.add<Label>().changeStyle([](TextStyle& s) { s.horizontal = TextStyle::Horizontal::Right; });
  const std::vector<Node*> parts{&right, &left, &middle};
  auto places = [&] {
    std::vector<float> all;
    for (Node* node : {&right, &left, &middle, &title}) all.push_back(node->localPosition().x);
    return all;
  };
  const auto before = places();
  Localization::MirrorLayoutForLtr(&title, parts);
  Localization::currentLanguage = Language::Eng;
  Localization::MirrorLayoutForLtr(&title, parts, true);
  EXPECT_EQ(places(), before);
  Localization::MirrorLayoutForLtr(&title, parts);
  for (size_t i = 0; i < before.size(); ++i) EXPECT_EQ(places()[i], -before[i]) << i;
  EXPECT_EQ(title.need<Label>().style().horizontal, TextStyle::Horizontal::Left);
  EXPECT_EQ(right.position().y, 7);
  EXPECT_EQ(right.pivot().x, 1);
}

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
