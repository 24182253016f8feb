/*
 * Fills the bubble, sets the arrow on its edge and then places the whole beside the node it
 * explains. CreateGuide chooses the arrow's anchor and turn; PlaceBeside comes after it, as it
 * shifts the arrow from where it stands. Both work out right-to-left values first and mirror them
 * for languages read from left to right.
 */
#include "ui/guide_view.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/stage.h"

namespace velmora {
namespace {

const Registered<GuideView> type("GuideView");

// On the bubble, in the order of ArrowDirection.
constexpr Vec2 kArrowAnchors[] = {{0.86f, 1}, {0.5f, 1}, {0.14f, 1}, {1, 0.75f}, {1, 0.5f}, {1, 0.25f},
                                  {0.86f, 0}, {0.5f, 0}, {0.14f, 0}, {0, 0.75f}, {0, 0.5f}, {0, 0.25f}};

void show(Label& label, const std::string& text) {
  label.setText(text);
  label.node().setActive(!text.empty());
}

}  // namespace

void GuideView::SetTitle(const std::string& text) { show(*guideTitle, text); }
void GuideView::SetMessage(const std::string& text) { show(*guideMessage, text); }

void GuideView::CreateGuide(const std::string& title, const std::string& message,
                            ArrowDirection arrowDirection) {
  SetTitle(title);
  SetMessage(message);
  const int at = static_cast<int>(arrowDirection);
  Vec2 anchor = kArrowAnchors[at];
  // Three directions share a side, so at / 3 is the side: 4 gives 360 - 90 = 270. Mirrored that is
  // -270, the same as the 90 of direction 10 opposite.
  float turn = static_cast<float>(360 - at / 3 * 90);
  if (Localization::IsLeftToRight()) {
    anchor.x = 1 - anchor.x;
    turn = -turn;
  }
  arrow->setTurn(turn);
  arrow->setAnchors(anchor, anchor);
}

void GuideView::PlaceBeside(GuideDirection direction) {
  // The bubble has to hang below the node it explains, as sizes and pivot are taken from the
  // parent.
  const Node& lit = *node().parent();
  const Vec2 target = lit.size(), bubble = guideBkg->size();
  Vec2 place;
  switch (direction) {
    case GuideDirection::Up:
      // Places count from the target's middle to the middle of the bubble's top edge. With a
      // target 100 high and a bubble 60 high, Up gives 50 + 60 = 110 and Down gives -50.
      place = {0, target.y / 2 + bubble.y};
      break;
    case GuideDirection::Right:
      place = {(target.x + bubble.x) / 2, target.y / 2};
      break;
    case GuideDirection::Down:
      place = {0, -target.y / 2};
      break;
    case GuideDirection::Left:
      place = {-(target.x + bubble.x) / 2, target.y / 2};
      break;
  }
  if (Localization::IsLeftToRight()) place.x = -place.x;
  // Added after the mirroring, since it depends on the parent's pivot and not on the reading
  // direction.
  const Vec2 middle{(0.5f - lit.pivot().x) * target.x, (0.5f - lit.pivot().y) * target.y};
  node().setLocalPosition(place + middle);
  const Rect seen = guideBkg->screenRect();
  // Positive moves right: 20 beyond the left edge gives 20, 30 beyond the right edge gives -30.
  const float overlap = std::max(-seen.x, 0.0f) - std::max(seen.right() - kScreen.x, 0.0f);
  // A long list can end far below the screen. Then it stands on the list.
  const float below = std::max(seen.bottom() - kScreen.y, 0.0f), above = std::max(-seen.y, 0.0f);
  node().setPosition(node().position() + Vec2{overlap, below - above});
  // The arrow moves along with the bubble, so the shift is taken back. At the sides that would
  // pull it off its edge.
  if (direction == GuideDirection::Up || direction == GuideDirection::Down)
    arrow->setX(arrow->position().x - overlap);
}

void GuideView::describe(Describe& t) {
  using G = GuideView;
  t.members<&G::guideBkg, &G::arrow, &G::guideTitle, &G::guideMessage>();
}

}  // namespace velmora
