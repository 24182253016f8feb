/*
 * Edits UTF-8 text that a Label shows. Typed and pasted input goes through insert, which filters
 * and limits it; deletions go through erase; both, like setText, end in replace, where text_
 * changes, show redraws the label and changed is raised. at_ is a byte offset into text_ and has
 * to stand at the start of a character or at the end. An edit begins in Activate and finishes in
 * end; keyboard_ is Visible between the two.
 */
#include "engine/controls/input_field.h"

#include <SDL_clipboard.h>

#include <algorithm>

#include "core/clock.h"
#include "core/text/text.h"
#include "core/text/utf16.h"
#include "core/text/utf8.h"
#include "engine/describe.h"
#include "engine/stage.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<InputField::Content>[] = {"any", "digits", "phone", "email",
                                                                      "password"};

static const Registered<InputField> fieldType("InputField");

// text_ is UTF-8 while the limit counts UTF-16 units: an emoji of four bytes counts as two.
size_t InputField::length() const { return Utf16::length(text_); }

// Skips continuation bytes, which look like 10xxxxxx, back to the first byte of a character: in
// "aé", three bytes long, 3 leads to 1. At 0 it stays.
size_t InputField::before(size_t at) const {
  while (at > 0 && (static_cast<unsigned char>(text_[--at]) & 0xC0) == 0x80) {
  }
  return at;
}

size_t InputField::after(size_t at) const {
  if (at < text_.size()) Utf8::next(text_, at);
  return at;
}

// What a handler rewrites is what has just been typed before the cursor.
void InputField::setText(std::string text) {
  // Inside a handler of changed the distance from the end is kept: when "1234" with the cursor
  // behind the 2 becomes "1,234", two bytes stay behind it. Otherwise the cursor goes to the end.
  const size_t behind = telling_ ? text_.size() - at_ : 0;
  const size_t cursor = text.size() - std::min(behind, text.size());
  if (characterLimit > 0) text = Utf16::first(text, static_cast<size_t>(characterLimit));
  replace(std::move(text), cursor);
}

void InputField::replace(std::string text, size_t cursor) {
  // The same text raises no event and leaves cursor and selection alone.
  if (text == text_) return;
  text_ = std::move(text);
  selected_ = false;
  at_ = std::min(cursor, text_.size());
  while (at_ < text_.size() && (static_cast<unsigned char>(text_[at_]) & 0xC0) == 0x80) ++at_;
  show();
  // A handler that sets the text again finds telling_ set: its text is stored and shown, but
  // changed isn't raised a second time.
  if (std::exchange(telling_, true)) return;
  changed(text_);
  telling_ = false;
}

void InputField::Activate() {
  if (!live() || !interactable || readOnly) return;
  Input::select(&node());
  Input::focus(this);
  keyboard_ = Keyboard::Visible;
  blink_ = 0;
  moveTo(text_.size());
}

void InputField::Deactivate() { end(Keyboard::LostFocus); }
void InputField::focusLost() { end(Keyboard::LostFocus); }

void InputField::end(Keyboard how) {
  // Only a running edit can end, so ended is raised once for each, whichever reason comes first.
  if (keyboard_ != Keyboard::Visible) return;
  // Set before the focus is given up: should that lead to focusLost, the nested call returns at
  // once and this reason stays.
  keyboard_ = how;
  if (editing()) Input::focus(nullptr);
  show();
  ended(text_);
}

void InputField::enabled() {
  // Amounts are written as everywhere else, names and phone numbers as they were typed.
  if (content == Content::Digits) label->changeStyle([](TextStyle& style) { style.preserveNumbers = false; });
  show();
}

void InputField::disabled() { Deactivate(); }

void InputField::clicked(const Touch& touch) {
  if (touch.dragged || !interactable || readOnly) return;
  if (!editing()) return Activate();
  const Vec2 at = label->node().toScreen().inverse().apply(touch.at);
  const Rect box = label->node().localRect();
  // A password's label holds dots, whose offsets don't fit text_, so a tap there only drops the
  // selection.
  moveTo(content == Content::Password ? at_ : label->layout().offsetAt({at.x - box.x, at.y - box.y}));
}

bool InputField::allows(char32_t c) const {
  const bool digit = (c >= '0' && c <= '9') || (c >= 0x660 && c <= 0x669) || (c >= 0x6F0 && c <= 0x6F9);
  // Control characters are settled before the kind of content: a line break passes in every
  // multi-line field, a tab in none.
  if (c < ' ') return c == '\n' && multiLine;
  switch (content) {
    case Content::Digits:
      return digit;
    case Content::Phone:
      return digit || std::u32string_view(U"+-.() ").find(c) != std::u32string_view::npos;
    case Content::Email:
      return c > ' ' && c < 0x7F;
    default:
      return true;
  }
}

