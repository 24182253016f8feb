#pragma once
#include <memory>

#include "features/clan/clan_statistics.h"
#include "features/profile/game_results.h"
#include "features/profile/profile_rows.h"
#include "model/clan/clan_model.h"
#include "ui/avatar_controller.h"

namespace velmora {

// One of a clan's best members, or that there is none yet.
class ClanBestMember : public Component {
 public:
  Ref<AvatarController> avatar;
  Ref<Label> username;

  void Setup(const AbstractPlayer& player);
  static void describe(Describe& t);
};

// All about one clan: what it says about itself, how it is doing, who its best members are. From here a
// player joins it, a member leaves it and its owner changes it.
class ClanProfileController : public Component {
 public:
  Ref<Label> clanName, clanDesc, clanType, clanMembers, clanMinLevel;
  Ref<Node> actions;  // holds the next three
  Ref<Node> joinClanButton, leaveClanButton, editClanButton;
  Ref<Label> clanCoin, clanRank, clanRecord;
  Ref<ClanBestMember> weeklyBestDonator, weeklyBestPointer, allTimeBestDonator, allTimeBestPointer;
  Ref<Label> clanPerfectGames, clanAverageScore;
  Ref<GameResults> results;
  Ref<Node> clanCategories, clanCategoriesContainer;  // the card, and its rows
  Ref<Node> clanCategoryCell;                         // template

  // Finds out how the clan is doing before it shows it, over the pages in `parent`. A join request will name
  // `source`.
  static void Open(std::shared_ptr<ClanModel> clan, JoinRequestSource source, Ref<Node> parent,
                   Action onClanEdited = {});

  void JoinButtonOnClick();
  void LeaveClanOnClick();
  void EditClanProfile();

  void update() override;
  static void describe(Describe& t);

 private:
  void Setup(std::shared_ptr<ClanModel> clan, const ClanStatistics& statistics, JoinRequestSource source,
             Action onClanEdited);
  void ShowClanInfo();
  void ShowButtons();
  void ShowBestMembers(const ClanStatistics& statistics);
  void ShowGameStats(const ClanStatistics& statistics);
  void ShowCategoryStats(const ClanStatistics& statistics);
  void LeaveClan();
  void OnClanEdited();

  std::shared_ptr<ClanModel> clan_;
  JoinRequestSource joinSource_{};
  Action onClanEdited_;
};

// After a change of the player's own clan.
void goToClanTab();

// Joins a clan and goes to it, or asks its leaders to be let in; `onAsked` runs when the player has read
// that.
void joinClan(const ClanModel& clan, JoinRequestSource source, Action onAsked);

}  // namespace velmora
