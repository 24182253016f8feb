/*
 * Gives the tests of controls a root that fills its parent, a simulated player and builders for
 * boxes, buttons and fields. The builders rest on box, whose Image lets a node catch touches, and
 * the buttons made here share one click counter.
 */
#pragma once
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/image.h"
#include "engine/player.h"
#include "stage_fixture.h"

namespace velmora {

// A stage for controls, and somebody who touches them.
struct Controls : StageTest {
  Player player{0.25f};
  int clicks = 0;

  Controls() {
    root.setAnchors({0, 0}, {1, 1});
    root.setSizeDelta({0, 0});
  }
  // Positions count upwards from the parent's middle, touches downwards from the top: {0, -100} on
  // the root is touched at {540, 1060}.
  Node& box(Node& parent, const char* name, Vec2 at, Vec2 size) {
    Node& made = parent.add(name);
    made.setPosition(at);
    made.setSizeDelta(size);
    made.add<Image>();
    return made;
  }
  Button& button(const char* name, Vec2 at) {
    auto& made = box(root, name, at, {200, 100}).add<Button>();
    made.click.add([count = &clicks] { ++*count; });
    return made;
  }
  InputField& field(Node& parent, Vec2 at = {}) {
    Node& made = box(parent, "field", at, {400, 100});
    auto& field = made.add<InputField>();
    field.label = &made.add("label").add<Label>();
    return field;
  }
};

}  // namespace velmora
