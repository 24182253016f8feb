/*
 * Draws a texture, or a plain rectangle when no picture is named, into the box that paint is
 * given. setPicture looks up a texture and its borders by name, while setTexture takes a texture
 * directly and clears name and borders. Both report to Stage, as do the fill setters through
 * changeFill, and paint later works from what they stored.
 */
#include "engine/image.h"

#include <algorithm>
#include <map>

#include "core/text/text.h"
#include "engine/describe.h"
#include "engine/resources.h"
#include "engine/stage.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<Fill::Kind>[] = {"linear", "radial"};
template <>
inline constexpr std::string_view enumNames<Fill::Side>[] = {"left", "top", "right", "bottom"};

Picture Reader<Picture>::read(std::string_view name) {
  if (!name.empty() && Resources::find(Resources::Kind::Picture, name).empty())
    throw SceneError("there is no picture '" + std::string(name) + "'");
  return {std::string(name)};
}

static const Registered<Image> imageType("Image");

namespace {

// The list is read once, at the first call, in groups of five words: a name and four numbers. An
// incomplete group at the end is dropped, so 12 words give two entries. Names are compared in
// lower case, and a picture that isn't listed gets default borders.
Borders bordersOf(const std::string& picture) {
  static const auto all = [] {
    std::map<std::string, Borders> read;
    const std::string text = Resources::read(Resources::Kind::Text, "borders").value_or("");
    auto parts = words(text);
    for (size_t i = 0; i + 4 < parts.size(); i += 5)
      read[lowerCase(parts[i])] = {readNumber(parts[i + 1]), readNumber(parts[i + 2]),
                                   readNumber(parts[i + 3]), readNumber(parts[i + 4])};
    return read;
  }();
  auto found = all.find(lowerCase(picture));
  return found == all.end() ? Borders{} : found->second;
}

}  // namespace

void Image::setPicture(Picture picture) {
  // An equal empty name doesn't suffice to return: after setTexture it must still clear the
  // texture.
  if (picture == picture_ && !(picture.name.empty() && texture_))
    return;  // a downloaded one has no name either
  picture_ = std::move(picture);
  texture_ = picture_.name.empty() ? nullptr : Textures::find(picture_.name);
  borders_ = bordersOf(picture_.name);
  Stage::changed();
}

void Image::setTexture(TextureRef texture) {
  picture_ = {};
  texture_ = std::move(texture);
  borders_ = {};
  Stage::changed();
}

template <class Part>
void Image::changeFill(Part Fill::*part, Part value) {
  if (fill_.*part == value) return;
  fill_.*part = value;
  Stage::changed();
}

void Image::setFillKind(Fill::Kind kind) { changeFill(&Fill::kind, kind); }
void Image::setFillFrom(Fill::Side side) { changeFill(&Fill::from, side); }
void Image::setClockwise(bool clockwise) { changeFill(&Fill::clockwise, clockwise); }
// Clamped before the comparison, so 1.5 on a full picture changes nothing.
void Image::setFill(float share) { changeFill(&Fill::share, std::clamp(share, 0.0f, 1.0f)); }

void Image::paint(Painter& painter, const Rect& box) const {
  if (!texture_) {
    // A named picture without a texture draws nothing, not even the rectangle.
    if (!hideWhenEmpty && picture_.name.empty()) painter.rectangle(box, shownColor());
    return;
  }
  Rect where = box;
  if (keepShape) {
    const float w = static_cast<float>(texture_->width()), h = static_cast<float>(texture_->height());
    // The smaller ratio fits both sides: 200 by 100 in a box of 100 by 100 gives 0.5, so 100 by 50
    // with 25 free above and below.
    const float scale = std::min(box.width / w, box.height / h);
    where = {box.x + (box.width - w * scale) / 2, box.y + (box.height - h * scale) / 2, w * scale, h * scale};
  }
  painter.picture(texture_, where, shownColor(), borders_, fill_);
}

void Image::describe(Describe& t) {
  using I = Image;
  Graphic::describe(t);
  // The cast picks one of two overloads. takeTexture sets the texture alone, where setTexture
  // would also wipe name and borders.
  t.property<&I::picture, static_cast<void (Image::*)(Picture)>(&I::setPicture)>()
      .copiedOnly<&I::texture, &I::takeTexture>()
      .property<&I::fillKind, &I::setFillKind>()
      .property<&I::fillFrom, &I::setFillFrom>()
      .property<&I::fill, &I::setFill>()
      .property<&I::clockwise, &I::setClockwise>()
      .members<&I::hideWhenEmpty, &I::keepShape>();
}

}  // namespace velmora
