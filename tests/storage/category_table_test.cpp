/*
 * Checks how the categories of each language are listed, changed through several table objects,
 * fetched on a miss and rebuilt after damage. Each test starts in the empty data folder of
 * StorageTest, where a table opened for the first time already offers the built-in rows of the
 * current language. The language and the synchronize callback are static and would outlive a test,
 * so the fixture puts both back.
 */
#include "storage/category_table.h"

#include "core/log.h"
#include "storage_fixture.h"

using namespace velmora;

namespace {

struct Categories : StorageTest {
  ~Categories() override {
    // The lambda set in AMissAsksTheServerOnce refers to a local counter, so it must not stay
    // behind once that test has returned.
    CategoryTable::synchronize = [] {};
    Localization::currentLanguage = Language::Ar;
  }
};

}  // namespace

TEST_F(Categories, EachLanguageBeginsWithItsOwn) {
  struct {
    Language language;
    const char* file;
    size_t count;
    // 0 means that there is no id to look up, and the checks on a single category are skipped.
    int football;
  } cases[] = {{Language::Ar, "CategoryDB-ar.db", 16, 164},
               {Language::Fa, "CategoryDB.db", 19, 142},
               {Language::Eng, "CategoryDB-en.db", 14, 0}};
  for (const auto& c : cases) {
    Localization::currentLanguage = c.language;
    auto all = CategoryTable().GetAllData(true);
    EXPECT_EQ(all.size(), c.count);
    EXPECT_TRUE(Files::exists(file(c.file)));
    for (const auto& category : all) EXPECT_FALSE(category.title.empty());
    if (!c.football) continue;
    auto football = CategoryTable().GetDataById(c.football, true);
    ASSERT_TRUE(football);
    EXPECT_EQ(football->title, Localization::GetText("Football"));
    EXPECT_EQ(football->imgUrl, "Images/categories/footballCat");
  }
}

TEST_F(Categories, RowsAreChangedThroughAnyConnection) {
  CategoryTable table, other;
  // Five letters twenty times: 100 characters, but 200 bytes in UTF-8.
  std::string longTitle;
  for (int i = 0; i < 20; ++i) longTitle += "تاريخ";
  auto hostile = "x'); DROP TABLE categoriesAr; --";
  table.SaveData({{.id = 7, .title = longTitle, .priority = 3, .imgUrl = "https://pictures/7.png"},
                  {.id = 161, .title = hostile, .isActive = false}});
  EXPECT_EQ(other.GetDataById(7, true)->title, longTitle);
  EXPECT_EQ(other.GetDataById(7, true)->imgUrl, "https://pictures/7.png");
  EXPECT_EQ(other.GetDataById(161, true)->title, hostile);

  // False lists inactive rows too: the 16 built-in ones and the new 7 make 17, since 161 only
  // replaces its own row. With true, the inactive 161 drops out and 16 remain.
  auto all = other.GetAllData(false);
  EXPECT_EQ(all.size(), 17u);
  EXPECT_EQ(all.front().id, 7);
  EXPECT_EQ(other.GetAllData(true).size(), 16u);

  table.DeleteDataById(7);
  EXPECT_FALSE(other.GetDataById(7, true));
  EXPECT_EQ(other.GetAllData(false).size(), 16u);
}

TEST_F(Categories, AMissAsksTheServerOnce) {
  int requests = 0;
  CategoryTable::synchronize = [&requests] {
    ++requests;
    CategoryTable().SaveData({{.id = 500, .title = "new"}});
  };
  CategoryTable table;
  EXPECT_TRUE(table.GetDataById(161));
  // The second argument keeps the lookup local, so the missing 500 causes no request yet.
  EXPECT_FALSE(table.GetDataById(500, true));
  EXPECT_EQ(requests, 0);
  EXPECT_EQ(table.GetDataById(500)->title, "new");
  EXPECT_EQ(requests, 1);
  // The synchronizing brings 500 but never 501. The first lookup therefore raises the count from 1
  // to 2, and the two after it must not ask again.
  for (int lookUp = 0; lookUp < 3; ++lookUp) EXPECT_FALSE(table.GetDataById(501));
  EXPECT_EQ(requests, 2);
}

TEST_F(Categories, ADamagedTableBeginsAgainWithTheBuiltInOnes) {
  CategoryTable().SaveData({{.id = 161, .title = "changed"}});
  damage("CategoryDB-ar.db");
  std::string logged;
  Log::listen([&logged](LogKind, const std::string& text) { logged += text; });
  EXPECT_EQ(CategoryTable().GetDataById(161, true)->title, Localization::GetText("History"));
  // The listener writes to the local string, so it is taken away before that string is gone.
  Log::listen(nullptr);
  EXPECT_NE(logged.find("CategoryDB-ar.db was damaged"), std::string::npos);
  EXPECT_TRUE(Files::exists(file("CategoryDB-ar.db.damaged")));
}
