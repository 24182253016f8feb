/*
 * Shows a text in a style and tells the layout how much room it would like. Changes of text, style
 * or thousands separators end in changed(), which voids the cached layout and reports to Layout
 * and Stage. The layout is built again when layout() is next called, or when the node's size
 * differs from the one it was made for. Preferred sizes don't use that cache but are measured at
 * each call.
 */
#include "engine/label.h"

#include <map>

#include "core/localization.h"
#include "core/text/display_text.h"
#include "engine/describe.h"
#include "engine/drawing/painter.h"
#include "engine/resources.h"
#include "engine/stage.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<TextStyle::Horizontal>[] = {"left", "center", "right"};
template <>
inline constexpr std::string_view enumNames<TextStyle::Vertical>[] = {"top", "middle", "bottom"};

template <>
struct Reader<TextKey> {
  static TextKey read(std::string_view key) {
    if (!Localization::HasText(key)) throw SceneError("there is no text '" + std::string(key) + "'");
    return {std::string(key)};
  }
};

namespace {

struct NamedStyle {
  float size = 40;
  bool bold = false;
  Color color;
  float smallest = 0;  // shrinks to this before it is cut; 0: it doesn't shrink
};

// Each line of the file: name, size, regular or bold, colour by its name, smallest size.
const std::map<std::string, NamedStyle, std::less<>>& namedStyles() {
  // Read once, at the first call. A weight other than "bold" counts as regular, an unreadable
  // colour becomes the default one, and a name that occurs twice keeps its last line. Names are
  // case-sensitive here.
  static const auto all = [] {
    std::map<std::string, NamedStyle, std::less<>> read;
    const std::string text = Resources::read(Resources::Kind::Text, "styles").value_or("");
    auto parts = words(text);
    for (size_t i = 0; i + 4 < parts.size(); i += 5)
      read[std::string(parts[i])] = {readNumber(parts[i + 1]), parts[i + 2] == "bold",
                                     Color::read(parts[i + 3]).value_or(Color()), readNumber(parts[i + 4])};
    return read;
  }();
  return all;
}

}  // namespace

template <>
struct Reader<TextStyleName> {
  static TextStyleName read(std::string_view name) {
    if (!namedStyles().contains(name)) throw SceneError("there is no text style '" + std::string(name) + "'");
    return {std::string(name)};
  }
};

static const Registered<Label> labelType("Label");

void Label::changed() {
  // Marks the cached layout as outdated, since layout() compares this with the node's size.
  layoutBox_ = {-1, -1};
  if (node().parent()) Layout::changed(node());
  Stage::changed();
}

void Label::setText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  changed();
}

// The key isn't kept, so after a change of language it has to be set again.
void Label::setKey(TextKey key) { setText(Localization::GetText(key.key)); }

void Label::setStyle(TextStyle style) {
  if (style == style_) return;
  style_ = style;
  changed();
}

void Label::setStyle(std::string_view name) {
  auto found = namedStyles().find(name);
  // An unknown name leaves the label as it is; in a scene file the Reader has already thrown by
  // then.
  if (found == namedStyles().end()) return;
  const NamedStyle& named = found->second;
  setColor(named.color);
  // Edits a copy of the style, so the four fields cause at most one changed(). Alignment, wrapping
  // and the rest stay. Size 40 with smallest 24 may shrink from 40 to 24; with smallest 0 bestFit
  // is off.
  changeStyle([&](TextStyle& s) {
    s.size = s.maxSize = named.size;
    s.bold = named.bold;
    s.bestFit = named.smallest > 0;
    s.minSize = named.smallest;
  });
}

void Label::setSeparateThousands(bool separate) {
  separateThousands_ = separate;
  changed();
}

// The separators go into what is measured and drawn, while text() still returns what was set.
std::string Label::laidOut() const {
  return separateThousands_ ? DisplayText::SeparateThousands(text_) : text_;
}

float Label::preferredWidth() const { return TextLayout::preferredSize(laidOut(), style_).x; }
// Depends on the width through wrapping, so the width has to be settled first.
float Label::preferredHeight() const {
  return TextLayout::preferredSize(laidOut(), style_, node().width()).y;
}

const TextLayout& Label::layout() const {
  const Vec2 box = node().size();
  if (layoutBox_ != box) {
    layoutBox_ = box;
    layout_ = TextLayout(laidOut(), style_, box);
  }
  return layout_;
}

void Label::paint(Painter& painter, const Rect& box) const {
  if (!text_.empty()) painter.text(layout(), {box.x, box.y}, shownColor());
}

void Label::describe(Describe& t) {
  using L = Label;
  // Makes an attribute that changes one field of the style. The member pointer is captured by
  // value because the parameter ends with this call.
  auto part = [&]<class Value>(const char* name, Value TextStyle::*member) {
    t.attribute<Value>(name, [member](Label& label, Value value) {
      label.changeStyle([&](TextStyle& style) { style.*member = value; });
    });
  };
  t.attribute<TextStyleName>("style", [](Label& label, TextStyleName name) { label.setStyle(name.name); });
  t.attribute<TextKey>("key", [](Label& label, TextKey key) { label.setKey(key); });
  t.attribute<float>("size", [](Label& label, float size) {
    // Both sizes move together, so that bestFit has the new size as its upper limit.
    label.changeStyle([&](TextStyle& style) { style.size = style.maxSize = size; });
  });
  part("bold", &TextStyle::bold);
  part("align", &TextStyle::horizontal);
  part("valign", &TextStyle::vertical);
  part("lineSpacing", &TextStyle::lineSpacing);
  part("wrap", &TextStyle::wrap);
  part("truncate", &TextStyle::truncate);
  part("bestFit", &TextStyle::bestFit);
  t.attribute<float>("minSize", [](Label& label, float size) {  // for texts that shrink before they are cut
    label.changeStyle([&](TextStyle& style) {
      // Giving a smallest size turns shrinking on; if bestFit is set as well, whichever is applied
      // last wins.
      style.bestFit = true;
      style.minSize = size;
    });
  });
  part("preserveNumbers", &TextStyle::preserveNumbers);
  t.property<&L::text, &L::setText>()
      .copiedOnly<&L::style, &L::takeStyle>()
      .property<&L::separateThousands, &L::setSeparateThousands>();
  Graphic::describe(t);
}

}  // namespace velmora