// Numbers are sent in one script, whichever keyboard types them.
char32_t InputField::kept(char32_t c) const {
  if (content != Content::Digits && content != Content::Phone) return c;
  // The higher block is tested first, as its digits also lie above 0x660: U+06F5 becomes '5'. The
  // signs allowed in phone numbers lie below both and stay.
  if (c >= 0x6F0) return c - 0x6F0 + '0';
  return c >= 0x660 ? c - 0x660 + '0' : c;
}

void InputField::insert(std::string_view text) {
  std::string fitting;
  bool gap = false;  // between pasted lines or columns, whose words must not run together
  for (size_t at = 0; at < text.size();) {
    const char32_t c = Utf8::next(text, at);
    if (!allows(c)) {
      gap = gap || c < ' ';
      continue;
    }
    // Only a refused control character leaves a gap: "ab\ncd" becomes "ab cd" in a single line,
    // but "12\n34" becomes "1234" in a field for digits, which allows no space.
    if (std::exchange(gap, false) && c > ' ' && allows(' ') && !fitting.empty() && fitting.back() != ' ')
      fitting += ' ';
    Utf8::append(fitting, kept(c));
  }
  // Input of which nothing is allowed leaves even a selection untouched.
  if (fitting.empty()) return;
  const std::string before = selected_ ? "" : text_.substr(0, at_),
                    behind = selected_ ? "" : text_.substr(at_);
  if (characterLimit > 0) {
    const auto limit = static_cast<size_t>(characterLimit);
    // A limit of 10 with 8 units present leaves room for 2. The minimum keeps the unsigned
    // difference from wrapping when the text is already longer.
    fitting = Utf16::first(fitting, limit - std::min(Utf16::length(before + behind), limit));
  }
  if (std::exchange(selected_, false)) show();  // also when the same is typed again
  replace(before + fitting + behind, before.size() + fitting.size());
}

void InputField::erase(size_t from, size_t to) {
  // Empty text is never selected, so the text does change here and replace clears selected_.
  if (selected_) from = 0, to = text_.size();
  replace(text_.substr(0, from) + text_.substr(to), from);
}

void InputField::moveTo(size_t at) {
  at_ = at;
  selected_ = false;
  show();
}

void InputField::typed(std::string_view text) {
  std::string letters(text);
  // Arabic keyboards have keys for two letters, which some desktops send as one character.
  for (const auto& [joined, both] :
       {std::pair("\uFEFB", "لا"), {"\uFEF7", "لأ"}, {"\uFEF9", "لإ"}, {"\uFEF5", "لآ"}})
    replaceAll(letters, joined, both);
  insert(letters);
  blink_ = 0;
}

// The one after it that a finger could reach.
InputField* InputField::next() const {
  auto fields = Stage::get().root().allInChildren<InputField>(false);
  // With this field in front, the search runs through those after it and then around to those
  // before it.
  std::ranges::rotate(fields, std::ranges::find(fields, this));
  const auto reachable = [this](const InputField* field) {
    const Rect box = field->node().screenRect();
    // A field counts when its middle is hit itself; one that is covered there by something else is
    // passed over.
    const Graphic* hit = Scenery::hit({box.x + box.width / 2, box.y + box.height / 2});
    return field != this && field->interactable && !field->readOnly && hit &&
           hit->node().inParents<InputField>() == field;
  };
  const auto found = std::ranges::find_if(fields, reachable);
  return found == fields.end() ? nullptr : *found;
}

bool InputField::key(Key key) {
  blink_ = 0;
  switch (key) {
    case Key::Return:
      if (multiLine)
        insert("\n");
      else
        end(Keyboard::Done);
      return true;
    case Key::Back:
      end(Keyboard::Canceled);
      return true;
    case Key::Erase:
      erase(before(at_), at_);
      return true;
    case Key::Delete:
      erase(at_, after(at_));
      return true;
    // In a paragraph that is read from the right, the left key leads onwards, also through a Latin word.
    case Key::Left:
    case Key::Right: {
      // Equal answers lead onwards: for Right in a left-to-right paragraph both are false, for
      // Left in a right-to-left one both are true.
      const bool onwards = (key == Key::Left) == label->layout().isFromTheRight(static_cast<uint32_t>(at_));
      moveTo(onwards ? after(at_) : before(at_));
      return true;
    }
    case Key::Up:
    case Key::Down: {
      if (!label->style().wrap) return false;
      const Rect now = label->layout().cursor(static_cast<uint32_t>(at_));
      // Aims at the middle of the neighbouring line: with a height of 40 and the cursor's top at
      // 80, Up looks at 60 and Down at 140.
      const float line = now.height * (key == Key::Up ? -0.5f : 1.5f);
      moveTo(label->layout().offsetAt({now.x, now.y + line}));
      return true;
    }
    case Key::Home:
      moveTo(0);
      return true;
    case Key::End:
      moveTo(text_.size());
      return true;
    case Key::Select:
      // moveTo drops any selection, so selected_ is set after it and needs another show.
      moveTo(text_.size());
      selected_ = !text_.empty();
      return show(), true;
    case Key::Next:
      if (auto* field = next()) field->Activate();
      return true;
    case Key::Copy:
      if (selected_ && content != Content::Password) SDL_SetClipboardText(text_.c_str());
      return true;
    case Key::Paste:
      if (char* pasted = SDL_GetClipboardText()) {
        insert(pasted);
        SDL_free(pasted);
      }
      return true;
    default:
      return false;
  }
}

