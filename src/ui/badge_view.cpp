/*
 * Writes a count into the label and switches the badge's own node on, or off for a count of 0.
 */
#include "ui/badge_view.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<BadgeView> type("BadgeView");

void BadgeView::ShowBadge(int value) {
  if (value == 0) return HideBadge();
  count->setText(FormatCount(value));
  node().setActive(true);
}

void BadgeView::HideBadge() { node().setActive(false); }

std::string BadgeView::FormatCount(int value) const {
  // With a limit of 100, 99 is written as "99" and 100 as "+99".
  return value < BADGE_TEXT_LIMIT ? std::to_string(value) : "+99";
}

void BadgeView::describe(Describe& t) { t.members<&BadgeView::count, &BadgeView::BADGE_TEXT_LIMIT>(); }

}  // namespace velmora
