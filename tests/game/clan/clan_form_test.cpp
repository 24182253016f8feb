/*
 * Feeds forms for editing a clan to the validator and compares the complete text of faults, which
 * is empty for a valid form. Each fault adds a line, in the order of name, description and level.
 */
#include "features/clan/clan_form.h"

#include "support/model_fixture.h"

namespace velmora {
namespace {

using Localization::GetText;

using ClanFormRules = ModelTest;

TEST_F(ClanFormRules, EachFaultHasALineOfItsOwn) {
  const std::string longName = GetText("Clan_Name_Limit_Error", {{"$$amount", "16"}}),
                    longText = GetText("Clan_Description_Limit_Error", {{"$$amount", "150"}}),
                    empty = GetText("Fill_All_Field"), lines = GetText("Dont_Put_More_Than_NL"),
                    high = GetText("Level_Should_Be_Less_Than", {{"$$value", "300"}}),
                    low = GetText("Level_Should_Be_Greater_Than", {{"$$value", "6"}});
  const std::string sixteen = "نجوم\u200Cالشرق [027]", many(150, 'a');
  struct Case {
    ClanEditData form;
    std::string faults;
  };
  // Length is counted in UTF-16 units: two stars and seven faces are 2 + 14 = 16 and pass, a third
  // star makes 17. A single space is a name, one line break in the description is allowed but not
  // two, and a level that is no number counts as too low.
  for (const auto& [form, faults] : std::vector<Case>{
           {{sixteen, many, "PUBLIC", "6"}, ""},
           {{" ", "a\nb", "PUBLIC", "300"}, ""},
           {{sixteen + "!", "a", "PUBLIC", "6"}, longName},
           {{"⭐⭐😀😀😀😀😀😀😀", "a", "PUBLIC", "6"}, ""},
           {{"⭐⭐⭐😀😀😀😀😀😀😀", "a", "PUBLIC", "6"}, longName},
           {{"", "a", "PUBLIC", "6"}, empty},
           {{"a", "", "PUBLIC", "6"}, empty},
           {{"a", many + "a", "PUBLIC", "6"}, longText},
           {{"a", "a\nb\n", "PUBLIC", "6"}, lines},
           {{"a\nb", "a", "PUBLIC", "6"}, GetText("Cant_Enter_New_Line")},
           {{"a", "a", "PUBLIC", "301"}, high},
           {{"a", "a", "PUBLIC", "5"}, low},
           {{"a", "a", "PUBLIC", "-"}, low},
           {{sixteen + "!", "", "PUBLIC", "5"}, longName + "\n" + empty + "\n" + low},
       })
    EXPECT_EQ(ClanFormValidator::Validate(form), faults) << form.title << "/" << form.minLevel;
}

}  // namespace
}  // namespace velmora
