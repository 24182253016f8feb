/*
 * Examines the screen that lies open for faults a player would see, and keeps account of which
 * templates have turned up. look() is called once per screen: it sends each visible label to
 * lookAt(), expects every list to be at rest, and strikes the templates it recognises from
 * unseen_. Faults are reported without ending the test. told_ and unseen_ last over all screens,
 * so neverSeen() means something only after the final look.
 */
#include "support/every_screen/screen_check.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/localization.h"
#include "engine/controls/scroll_view.h"
#include "engine/resources.h"
#include "engine/scene_file.h"
#include "engine/stage.h"

namespace velmora {
namespace {

// Compared with the letter size after scaling, as it appears on the screen.
constexpr float kReadable = 21.5f;

// Where a finger or a list can bring it into view.
bool canBeScrolled(const Node& node) { return node.inParents<ScrollView>(); }

// Fading multiplies on the way up: a label at 0.5 in a group at 0.5 counts as 0.25.
float alphaOf(const Label& label) {
  float alpha = label.alpha();
  for (const Node* at = &label.node(); at; at = at->parent())
    if (const auto* group = at->get<FadeGroup>()) alpha *= group->alpha();
  return alpha;
}

// Of the letters, on the screen.
Rect placeOf(const Label& label) {
  const Node& node = label.node();
  const Rect box = node.localRect();
  // Starts at the right edge so that the leftmost line wins. The height is centred in the box:
  // letters 40 high in a box of 100 begin 30 below its top.
  Rect letters{box.right(), 0, 0, label.layout().height()};
  for (const auto& line : label.layout().lines()) letters.x = std::min(letters.x, box.x + line.position.x);
  letters.y = box.y + (box.height - letters.height) / 2;
  letters.width = label.layout().width();
  return node.toScreen().around(letters);
}

// Whoever places a template may add to it, and names its parts.
bool resembles(const Node& node, const Node& tree, int levels) {
  // Compares exact component types; extra components and children of the node don't matter, but
  // the template's children must come first and in the same order. With two levels, grandchildren
  // are still compared, and below them only the number of children.
  const auto has = [&](const auto& part) {
    return std::ranges::any_of(node.ownedComponents(),
                               [&](const auto& own) { return &own->type() == &part->type(); });
  };
  if (!std::ranges::all_of(tree.ownedComponents(), has) || node.childCount() < tree.childCount())
    return false;
  for (size_t i = 0; levels > 0 && i < tree.childCount(); ++i)
    if (!resembles(*node.child(i), *tree.child(i), levels - 1)) return false;
  return true;
}

}  // namespace

ScreenCheck::ScreenCheck() {
  for (const auto& name : Resources::names(Resources::Kind::Template)) {
    unseen_.emplace_back(name, SceneFile::make(name));
  }
  SceneFile::forgetShared();  // the game's language isn't known yet
}

void ScreenCheck::look(const std::string& screen) {
  for (const auto* label : Stage::get().root().allInChildren<Label>(false))
    if (!label->text().empty() && alphaOf(*label) > 0.01f) lookAt(*label, screen);
  for (const auto* list : Stage::get().root().allInChildren<ScrollView>(false))
    EXPECT_FALSE(list->runs()) << screen << ": '" << list->node().name << "' never rests, so no tap counts";
  findTemplates(Stage::get().root());
}

void ScreenCheck::lookAt(const Label& label, const std::string& screen) {
  const Node& node = label.node();
  const auto& layout = label.layout();
  const Rect seen = placeOf(label);
  // Text laid out 200 wide but seen 100 wide has scale 0.5, so size 40 counts as 20 and is too
  // small. Without any width the scale is 1, which avoids a division by zero.
  const float scale = layout.width() > 0 ? seen.width / layout.width() : 1;
  const auto tell = [&](const std::string& fault) {
    // Each kind of fault is told once per text, whatever the screen or the numbers. Eight letters
    // are just enough to tell "is too w", "is too h" and "is too s" apart.
    if (told_.insert(label.text() + fault.substr(0, 8)).second)
      ADD_FAILURE() << screen << ": '" << label.text() << "' of '" << node.name << "' in '"
                    << (node.parent() ? node.parent()->name : "") << "' " << fault;
  };
  const auto number = [](float value) { return std::to_string(static_cast<int>(value)); };

  if (layout.width() > node.width() + 1)
    tell("is too wide: " + number(layout.width()) + " in " + number(node.width()));
  if (layout.height() > node.height() + layout.size() / 3)
    tell("is too high: " + number(layout.height()) + " in " + number(node.height()));
  if (layout.size() * scale < kReadable) tell("is too small: " + number(layout.size() * scale));
  if (label.style().truncate) {
    // Lays the text out again without cutting; if that takes more lines than are shown, some of it
    // is missing.
    TextStyle whole = label.style();
    whole.truncate = false;
    if (TextLayout(label.text(), whole, node.size()).lines().size() > layout.lines().size()) tell("is cut");
  }
  const bool elsewhere = !seen.overlaps({0, 0, kScreen.x, kScreen.y});  // such as the next page of a slider
  // A label wholly outside is left alone, and so is one in a list; only one that is partly on the
  // screen can be said to leave it.
  if (!elsewhere && !canBeScrolled(node) &&
      (seen.x < -1 || seen.right() > kScreen.x + 1 || seen.y < -1 || seen.bottom() > kScreen.y + 1))
    tell("leaves the screen");
  // An underscore alone proves nothing, as a player may have typed it; it counts only when the
  // whole text is a known key.
  if (label.text().find("$$") != std::string::npos ||
      (label.text().find('_') != std::string::npos && Localization::HasText(label.text())))
    tell("is a key");
}

void ScreenCheck::findTemplates(const Node& node) {
  // A hidden node ends the search of its branch; the root is exempt because it has no parent.
  if (!node.shown() && node.parent()) return;
  // One node may strike off several templates, if they are alike down to this depth.
  std::erase_if(unseen_, [&](const auto& one) { return resembles(node, *one.second, 2); });
  for (const auto& child : node.owned()) findTemplates(*child);
}

std::string ScreenCheck::neverSeen() const {
  std::string names;
  for (const auto& one : unseen_) names += one.first + " ";
  return names;
}

}  // namespace velmora
