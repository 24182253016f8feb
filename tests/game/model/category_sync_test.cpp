/*
 * Feeds server replies with categories into the local table and reads the rows back. The table is
 * the authority for names and pictures: a round's category takes its own title only when the table
 * doesn't know it, and then asks for a synchronization. The fixture keeps the rows from before the
 * sync, so that the tests can tell changed from untouched ones.
 */
#include "model/games/category_info.h"
#include "model/games/category_sync_manager.h"
#include "storage/category_table.h"
#include "support/services_fixture.h"

namespace velmora {
namespace {

struct CategorySync : GameParts {
  // The order of these members matters: the rows are read from the table, and the three references
  // point into that copy. It needs at least three categories.
  CategoryTable table;
  const std::vector<CategoryModel> before = table.GetAllData(false);
  const CategoryModel &first = before[0], &second = before[1], &third = before[2];

  static void receive(const std::vector<Json>& categories) {
    CategorySyncManager::OnCategoriesReceived(Json::object({{"categories", Json::array(categories)}}));
  }
  // What the table says of a category: its title, picture and whether it is offered.
  std::string stored(int id) const {
    const auto found = table.GetDataById(id, true);
    return found ? found->title + "|" + found->imgUrl + (found->isActive ? "|on" : "|off") : "none";
  }
};

TEST_F(CategorySync, FollowsTheServersList) {
  const std::string picture = "https://localhost:1/a.png";
  // An empty picture address keeps the old picture, and a missing status means offered. The third
  // category isn't mentioned, which switches it off but keeps its row. New entries need an id, a
  // title and a picture, so only 9001 is added.
  receive({Json::object({{"id", first.id}, {"title", "new title"}, {"icon_url", ""}}),
           Json::object(
               {{"id", second.id}, {"title", second.title}, {"status", "DEACTIVE"}, {"icon_url", picture}}),
           Json::object({{"id", 9001}, {"title", "added"}, {"status", "DEACTIVE"}, {"icon_url", picture}}),
           Json::object({{"id", 9002}, {"title", "without a picture"}}), Json::object({{"id", 9003}}),
           Json::object({{"title", "without an id"}, {"icon_url", picture}})});
  EXPECT_EQ(stored(first.id), "new title|" + first.imgUrl + "|on");
  EXPECT_EQ(stored(second.id), second.title + "|" + picture + "|off");
  EXPECT_EQ(stored(third.id), third.title + "|" + third.imgUrl + "|off");
  EXPECT_EQ(stored(9001), "added|" + picture + "|off");
  EXPECT_EQ(stored(9002), "none");
  EXPECT_EQ(table.GetAllData(false).size(), before.size() + 1);
  // All rows end up with the same priority, one more than the former number of rows: 10 rows
  // before would give 11.
  for (const auto& category : table.GetAllData(false))
    EXPECT_EQ(category.priority, static_cast<int>(before.size()) + 1);
}

TEST_F(CategorySync, LeavesTheTableAloneWithoutAUsableList) {
  receive({});
  CategorySyncManager::OnCategoriesReceived(Json::object({{"message", "no"}}));
  // The first entry is fine, the second has an id that is no number. The error must come before
  // anything is written, so the first title stays too.
  EXPECT_THROW(receive({Json::object({{"id", first.id}, {"title", "new title"}}),
                        Json::object({{"id", "?"}, {"title", "?"}, {"icon_url", "https://a/b"}})}),
               JsonError);
  EXPECT_EQ(stored(first.id), first.title + "|" + first.imgUrl + (first.isActive ? "|on" : "|off"));
}

TEST_F(CategorySync, ARoundsCategoryIsNamedByTheTable) {
  int asked = 0;
  // The hook is shared and the counter is local, so the former function has to be put back before
  // the test ends.
  const auto before = std::exchange(CategoryTable::synchronize, [&] { ++asked; });
  const CategoryInfo known(Json::object({{"id", first.id}, {"title", "another title"}}));
  EXPECT_EQ(known.title() + known.imagePath(), first.title + first.imgUrl);
  EXPECT_EQ(asked, 0);
  const CategoryInfo unknown(Json::object({{"id", 9999}, {"title", "another title"}}));
  // Without a row the picture path is empty and only the title from the server remains.
  EXPECT_EQ(unknown.title() + unknown.imagePath(), "another title");
  EXPECT_EQ(asked, 1);
  CategoryTable::synchronize = before;
}

}  // namespace
}  // namespace velmora
