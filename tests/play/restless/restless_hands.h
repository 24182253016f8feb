/*
 * Picks a random action, carries it out through the simulated player and returns a description for
 * the history. within() finds the controls that can really be reached, touch() chooses among them
 * or goes back, drags, taps or types, and a count per button and screen steers it towards what has
 * been tried less. Nodes found are good only until the next action, which may remove them.
 */
#pragma once
#include <algorithm>
#include <map>

#include "core/clock.h"
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/graphic.h"
#include "engine/player.h"
#include "random_numbers.h"
#include "ui/scene_navigator.h"

namespace velmora {

// Touch whatever there is, without looking and without waiting. They like what they have touched the least.
class RestlessHands {
 public:
  explicit RestlessHands(Player& player) : player_(player) {}

  std::mt19937 random = randomNumbers();
  size_t below(size_t limit) { return std::uniform_int_distribution<size_t>(0, limit - 1)(random); }
  bool oneIn(size_t chances) { return below(chances) == 0; }
  template <class Many>
  const auto& anyOf(const Many& all) {
    return all[below(std::size(all))];
  }

  // Controls that a finger would reach.
  template <class Control = Touchable>
  static std::vector<Node*> within() {
    std::vector<Node*> all;
    for (auto* control : Stage::get().root().allInChildren<Control>(false)) {
      Node& node = dynamic_cast<Component&>(*control).node();
      const Rect place = node.screenRect();
      // A control counts if a touch at its centre lands on it or on something inside it. One that
      // is covered by a popup, or whose centre belongs to another control, is left out.
      const Graphic* hit = Scenery::hit({place.x + place.width / 2, place.y + place.height / 2});
      // Two controls on one node follow each other in the search, so looking at the last entry is
      // enough to list the node once.
      if (hit && controlOf(hit->node()) == &node && (all.empty() || all.back() != &node))
        all.push_back(&node);
    }
    return all;
  }
  static const Node* controlOf(const Node& touched) {
    const Node* at = &touched;
    while (at && !at->get<Touchable>()) at = at->parent();
    return at;
  }

  // What they have done. `letter` is the last one that the player has got.
  std::string touch(const std::string& letter) {
    // Of 20 draws, one each goes back, drags and taps blindly, and five type if there is a field.
    // Everything else, including those five without a field, presses a button.
    const size_t way = below(20);
    const auto buttons = within(), fields = within<InputField>();
    if (way == 0) return player_.back(), "back";
    if (way == 1) return player_.drag(anywhere(), anywhere()), "drag";
    if (way == 2) return player_.tapAt(anywhere()), "tap";
    if (way < 8 && !fields.empty()) return type(*anyOf(fields), letter);
    if (buttons.empty()) return player_.step(0.5), "wait";
    Node& button = leastTouched(buttons);
    // Put together before the tap, which may change the screen or destroy the button.
    const std::string name = button.name + " on " + SceneNavigator::GetCurrentStateName();
    ++touched_[name];
    tap(button);
    return name;
  }

 private:
  void tap(const Node& control) {
    const Rect place = control.screenRect();
    player_.tapAt({place.x + place.width / 2, place.y + place.height / 2});
  }
  // Whole positions on a screen of 1080 by 1920, from 0 up to one less.
  Vec2 anywhere() { return {static_cast<float>(below(1080)), static_cast<float>(below(1920))}; }

  Node& leastTouched(const std::vector<Node*>& buttons) {
    const std::string where = " on " + SceneNavigator::GetCurrentStateName();
    // The least touched of three draws, not of all, so that chance keeps its part. With counts of
    // 4, 0 and 2 the second is taken; a button not seen before counts as 0. The same button may be
    // drawn more than once.
    const std::array<Node*, 3> some{anyOf(buttons), anyOf(buttons), anyOf(buttons)};
    return **std::ranges::min_element(some, {}, [&](Node* button) { return touched_[button->name + where]; });
  }

  // The same word fits a name, a password and its repetition, as it must to get anywhere.
  std::string type(Node& field, const std::string& letter) {
    static const std::string words[] = {"سلمى 1",        "Salma77", "Salma77", "Salma77",
                                        "secret7",       "secret7", "secret7", "0501234567",
                                        "a@b.example",   "WELCOME", "FRIENDS", "می‌آید (Hi)",
                                        "<b>$$username", "7"};
    const std::string name = field.name;  // it may go with a tap
    tap(field);
    // The tap may have focused something else or nothing, so the focus is asked instead of the
    // node.
    auto* typed = dynamic_cast<InputField*>(Input::focused());
    if (!typed) return "a field";
    // Erasing works backwards from the cursor, so it has to stand at the end. A read-only field
    // would never become empty, and the loop must not wait for that.
    Input::key(Key::End);
    while (!typed->text().empty() && !typed->readOnly) Input::key(Key::Erase);
    // Takes the last word of the letter: "Your code is 4821" gives "4821". Without a space the
    // search fails and adding one wraps to 0, which takes the whole letter; an empty letter gives
    // no code.
    const std::string code = letter.substr(letter.find_last_of(' ') + 1);
    const std::string word = oneIn(4) && !code.empty() ? code : anyOf(words);
    Input::type(word);
    if (oneIn(3)) player_.enter();
    return "'" + word + "' into " + name;
  }

  Player& player_;
  std::map<std::string, int> touched_;
};

}  // namespace velmora
