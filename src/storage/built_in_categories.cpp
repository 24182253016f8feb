/*
 * Supplies the rows a new category table is filled with, one constant list for each language.
 * builtInCategories() picks the list by its argument, and models() turns each row into a
 * CategoryModel, looking the title up at that moment. The language isn't handed on to the title
 * lookup, which gets the key alone. No id occurs in two of the lists.
 */
#include "storage/built_in_categories.h"

namespace velmora {

namespace {

// The title is a key for Localization::GetText and the picture a bare name; models() adds the
// folder.
struct BuiltIn {
  int id;
  const char* titleKey;
  int priority;
  const char* picture;
};

// Ids belong to one edition: "History" is 9 here, 147 in the English list and 161 in the Arabic
// one. The priorities 1 to 19 are each used once, in no order.
constexpr BuiltIn kPersian[] = {
    {23, "General_Knowledge", 8, "knowledgeCat"},
    {20, "Art_Literature", 10, "artAndCultureCat"},
    {3, "TV_Shows_Series", 18, "tvSeriesCat"},
    {6, "Music", 16, "musicCat"},
    {2, "Movies", 19, "cinemaCat"},
    {12, "Technology", 13, "technolodyCat"},
    {9, "History", 15, "historyCat"},
    {41, "Nature_Animals", 6, "natureCat"},
    {29, "Sports", 7, "sportCat"},
    {13, "Science", 12, "scienceCat"},
    {141, "Food_Drinks", 2, "foodAndDrinksCat"},
    {17, "Geography", 11, "geographyCat"},
    {140, "Logo", 3, "entertainmentCat"},
    {139, "Math_Brain", 4, "mathAndBrainCat"},
    {4, "Literature", 17, "literatureCat"},
    {10, "English_lang", 14, "englishCat"},
    {22, "Video_Games", 9, "gameCat"},
    {88, "Religion", 5, "religionCat"},
    {142, "Football", 1, "footballCat"},
};

// Rows keep the priority that the Persian list gives the same key. The numbers 1, 5, 9, 14 and 17
// are therefore absent, as their rows are.
constexpr BuiltIn kEnglish[] = {
    {147, "History", 15, "historyCat"},
    {148, "Geography", 11, "geographyCat"},
    {149, "Sports", 7, "sportCat"},
    {150, "Science", 12, "scienceCat"},
    {151, "Nature_Animals", 6, "natureCat"},
    {152, "Food_Drinks", 2, "foodAndDrinksCat"},
    {153, "TV_Shows_Series", 18, "tvSeriesCat"},
    {154, "Art_Literature", 10, "artAndCultureCat"},
    {155, "General_Knowledge", 8, "knowledgeCat"},
    {156, "Music", 16, "musicCat"},
    {157, "Movies", 19, "cinemaCat"},
    {158, "Technology", 13, "technolodyCat"},
    {159, "Logo", 3, "entertainmentCat"},
    {160, "Math_Brain", 4, "mathAndBrainCat"},
};

constexpr BuiltIn kArabic[] = {
    {161, "History", 15, "historyCat"},
    {162, "Geography", 11, "geographyCat"},
    {163, "Sports", 7, "sportCat"},
    {164, "Football", 1, "footballCat"},
    {165, "Literature", 17, "literatureCat"},
    {166, "Music", 16, "musicCat"},
    {167, "Video_Games", 9, "gameCat"},
    {168, "TV_Shows_Series", 18, "tvSeriesCat"},
    {169, "Science", 11, "scienceCat"},
    {170, "General_Knowledge", 8, "knowledgeCat"},
    {171, "Nature_Animals", 6, "natureCat"},
    {172, "Movies", 19, "cinemaCat"},
    {173, "Food_Drinks", 2, "foodAndDrinksCat"},
    {174, "Math_Brain", 4, "mathAndBrainCat"},
    {175, "Arabic", 14, "englishCat"},
    {176, "Religion", 5, "religionCat"},
};

// The array comes by reference so that its length is deduced, and lists of different lengths need
// no end mark.
template <size_t count>
std::vector<CategoryModel> models(const BuiltIn (&rows)[count]) {
  std::vector<CategoryModel> categories;
  // The names bind in the order of BuiltIn's fields. The row of id 147 gets the picture
  // "Images/categories/historyCat"; isLocal and isActive keep their default, true.
  for (const auto& [id, titleKey, priority, picture] : rows)
    categories.push_back({.id = id,
                          .title = Localization::GetText(titleKey),
                          .priority = priority,
                          .imgUrl = std::string("Images/categories/") + picture});
  return categories;
}

}  // namespace

std::vector<CategoryModel> builtInCategories(Language language) {
  switch (language) {
    case Language::Eng:
      return models(kEnglish);
    case Language::Fa:
      return models(kPersian);
    case Language::Ar:
      break;
  }
  // Stands after the switch so that every path returns a list.
  return models(kArabic);
}

}  // namespace velmora
