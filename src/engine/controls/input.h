#pragma once
#include <string_view>

#include "engine/component.h"
#include "engine/drawing/transform.h"

namespace velmora {

struct Touch {
  Vec2 at;               // on the screen, from its top left, y down
  Vec2 moved;            // since the last event of this touch
  bool dragged = false;  // it has moved further than a finger trembles
};

// What a component does when a finger touches its node or what lies on it. The nearest node above the touched
// graphic that has any such component gets the touch, with all of them.
class Touchable {
 public:
  virtual ~Touchable() = default;
  virtual void pressed(const Touch&) {}
  virtual void released(const Touch&) {}
  virtual void clicked(const Touch&) {}  // released over the node where it was pressed
};

// The same for a finger that moves. When the dragged node isn't the pressed one, the press ends without a
// click.
class Draggable {
 public:
  virtual ~Draggable() = default;
  virtual bool runs() const { return false; }  // by itself: a touch catches it, and is no tap
  virtual void stop() {}                       // by a touch, also when it only seems to stand
  virtual void dragBegan(const Touch&) {}
  virtual void dragged(const Touch&) {}
  virtual void dragEnded(const Touch&) {}
  virtual void wheeled(float /*steps*/) {}  // the mouse wheel, up is positive
};

enum class Key {
  Back,
  Return,
  Erase,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Next,
  Copy,
  Paste,
  Select,
  Shake
};

// Something that takes what is typed, such as a focused text field.
class Typed {
 public:
  virtual ~Typed() = default;
  virtual void typed(std::string_view text) = 0;
  virtual bool key(Key key) = 0;  // false: not wanted, so that it counts for the game
  virtual void focusLost() = 0;
};

// One finger and a keyboard. The window's loop and the tests' player feed it; components ask it.
namespace Input {
void press(Vec2 at);
void move(Vec2 at);
void release(Vec2 at);
void wheel(Vec2 at, float steps);
void key(Key key);
void type(std::string_view text);
void endFrame();  // what went down in this frame no longer does

// What the last tap was for has happened: a reply has come, or the player is led out of the game. Another one
// at the same place, on the same control too, was on its way before anybody could see that.
void tapDone();

bool touching();         // a finger is down
bool touchedNow();       // since the last frame, anywhere
bool wentDown(Key key);  // in this frame, and no field took it

// The control pressed last: set before its handlers run.
Node* selected();
void select(Node* node);
void focus(Component* typed);  // what is typed goes there; it must be a Typed
Component* focused();

void setEnabled(bool enabled);  // off: no element takes input
bool enabled();
}  // namespace Input

}  // namespace velmora
