#pragma once
#include <string>
#include <vector>

#include "engine/controls/input_field.h"
#include "features/clan/clan_search_request.h"
#include "ui/widgets/toggle_switch.h"

namespace velmora {

// Where a player looks for a clan: by its name, by what it should be like, or among those that would take the
// player.
class ClanSearchController : public Component {
 public:
  Ref<InputField> searchField;
  Ref<Node> cellParent;
  Ref<Node> clanCell;  // template
  Ref<Node> noClans;   // in place of the rows

  // With suggestions a search without a name finds every clan.
  void Setup(bool showSuggestions);
  void SearchClan();
  void OpenAdvanceSearchPopup();

  void created() override;
  void enabled() override;
  static void describe(Describe& t);

 private:
  void AdvanceSearch(const ClanSearchFilter& filter);
  void ShowClans(const std::vector<AbstractClanModel>& clans);
  void OpenClanProfile(const AbstractClanModel& clan);

  bool showSuggestions_ = false;
};

// Asks what the clans that are looked for should be like.
class ClanSearchFileterPopup : public Component {
 public:
  Ref<InputField> level, score, minSize, maxSize;
  Ref<ToggleSwitch> clanType;  // the left side is private

  static void Open(Callback<const ClanSearchFilter&> onSearch);
  void Search();
  void ClosePopup();

  void started() override;
  static void describe(Describe& t);

 private:
  bool CanPass() const;

  Callback<const ClanSearchFilter&> onSearch_;
};

}  // namespace velmora
