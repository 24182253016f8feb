#pragma once
#include <string>

#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/label.h"

namespace velmora {

// A place to type. Return is the keyboard's "done", Escape cancels, Tab goes on to the next field; all end
// the edit, as losing the focus does.
class InputField : public Component, public Touchable, public Typed {
 public:
  enum class Content { Any, Digits, Phone, Email, Password };
  enum class Keyboard { Hidden, Visible, Done, Canceled, LostFocus };  // how the last edit ended

  Ref<Label> label;
  Ref<Label> placeholder;  // seen while it is empty
  Ref<Node> cursor;
  Content content = Content::Any;
  int characterLimit = 0;  // in UTF-16 units; 0: none
  bool multiLine = false;
  bool readOnly = false;
  bool interactable = true;
  Event<std::string> changed;  // also when code sets the text; a handler may set it again
  Event<std::string> ended;    // of the edit

  const std::string& text() const { return text_; }
  void setText(std::string text);
  size_t length() const;  // in UTF-16 units
  void Activate();        // takes the focus
  void Deactivate();
  bool editing() const { return Input::focused() == this; }
  Keyboard keyboard() const { return keyboard_; }

  void enabled() override;
  void disabled() override;
  void update() override;
  void clicked(const Touch&) override;
  void typed(std::string_view text) override;
  bool key(Key key) override;
  void focusLost() override;
  static void describe(Describe& t);

 private:
  InputField* next() const;
  bool allows(char32_t character) const;
  char32_t kept(char32_t character) const;
  void replace(std::string text, size_t cursor);
  void insert(std::string_view text);  // in the place of a selected one
  void erase(size_t from, size_t to);
  void moveTo(size_t at);
  void end(Keyboard how);
  void show();
  Rect selection() const;
  void follow(uint32_t offset);
  size_t before(size_t at) const;
  size_t after(size_t at) const;

  std::string text_;
  size_t at_ = 0;          // the cursor's byte offset
  bool selected_ = false;  // all of the text, until the next key, letter or touch
  Keyboard keyboard_ = Keyboard::Hidden;
  double blink_ = 0;
  // Of a line that is wider than the field: where it starts, counted from the field's left edge, and how much
  // wider and further to the right its label is than before.
  float start_ = 0, grown_ = 0, moved_ = 0;
  bool telling_ = false;  // its own handler may rewrite the text meanwhile
};

}  // namespace velmora
