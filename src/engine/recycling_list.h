#pragma once
#include <map>

#include "engine/scroll_view.h"

namespace velmora {

// A row of a recycling list. It is filled anew each time that it comes into view, and keeps nothing of its
// former entry.
class ListCell {
 public:
  virtual ~ListCell() = default;
  virtual void ScrollCellIndex(int index) = 0;
};

// A list of any length that has rows only for what is seen. Rows are copies of one template, all equally
// high; each of their components that is a ListCell is told its index.
class RecyclingList : public ScrollView {
 public:
  Ref<Node> cell;  // the template
  float spacing = 0;
  int totalCount = 0;  // change it, then refill or refresh

  void RefillCells(int from = 0);  // makes all rows anew, the given one at the top
  void RefreshCells();             // fills the rows in view again
  void ClearCells();               // no rows at all
  // Glides there and tells when it has arrived. Outside the list, or without speed, it does nothing.
  void ScrollToCell(int index, float speed, Action done = {});
  float normalizedPosition() const;  // 0 with row 0 at the top, 1 at the end
  void setNormalizedPosition(float position);

  void started() override;
  void update() override;
  static void describe(Describe& t);

 protected:
  void moved() override;

 private:
  float pitch() const;  // from one row to the next
  void fit();
  void tell(Node& row, int index);

  std::map<int, Ref<Node>> rows_;
  std::vector<Ref<Node>> spare_;
  int goal_ = -1;
  float glide_ = 0;  // units a second
  Action arrived_;
};

}  // namespace velmora