void InputField::show() {
  if (!label) return;
  if (content == Content::Password) {
    std::string dots;
    for (size_t at = 0; at < text_.size(); Utf8::next(text_, at)) dots += "•";
    label->setText(dots);
  } else {
    label->setText(text_);
  }
  if (placeholder) placeholder->node().setActive(text_.empty());
  // at_ counts bytes of text_, not of the dots, so a password's cursor stands behind the last dot.
  const auto offset = static_cast<uint32_t>(content == Content::Password ? label->text().size() : at_);
  // Comes before the cursor is placed, since it may change the label's width.
  follow(offset);
  if (!cursor) return;
  cursor->setActive(editing());
  if (!editing()) return;
  const Rect place = label->layout().cursor(offset), box = label->node().localRect();
  cursor->setParent(label->node());
  cursor->setAnchors({0, 1}, {0, 1});
  cursor->setPivot({0.5f, 1});
  cursor->setSizeDelta({4, place.height});
  cursor->setPosition({label->style().wrap ? std::clamp(place.x, 0.0f, box.width) : place.x, -place.y});
  if (auto* ink = cursor->get<Graphic>()) ink->setAlpha(selected_ ? 0.3f : 1);
  if (!selected_) return;
  const Rect all = selection();
  cursor->setSizeDelta({all.width, all.height});
  cursor->setPosition({all.x + all.width / 2, -all.y});
}

// The cursor lies over all of it, like a marker.
Rect InputField::selection() const {
  const TextLayout& text = label->layout();
  const Rect first = text.cursor(0), last = text.cursor(static_cast<uint32_t>(label->text().size()));
  // Lines may begin at different places, depending on their alignment; the marker starts at the
  // outermost.
  const auto leftmost = std::ranges::min(text.lines(), {}, [](const auto& line) { return line.position.x; });
  return {leftmost.position.x, first.y, text.width(), last.y + last.height - first.y};
}

// A line that is wider than the field moves along under the cursor. Its label becomes as wide as the line,
// since one that lies outside the field isn't drawn.
void InputField::follow(uint32_t offset) {
  Node& line = label->node();
  // The width without what the last call added, so that repeated calls don't widen the label
  // further.
  const float room = line.width() - grown_;
  const bool moves = editing() && !label->style().wrap && label->layout().width() > room;
  const float grown = moves ? std::ceil(label->layout().width() - room) : 0;
  line.setWidth(room + grown);
  float moved = 0;
  if (moves) {
    const float at = label->layout().cursor(offset).x;
    // Moves the line no more than the cursor needs: with room 300, a text 420 wide and the cursor
    // at 400, a start of 0 becomes -100, which puts the cursor at the right edge. The outer limits
    // leave no empty space at either end.
    start_ = std::round(std::clamp(std::clamp(start_, -at, room - at), -grown, 0.0f));
    // Widening pushes the left edge out by the pivot's share of grown; adding that share puts the
    // edge at start_.
    moved = start_ + grown * line.pivot().x;
  } else {
    start_ = 0;
  }
  // Takes back the former shift, so the label returns to its own position when the edit ends.
  line.setX(line.position().x + moved - moved_);
  grown_ = grown;
  moved_ = moved;
}

void InputField::update() {
  if (!editing() || !cursor) return;
  blink_ += Clock::frame();
  // Shown for the first 0.6 of each second; keys and typing restart the count, so the cursor is
  // visible right after them.
  cursor->setActive(selected_ || std::fmod(blink_, 1.0) < 0.6);
}

void InputField::describe(Describe& t) {
  using I = InputField;
  t.members<&I::label, &I::content, &I::characterLimit, &I::multiLine, &I::readOnly, &I::interactable>()
      .optional<&I::placeholder, &I::cursor>()
      .events<&I::changed, &I::ended>()
      .property<&I::text, &I::setText>();
}

}  // namespace velmora
