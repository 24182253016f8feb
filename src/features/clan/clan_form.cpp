/*
 * Holds the input fields that founding and editing a clan share, turns them into ClanEditData and
 * checks that data. Show fills the fields from a clan and ReadForm reads them back, with the level
 * as text in both directions. The validator works on the data alone and takes the same length
 * limits that the fields are given when they are created.
 */
#include "features/clan/clan_form.h"

#include <algorithm>

#include "config/server_flags.h"
#include "core/clan_rules.h"
#include "core/text/utf16.h"
#include "engine/describe.h"
#include "ui/fault_list.h"

namespace velmora {

static const Registered<ClanForm> type("ClanForm");

void ClanForm::created() {
  clanName->characterLimit = kLongestClanName;
  clanDesc->characterLimit = kLongestClanDescription;
  clanMinLevel->characterLimit = 3;
  // The limits above have to be set first, because ShowLengths prints them. It is called once by
  // hand so that the counters are right before the first change: with 5 characters and a limit of
  // 20, one reads "5/20".
  for (auto& field : {clanName, clanDesc}) field->changed.add({this, &ClanForm::ShowLengths});
  ShowLengths();
}

void ClanForm::ShowLengths() {
  for (auto& [field, length] : {std::pair{clanName, clanNameLength}, {clanDesc, clanDescLength}})
    length->setText(std::to_string(field->length()) + "/" + std::to_string(field->characterLimit));
}

void ClanForm::Show(const ClanModel& clan) {
  clanName->setText(clan.title);
  clanDesc->setText(clan.desc);
  clanMinLevel->setText(std::to_string(clan.minLevel));
  clanTypeSwitch->Toggle(clan.type == ClanModel::CLAN_PRIVATE_TYPE);
}

bool ClanForm::IsComplete() const {
  return !clanName->text().empty() && !clanDesc->text().empty() && !clanMinLevel->text().empty();
}

ClanEditData ClanForm::ReadForm() const {
  const std::string& level = clanMinLevel->text();
  return {.title = clanName->text(),
          .description = clanDesc->text(),
          .type = clanTypeSwitch->IsLeftSideSelected() ? ClanModel::CLAN_PRIVATE_TYPE
                                                       : ClanModel::CLAN_PUBLIC_TYPE,
          .minLevel = level.empty() ? std::to_string(ServerFlags::clanRequiredLevel) : level};
}

void ClanForm::describe(Describe& t) {
  using C = ClanForm;
  t.members<&C::clanName, &C::clanDesc, &C::clanMinLevel, &C::clanTypeSwitch, &C::clanNameLength,
            &C::clanDescLength>();
}

std::string ClanFormValidator::Validate(const ClanEditData& form) {
  const int level = Json(form.minLevel).toInt(0), lowest = ServerFlags::clanRequiredLevel;
  FaultList faults;
  faults.check(Utf16::length(form.title) > kLongestClanName, "Clan_Name_Limit_Error",
               {{"$$amount", std::to_string(kLongestClanName)}});
  faults.check(form.description.empty() || form.title.empty(), "Fill_All_Field");
  faults.check(Utf16::length(form.description) > kLongestClanDescription, "Clan_Description_Limit_Error",
               {{"$$amount", std::to_string(kLongestClanDescription)}});
  // One line break is allowed: "a\nb" passes, "a\nb\nc" has two and is a fault. The title may have
  // none.
  faults.check(std::ranges::count(form.description, '\n') > 1, "Dont_Put_More_Than_NL");
  faults.check(form.title.find('\n') != std::string::npos, "Cant_Enter_New_Line");
  // Both bounds belong to the range: with a lowest level of 6, a 6 passes and a 5 is a fault.
  faults.check(level > kHighestClanLevel, "Level_Should_Be_Less_Than",
               {{"$$value", std::to_string(kHighestClanLevel)}});
  faults.check(level < lowest, "Level_Should_Be_Greater_Than", {{"$$value", std::to_string(lowest)}});
  return faults.text();
}

}  // namespace velmora
