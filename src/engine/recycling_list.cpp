/*
 * Keeps nodes only for the indices in view, in rows_, and passes those that leave it through
 * spare_ to the indices that come in. moved() does this exchange; refilling and refreshing first
 * give the content its full height with fit(), then call it. A glide begun by ScrollToCell() is
 * carried on in update(), a step each frame, before the scroll view's own update.
 */
#include "engine/recycling_list.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/wall.h"

namespace velmora {

static const Registered<RecyclingList> listType("RecyclingList");

float RecyclingList::pitch() const { return cell->sizeDelta().y + spacing; }

void RecyclingList::started() {
  // A list that already has rows keeps them and its position.
  if (rows_.empty() && totalCount > 0) RefillCells();
}

// There is one gap fewer than there are rows: 3 rows of 40 with a spacing of 10 need 3 * 50 - 10 =
// 140. Without the lower bound an empty list would come out at -10.
void RecyclingList::fit() {
  content->setSizeDelta(
      {content->sizeDelta().x, std::max(0.0f, static_cast<float>(totalCount) * pitch() - spacing)});
}

void RecyclingList::tell(Node& row, int index) {
  for (auto* component : row.components())
    if (auto* filled = dynamic_cast<ListCell*>(component))
      Wall::around("row " + std::to_string(index), component, [&] { filled->ScrollCellIndex(index); });
}

void RecyclingList::RefillCells(int from) {
  ClearCells();
  fit();
  const Vec2 most = range();
  // A row near the end can't reach the top: with a pitch of 50, row 2 wants 100, but a range of 80
  // stops it there.
  setOffset({offset().x, std::clamp(static_cast<float>(from) * pitch(), 0.0f, most.y)});
  moved();
}

void RecyclingList::RefreshCells() {
  fit();
  moved();
  // Goes over a copy, because a cell may change rows_ while it is being told its index.
  auto now = rows_;
  for (auto& [index, row] : now)
    if (row) tell(*row, index);
}

void RecyclingList::ClearCells() {
  // A glide under way ends here without its action being called.
  goal_ = -1;
  stop();
  for (auto& [index, row] : rows_)
    if (row) row->destroy();
  for (auto& row : spare_)
    if (row) row->destroy();
  rows_.clear();
  spare_.clear();
}

// Rows that left the view are given to those that come into it.
void RecyclingList::moved() {
  if (!cell || !content) return;
  const float top = offset().y, bottom = top + node().height();
  // With a pitch of 50, an offset of 120 and a view 200 high, rows 2 to 6 are needed. An empty
  // list gets -1 as its last row, so nothing is made.
  const int first = std::max(0, static_cast<int>(std::floor(top / pitch())));
  const int last = std::min(totalCount - 1, static_cast<int>(std::floor(bottom / pitch())));
  for (auto at = rows_.begin(); at != rows_.end();) {
    if (at->first >= first && at->first <= last && at->second) {
      ++at;
      continue;
    }
    if (at->second) spare_.push_back(at->second);
    at = rows_.erase(at);
  }
  for (int index = first; index <= last; ++index) {
    if (rows_.contains(index)) continue;
    Ref<Node> row;
    if (!spare_.empty()) {
      row = spare_.back();
      spare_.pop_back();
    } else {
      row = content->add(cell->clone());
    }
    if (!row) continue;
    rows_[index] = row;
    // The row hangs from the content's top edge and is placed by its pivot: row 2 with pitch 50,
    // height 40 and a central pivot gets y = -100 - 20 = -120.
    const float half = row->height() * (1 - row->pivot().y);
    row->setAnchors({row->anchorMin().x, 1}, {row->anchorMax().x, 1});
    row->setY(-static_cast<float>(index) * pitch() - half);
    row->setActive(true);
    tell(*row, index);
  }
  // Hidden only now, so that a row reused above isn't switched off and on again.
  for (auto& row : spare_)
    if (row) row->setActive(false);
}

void RecyclingList::ScrollToCell(int index, float speed, Action done) {
  if (index < 0 || index >= totalCount || speed <= 0) return;
  goal_ = index;
  glide_ = speed;
  arrived_ = std::move(done);
  stop();
}

void RecyclingList::update() {
  if (goal_ >= 0 && content) {
    // The goal is held within the range, or a glide to one of the last rows would never arrive.
    const float to = std::min(static_cast<float>(goal_) * pitch(), range().y), way = to - offset().y;
    const float step = glide_ * static_cast<float>(Clock::frame());
    setOffset({offset().x, std::abs(way) <= step ? to : offset().y + std::copysign(step, way)});
    if (std::abs(way) <= step) {
      // The goal and the action are cleared before the call, so the action may start another
      // glide.
      goal_ = -1;
      std::exchange(arrived_, {})();
    }
  }
  ScrollView::update();
}

float RecyclingList::normalizedPosition() const {
  const float most = range().y;
  // A list that fits into its view has no range, and would otherwise divide by zero.
  return most > 0 ? std::clamp(offset().y / most, 0.0f, 1.0f) : 0;
}

void RecyclingList::setNormalizedPosition(float position) {
  goal_ = -1;
  setOffset({offset().x, position * range().y});
}

void RecyclingList::describe(Describe& t) {
  ScrollView::describe(t);
  t.members<&RecyclingList::cell, &RecyclingList::spacing, &RecyclingList::totalCount>();
}

}  // namespace velmora
