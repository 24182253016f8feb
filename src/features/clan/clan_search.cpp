/*
 * Finds clans by name, by filter or by suggestion and lists them, with a tap on a row leading to
 * the clan's popup. The three ways each send their own request and meet in ShowClans, which
 * replaces the rows or shows the sign for an empty result. The filter popup checks its fields,
 * closes and passes a ClanSearchFilter back through the callback given to Open. Whether
 * suggestions were asked for also decides if a search by name may go without one.
 */
#include "features/clan/clan_search.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/clan/clan_cell.h"
#include "features/clan/clan_profile_popup.h"
#include "ui/fault_list.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanSearchController> searchType("ClanSearchController");
const Registered<ClanSearchFileterPopup> filterType("ClanSearchFileterPopup");

// Reads a field with 0 as the fallback. An empty field and a typed 0 thus look alike here, which
// is why CanPass tests the texts themselves for emptiness.
int number(const Ref<InputField>& field) { return Json(field->text()).toInt(0); }

}  // namespace

void ClanSearchController::created() {
  searchField->ended.add({this, [](ClanSearchController& search) {
                            // Editing can end in other ways than by the Done key, for instance by
                            // a tap elsewhere, and those must not start a search.
                            if (search.searchField->keyboard() == InputField::Keyboard::Done)
                              search.SearchClan();
                          }});
}

void ClanSearchController::enabled() {
  // Rows that are already there survive when the page is hidden and shown again. Suggestions are
  // fetched only while the list has no children.
  if (cellParent->childCount() == 0) Setup(true);
}

void ClanSearchController::Setup(bool showSuggestions) {
  // Stored before the early return, because SearchClan needs it in both cases: with false, no
  // request is sent and an empty name is refused.
  showSuggestions_ = showSuggestions;
  if (!showSuggestions) return;
  const Waiting wait(*this);
  ClanSearchRequest::GetSuggestedClans(wait.then(&ClanSearchController::ShowClans), wait.failed());
}

void ClanSearchController::SearchClan() {
  if (!showSuggestions_ && searchField->text().empty())
    return tell("Error", Localization::GetText("Please_Write_Desired_Group"));
  const Waiting wait(*this);
  ClanSearchRequest::SearchClans(searchField->text(), wait.then(&ClanSearchController::ShowClans),
                                 wait.failed());
}

void ClanSearchController::OpenAdvanceSearchPopup() {
  ClanSearchFileterPopup::Open({this, &ClanSearchController::AdvanceSearch});
}

void ClanSearchController::AdvanceSearch(const ClanSearchFilter& filter) {
  const Waiting wait(*this);
  // The name in the search field plays no part here; a filter goes with an empty query.
  ClanSearchRequest::SearchClans("", wait.then(&ClanSearchController::ShowClans), wait.failed(), filter);
}

void ClanSearchController::ShowClans(const std::vector<AbstractClanModel>& clans) {
  noClans->setActive(clans.empty());
  HierarchyUtils::FillList<ClanCell>(*cellParent, *clanCell, clans, [this](auto& cell, auto& clan) {
    cell.Setup(clan, {this, &ClanSearchController::OpenClanProfile});
  });
}

void ClanSearchController::OpenClanProfile(const AbstractClanModel& clan) {
  ClanProfilePopup::Open(clan, JoinRequestSource::SEARCH, node().root());
}

void ClanSearchController::describe(Describe& t) {
  using C = ClanSearchController;
  t.members<&C::searchField, &C::cellParent, &C::clanCell, &C::noClans>()
      .handlers<&C::SearchClan, &C::OpenAdvanceSearchPopup>();
}

void ClanSearchFileterPopup::Open(Callback<const ClanSearchFilter&> onSearch) {
  auto* popup = SceneNavigator::OpenClonedPopup<ClanSearchFileterPopup>(
      SceneFile::shared("clan_search_filter"), nullptr);
  // The callback is handed over after opening, since the popup is a fresh clone and has none of
  // its own.
  if (popup) popup->onSearch_ = std::move(onSearch);
}

void ClanSearchFileterPopup::started() { clanType->Toggle(false); }

bool ClanSearchFileterPopup::CanPass() const {
  constexpr int kMostMembers = 99;
  // The two comparisons below wait until both sizes are filled in. Otherwise a missing maximum,
  // read as 0, would also be reported as smaller than the minimum.
  const bool hasMin = !minSize->text().empty(), hasMax = !maxSize->text().empty(), both = hasMin && hasMax;
  const int min = number(minSize), max = number(maxSize);
  FaultList faults;
  faults.check(level->text().empty(), "Min_Level_Empty");
  faults.check(score->text().empty(), "Min_Score_Empty");
  faults.check(!hasMin, "Min_Member_Empty");
  faults.check(!hasMax, "Max_Member_Empty");
  // Equal sizes are refused too: 10 to 10 fails, 10 to 11 passes.
  faults.check(both && min >= max, "MembersB_Should_Be_Larger_MembersA");
  // Looks at the larger of the two, so a minimum that is too high is caught as well. With 120 and
  // 50 both this fault and the one above are found; 99 still passes.
  faults.check(both && std::max(min, max) > kMostMembers, "Member_Is_Too_High");
  // The faults are collected first and told together, so the player can mend them in one go.
  if (!faults.text().empty()) tell("Error", faults.text());
  return faults.text().empty();
}

void ClanSearchFileterPopup::Search() {
  if (!CanPass()) return;
  const ClanSearchFilter filter{.level = number(level),
                                .score = number(score),
                                .minSize = number(minSize),
                                .maxSize = number(maxSize),
                                .isPrivate = clanType->IsLeftSideSelected()};
  ClosePopup();
  onSearch_(filter);
}

void ClanSearchFileterPopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void ClanSearchFileterPopup::describe(Describe& t) {
  using C = ClanSearchFileterPopup;
  t.members<&C::level, &C::score, &C::minSize, &C::maxSize, &C::clanType>()
      .handlers<&C::Search, &C::ClosePopup>();
}

}  // namespace velmora
