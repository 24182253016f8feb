#pragma once
#include <algorithm>
#include <string>

#include "engine/controls/input.h"
#include "engine/graphic.h"
#include "engine/scene_file.h"
#include "engine/stage.h"

namespace velmora {

// What a phone would show over the game, such as its share sheet: it lies above everything, outlives the
// scenes and has the back key to itself.
class SystemWindow : public Component, public Typed {
 public:
  template <class T>
  static T& open(const std::string& templateName) {
    Node& node = instantiate(templateName, Stage::get().root());
    Stage::get().keep(node);
    raise(node);
    Input::focus(&node.need<T>());
    return node.need<T>();
  }

  // Above the one from which it was opened.
  static void raise(Node& window) {
    auto& canvas = window.need<Canvas>();
    for (auto* other : Stage::get().root().allInChildren<SystemWindow>())
      if (&other->node() != &window)
        canvas.setOrder(std::max(canvas.order(), other->node().need<Canvas>().order() + 1));
  }

  virtual void Close() { node().destroy(); }
  virtual void back() { Close(); }  // the key

  void typed(std::string_view) override {}
  bool key(Key key) override {
    if (key == Key::Back) back();
    return true;
  }
  // A touch elsewhere must not give the keys back to the game; only a window above this one may take them.
  void focusLost() override {
    if (alive() && !dynamic_cast<SystemWindow*>(Input::focused())) Input::focus(this);
  }
  void destroyed() override {
    for (auto* below : Stage::get().root().allInChildren<SystemWindow>())
      if (below != this && below->alive()) Input::focus(below);
  }
};

}  // namespace velmora
