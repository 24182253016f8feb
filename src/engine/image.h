#pragma once
#include <optional>
#include <string>

#include "engine/drawing/painter.h"
#include "engine/graphic.h"

namespace velmora {

// The name of a picture among the resources. In a scene file one that doesn't exist is an error.
struct Picture {
  std::string name;
  bool operator==(const Picture&) const = default;
};

template <class T>
struct Reader;
template <>
struct Reader<Picture> {
  static Picture read(std::string_view name);
};

// A picture, tinted by its colour. Without one it is a plain rectangle of that colour, unless
// `hideWhenEmpty`. Pictures that assets/borders.txt lists are stretched between their borders.
class Image : public Graphic {
 public:
  bool hideWhenEmpty = false;
  bool keepShape = false;  // as large as fits into the node without distortion

  Picture picture() const { return picture_; }
  void setPicture(Picture picture);  // none when there is no such picture
  void setPicture(std::string_view name) { setPicture(Picture{std::string(name)}); }
  void setTexture(TextureRef texture);  // one that was loaded or downloaded
  const TextureRef& texture() const { return texture_; }

  Fill::Kind fillKind() const { return fill_.kind; }
  void setFillKind(Fill::Kind kind);
  Fill::Side fillFrom() const { return fill_.from; }
  void setFillFrom(Fill::Side side);
  float fill() const { return fill_.share; }  // 0 to 1
  void setFill(float share);
  void setClockwise(bool clockwise);
  bool clockwise() const { return fill_.clockwise; }

  void paint(Painter& painter, const Rect& box) const override;
  static void describe(Describe& t);

 private:
  template <class Part>
  void changeFill(Part Fill::*part, Part value);
  void takeTexture(TextureRef texture) { texture_ = std::move(texture); }

  Picture picture_;
  TextureRef texture_;
  Borders borders_;
  Fill fill_;
};

}  // namespace velmora
