#include "engine/label.h"
#include "engine/resources.h"
#include "support/template_pictures.h"

namespace velmora {
namespace {

using TextRoom = TemplatePictures;

void eachLabel(Node& node, const std::function<void(Label&)>& look) {
  if (!node.active()) return;
  if (auto* label = node.get<Label>()) look(*label);
  for (Node* child : node.children()) eachLabel(*child, look);
}

// The words of the templates neither run over their places nor shrink until nobody can read them.
TEST_P(TextRoom, EveryWordFits) {
  constexpr float kUnseen = 6, kReadable = 22;  // a line is a little higher than its letters
  for (const auto& name : Resources::names(Resources::Kind::Template)) {
    Node& made = instantiate(name, page);
    player.step();
    eachLabel(made, [&](Label& label) {
      const Vec2 room = label.node().size();
      if (room.x <= 0 || room.y <= 0 || label.text().empty()) return;  // its size comes from outside
      EXPECT_LE(label.layout().width(), room.x + kUnseen) << name << ": " << label.text();
      EXPECT_LE(label.layout().height(), room.y + kUnseen) << name << ": " << label.text();
      EXPECT_GE(label.layout().size(), kReadable) << name << ": " << label.text();
    });
    made.destroy();
    player.step();
  }
}

INSTANTIATE_TEST_SUITE_P(Languages, TextRoom, testing::Values(Language::Ar, Language::Fa, Language::Eng));

}  // namespace
}  // namespace velmora
