/*
 * Checks that a list of many entries keeps rows only for what is seen and that those rows stay in
 * place while others change. LongList uses rows of one height; Feed lets each cell set its own,
 * which the list learns only when a row is filled. A cell is told an index and looks up the rest
 * itself, so the data must be changed before the list hears of it.
 */
#include "engine/controls/recycling_list.h"

#include "controls_fixture.h"

namespace velmora {
namespace {

struct NumberedCell : Component, ListCell {
  int index = -1;
  void ScrollCellIndex(int i) override {
    // Rows 1 to 3 keep an index of -1, while row 5 must still be filled.
    if (i > 0 && i < 4) throw std::runtime_error("on purpose");
    index = i;
  }
};

struct LongList : Controls {};

TEST_F(LongList, HasRowsOnlyForWhatIsSeen) {
  Node& view = box(root, "list", {}, {600, 600});
  Node& content = view.add("content");
  content.setAnchors({0, 1}, {1, 1});
  content.setPivot({0.5f, 1});
  content.setPosition({});
  Node cell("cell");
  cell.setSizeDelta({600, 100});
  cell.add<NumberedCell>();
  auto& list = view.add<RecyclingList>();
  list.content = content;
  list.cell = cell;
  list.totalCount = 10000;
  player.step();
  EXPECT_LE(content.childCount(), 8u);
  EXPECT_EQ(content.child(5)->get<NumberedCell>()->index, 5);  // a row that fails costs no other
  bool arrived = false;
  list.ScrollToCell(5000, 1e6f, [a = &arrived] { *a = true; });
  player.step(1);
  EXPECT_TRUE(arrived);
  int first = 10000;
  for (auto* row : content.allInChildren<NumberedCell>(false)) first = std::min(first, row->index);
  // A row left at -1 would pull the minimum down, so this also shows that the rows in use were
  // filled anew.
  EXPECT_EQ(first, 5000);
  EXPECT_LE(content.childCount(), 9u);
  list.totalCount = 0;
  list.RefillCells();
  EXPECT_EQ(content.childCount(), 0u);
}

// A feed whose entries are numbered, and as high as their number says.
struct Feed : Controls {
  struct Cell : Component, ListCell {
    // Shared by all cells because the list makes them from a template and hands them only an
    // index. The constructor of Feed clears it for each test.
    static inline std::vector<int> entries;
    int entry = -1;
    void ScrollCellIndex(int index) override {
      entry = entries.at(static_cast<size_t>(index));
      // Heights run from 60 to 240. Entry 999 gives 6993 % 5 = 3, so 60 + 3 * 45 = 195.
      node().setHeight(60.0f + static_cast<float>(entry * 7 % 5) * 45);
    }
  };
  Node& view = box(root, "list", {}, {600, 600});
  Node& content = view.add("content");
  Node cell{"cell"};
  RecyclingList& list = view.add<RecyclingList>();

  Feed() {
    content.setAnchors({0, 1}, {1, 1});
    content.setPivot({0.5f, 1});
    content.setPosition({});
    cell.setSizeDelta({600, 100});
    cell.add<Cell>();
    list.content = content;
    list.cell = cell;
    list.spacing = 10;
    list.ownHeights = true;
    Cell::entries.clear();
    for (int entry = 0; entry < 1000; ++entry) Cell::entries.push_back(entry);
    list.totalCount = 1000;
    list.RefillCells(1000);
  }
  // Below the view's upper edge; none when it isn't seen.
  std::optional<float> placeOf(int entry) {
    for (auto* shown : content.allInChildren<Cell>(false))
      if (shown->entry == entry) return shown->node().screenRect().y - view.screenRect().y;
    return {};
  }
  void replace(int from, std::vector<int> gone, std::vector<int> come) {
    auto& all = Cell::entries;
    all.insert(all.erase(all.begin() + from, all.begin() + from + static_cast<int>(gone.size())),
               come.begin(), come.end());
    list.ReplaceCells(from, static_cast<int>(gone.size()), static_cast<int>(come.size()));
  }
};

TEST_F(Feed, OpensWithTheLastRowAndFindsOutTheHeightsOfOthersOnTheWay) {
  player.step();
  // The last row's lower edge meets the view's: 600 - 195 = 405.
  EXPECT_EQ(placeOf(999), 600 - content.allInChildren<Cell>(false).back()->node().height());
  EXPECT_LE(content.childCount(), 12u);
  for (int steps = 0; steps < 50; ++steps) {
    std::map<int, float> seen;
    for (auto* row : content.allInChildren<Cell>(false)) seen[row->entry] = placeOf(row->entry).value();
    list.setOffset(list.offset() - 250);
    player.step();
    int stillSeen = 0;
    for (const auto& [entry, place] : seen)
      if (auto now = placeOf(entry)) {
        // Rows coming in above show their true heights only now, and the difference must not shift
        // those already seen.
        EXPECT_EQ(*now, place + 250) << entry;
        ++stillSeen;
      }
    EXPECT_GE(stillSeen, 1);
  }
}

TEST_F(Feed, WhatComesAndGoesElsewhereMovesNothing) {
  list.setOffset(list.offset() - 3000);
  player.step();
  const int seen = content.allInChildren<Cell>(false)[3]->entry;
  const float place = placeOf(seen).value();
  replace(1000, {}, {1000, 1001});
  // Checked without a step in between: the place must be right as soon as ReplaceCells() returns.
  EXPECT_EQ(placeOf(seen), place);
  replace(10, {10}, {});
  EXPECT_EQ(placeOf(seen), place);
  replace(500, {}, {2000, 2001, 2002});
  player.step(1);
  EXPECT_EQ(placeOf(seen), place);
  EXPECT_FALSE(list.atEnd());

  list.GlideToEnd(0.5f);
  player.step(1);
  EXPECT_TRUE(placeOf(1001));
  replace(1001, {}, {1002});
  list.GlideToEnd(0.3f);
  player.step(0.1);
  // atEnd() is already true 0.1 into a glide of 0.3.
  EXPECT_TRUE(list.atEnd()) << "on its way";
  player.step(1);
  EXPECT_TRUE(list.atEnd());
  EXPECT_TRUE(placeOf(1002));
}

}  // namespace
}  // namespace velmora
