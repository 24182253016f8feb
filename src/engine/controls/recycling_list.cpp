/*
 * Keeps nodes for the rows in view and hands those that leave it to the ones that come in.
 * ScrollView::update calls moved when the offset or range changes; moved finds the visible
 * indices, takes or clones rows, fills and places them. With ownHeights, fill measures a row and
 * corrects pitches_, the content's height and the offset together. pitches_ then needs totalCount
 * entries before top or rowAt uses it, which fit sees to.
 */
#include "engine/controls/recycling_list.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/wall.h"

namespace velmora {

static const Registered<RecyclingList> listType("RecyclingList");

float RecyclingList::pitch() const { return cell->sizeDelta().y + spacing; }

float RecyclingList::top(int index) const {
  if (!ownHeights) return static_cast<float>(index) * pitch();
  return std::accumulate(pitches_.begin(), pitches_.begin() + index, 0.0f);
}

// Rows of 100, 150 and 100 give 1 for y = 249 and 2 for y = 250. The result may lie outside the
// list, so moved limits it.
int RecyclingList::rowAt(float y) const {
  if (!ownHeights) return static_cast<int>(std::floor(y / pitch()));
  int index = 0;
  for (float bottom = 0; index < totalCount && (bottom += pitches_[static_cast<size_t>(index)]) <= y;)
    ++index;
  return index;
}

void RecyclingList::started() {
  if (rows_.empty() && totalCount > 0) RefillCells();
}

void RecyclingList::fit() {
  if (ownHeights) pitches_.resize(static_cast<size_t>(totalCount), pitch());
  // No spacing follows the last row: 10 rows of 100 with 10 between them make 1090.
  content->setSizeDelta({content->sizeDelta().x, std::max(0.0f, top(totalCount) - spacing)});
}

void RecyclingList::tell(Node& row, int index) {
  for (auto* component : row.components())
    if (auto* filled = dynamic_cast<ListCell*>(component))
      Wall::around("row " + std::to_string(index), component, [&] { filled->ScrollCellIndex(index); });
}

// What has been seen stays in its place: a row grows upwards when it begins above the view or lies above the
// known ones. Who is at the end stays there.
void RecyclingList::fill(int index, Node& row, int firstKnown) {
  // Taken before anything changes, since fit alters the range that both depend on.
  const float beyondEnd = offset() - range();
  const bool ended = endInView();
  tell(row, index);
  if (!ownHeights) return;
  float& known = pitches_[static_cast<size_t>(index)];
  const float grown = row.height() + spacing - known;
  if (grown == 0) return;
  // A row counted as 110 that turns out as 160 adds 50 to the offset when it grows upwards, so
  // what lies below it doesn't move on the screen.
  const bool upwards = index < firstKnown || top(index) < offset();
  known += grown;
  fit();
  if (ended)
    setOffset(range() + beyondEnd);
  else if (upwards)
    setOffset(offset() + grown);
}

void RecyclingList::RefillCells(int from) {
  ClearCells();
  pitches_.clear();
  fit();
  // Rows near the end can't reach the top: with a range of 590, a top of 990 gives 590.
  setOffset(std::clamp(top(std::clamp(from, 0, totalCount)), 0.0f, range()));
  moved();
}

void RecyclingList::RefreshCells() {
  fit();
  moved();
  // A copy, since a cell that is told its index may change the list.
  auto now = rows_;
  for (auto& [index, row] : now)
    if (row) fill(index, *row, 0);
  if (ownHeights) moved();
}

void RecyclingList::ReplaceCells(int from, int removed, int added) {
  // totalCount must still be the old number here, as shift is added to it below. With from 2,
  // removed 1 and added 3, row 1 stays and row 5 becomes 7.
  const int after = from + removed, shift = added - removed;
  auto stays = [&](const auto& row) { return row.first < from || row.first >= after; };
  auto moves = [&](int index) { return index < from ? index : index + shift; };
  // One staying row, if possible the first that begins at or below the view's top, keeps its
  // distance from that top.
  auto kept =
      std::ranges::find_if(rows_, [&](const auto& row) { return stays(row) && top(row.first) >= offset(); });
  if (kept == rows_.end()) kept = std::ranges::find_if(rows_, stays);
  const int keptIndex = kept == rows_.end() ? -1 : kept->first;
  const float seenAt = keptIndex < 0 ? 0 : top(keptIndex) - offset();

  std::map<int, Ref<Node>> staying;
  for (auto& row : rows_) {
    if (stays(row))
      staying[moves(row.first)] = row.second;
    else if (row.second)
      row.second->destroy();  // a finger may be on it, and means no other
  }
  rows_ = std::move(staying);
  if (ownHeights) {
    const auto at = pitches_.erase(pitches_.begin() + from, pitches_.begin() + after);
    pitches_.insert(at, static_cast<size_t>(added), pitch());
  }
  totalCount += shift;
  fit();
  if (keptIndex >= 0) setOffset(top(moves(keptIndex)) - seenAt);
  moved();
}

// Spare rows go too, so that later ones are copies of the current template.
void RecyclingList::ClearCells() {
  goal_ = -1;
  stop();
  for (auto& [index, row] : rows_)
    if (row) row->destroy();
  for (auto& row : spare_)
    if (row) row->destroy();
  rows_.clear();
  spare_.clear();
}

Ref<Node> RecyclingList::takeRow() {
  Ref<Node> row;
  if (spare_.empty()) return content->add(cell->clone());
  row = spare_.back();
  spare_.pop_back();
  return row;
}

// Rows that left the view are given to those that come into it. Their heights may bring others into view.
void RecyclingList::moved() {
  if (!cell || !content) return;
  for (bool complete = false; !complete;) {
    // With ownHeights each filled row can shift these limits, so they are worked out again until a
    // round fills none.
    const int first = std::max(0, rowAt(offset()));
    const int last = std::min(totalCount - 1, rowAt(offset() + node().height()));
    for (auto at = rows_.begin(); at != rows_.end();) {
      if (at->first >= first && at->first <= last && at->second) {
        ++at;
        continue;
      }
      if (at->second) spare_.push_back(at->second);
      at = rows_.erase(at);
    }
    complete = true;
    const int firstKnown = rows_.empty() ? 0 : rows_.begin()->first;
    for (int index = first; index <= last; ++index) {
      if (rows_.contains(index)) continue;
      const Ref<Node> row = takeRow();
      if (!row) continue;
      rows_[index] = row;
      row->setActive(true);
      fill(index, *row, firstKnown);
      complete = !ownHeights;
    }
  }
  // Waits until the heights are settled. Spare rows are hidden only after this, so one that is
  // used again isn't switched off and on.
  place();
  for (auto& row : spare_)
    if (row) row->setActive(false);
}

void RecyclingList::place() {
  for (auto& [index, row] : rows_) {
    if (!row) continue;
    row->setAnchors({row->anchorMin().x, 1}, {row->anchorMax().x, 1});
    // Row 2 with a pitch of 110, a height of 100 and a centred pivot comes to -220 - 50 = -270.
    row->setY(-top(index) - row->height() * (1 - row->pivot().y));
  }
}

// A drag or a later goal drops this one without calling its done.
void RecyclingList::ScrollToCell(int index, float speed, Action done) {
  if (index < 0 || index >= totalCount || speed <= 0) return;
  goal_ = index;
  glide_ = speed;
  arrived_ = std::move(done);
  stop();
}

void RecyclingList::GlideToEnd(float seconds) {
  goal_ = totalCount;
  secondsLeft_ = seconds;
  arrived_ = {};
  stop();
}

bool RecyclingList::atEnd() const { return goal_ >= totalCount || endInView(); }

void RecyclingList::update() {
  if (held()) goal_ = -1;
  if (goal_ >= 0 && content) {
    const float to = std::min(top(std::min(goal_, totalCount)), range()), way = to - offset();
    const auto frame = static_cast<float>(Clock::frame());
    if (goal_ >= totalCount) {  // rows on the way may turn out higher than they counted
      // With 600 to go and 0.5 seconds left the speed is 1200; once less than a frame is left, the
      // step covers the rest.
      glide_ = std::abs(way) / std::max(frame, secondsLeft_);
      secondsLeft_ -= frame;
    }
    const float step = glide_ * frame;
    setOffset(std::abs(way) <= step ? to : offset() + std::copysign(step, way));
    if (std::abs(way) <= step) {
      // Cleared before the call, so that done may start another glide.
      goal_ = -1;
      std::exchange(arrived_, {})();
    }
  }
  // Comes last, so that it sees the new offset and calls moved in the same frame.
  ScrollView::update();
}

float RecyclingList::normalizedPosition() const {
  const float most = range();
  return most > 0 ? std::clamp(offset() / most, 0.0f, 1.0f) : 0;
}

void RecyclingList::setNormalizedPosition(float position) {
  goal_ = -1;
  setOffset(position * range());
}

void RecyclingList::describe(Describe& t) {
  ScrollView::describe(t);
  t.members<&RecyclingList::cell, &RecyclingList::spacing, &RecyclingList::ownHeights,
            &RecyclingList::totalCount>();
}

}  // namespace velmora
