#pragma once
#include <map>
#include <vector>

#include "engine/controls/scroll_view.h"

namespace velmora {

// A row of a recycling list. It is filled anew each time that it comes into view, and keeps nothing of its
// former entry.
class ListCell {
 public:
  virtual ~ListCell() = default;
  virtual void ScrollCellIndex(int index) = 0;
};

// A list of any length that has rows only for what is seen. Rows are copies of one template; each of their
// components that is a ListCell is told its index.
//
// All are equally high, unless the list says ownHeights: then each gives itself a height when it is filled.
// Until it has been seen it counts as high as the template. What is in view stays in its place whatever turns
// out about the rows above, and who is at the end stays there.
class RecyclingList : public ScrollView {
 public:
  Ref<Node> cell;  // the template
  float spacing = 0;
  bool ownHeights = false;
  int totalCount = 0;  // change it, then refill or refresh

  void RefillCells(int from = 0);  // makes all rows anew, the given one at the top
  void RefreshCells();             // fills the rows in view again
  void ClearCells();               // no rows at all
  // Some rows have come in the place of others, or between them. The others stay where they are.
  void ReplaceCells(int from, int removed, int added);
  // Glides there and tells when it has arrived. Outside the list, or without speed, it does nothing.
  void ScrollToCell(int index, float speed, Action done = {});
  void GlideToEnd(float seconds);
  bool atEnd() const;                // or on its way there
  float normalizedPosition() const;  // 0 with row 0 at the top, 1 at the end
  void setNormalizedPosition(float position);

  void started() override;
  void update() override;
  static void describe(Describe& t);

 protected:
  void moved() override;

 private:
  float pitch() const;  // from one row to the next, by the template
  float top(int index) const;
  int rowAt(float y) const;
  bool endInView() const { return offset() > range() - 1; }
  void fit();
  Ref<Node> takeRow();
  void fill(int index, Node& row, int firstKnown);
  void place();
  void tell(Node& row, int index);

  std::map<int, Ref<Node>> rows_;
  std::vector<Ref<Node>> spare_;
  std::vector<float> pitches_;  // of each row, when they have heights of their own
  int goal_ = -1;               // the number of rows: the end
  float glide_ = 0;             // units a second
  float secondsLeft_ = 0;       // to the end
  Action arrived_;
};

}  // namespace velmora
