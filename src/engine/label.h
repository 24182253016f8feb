#pragma once
#include <string>
#include <string_view>

#include "engine/drawing/text_layout.h"
#include "engine/graphic.h"
#include "engine/layout.h"

namespace velmora {

// A key of the localisation table. In a scene file one that the table lacks is an error.
struct TextKey {
  std::string key;
};

// One of the named styles of assets/styles.txt: size, weight and colour together.
struct TextStyleName {
  std::string name;
};

// A text. It stores what was written; joining, order and digits of Arabic script are a matter of drawing. No
// markup is read, since names and messages come from other players.
class Label : public Graphic, public Measures {
 public:
  Label() { touchable = false; }

  const std::string& text() const { return text_; }
  void setText(std::string text);
  void setKey(TextKey key);  // the text of that key in the game's language
  void setKey(std::string_view key) { setKey(TextKey{std::string(key)}); }

  const TextStyle& style() const { return style_; }
  void setStyle(TextStyle style);
  void setStyle(std::string_view name);
  template <class Change>
  void changeStyle(const Change& change) {
    TextStyle next = style_;
    change(next);
    setStyle(next);
  }
  bool separateThousands() const { return separateThousands_; }
  void setSeparateThousands(bool separate);

  float preferredWidth() const override;
  float preferredHeight() const override;  // at the node's present width
  const TextLayout& layout() const;        // in the node's present rectangle

  void paint(Painter& painter, const Rect& box) const override;
  static void describe(Describe& t);

 private:
  std::string laidOut() const;
  void changed();
  void takeStyle(TextStyle style) { setStyle(style); }

  std::string text_;
  TextStyle style_;
  bool separateThousands_ = false;
  mutable TextLayout layout_;
  mutable Vec2 layoutBox_{-1, -1};  // for which it was made
};

}  // namespace velmora
