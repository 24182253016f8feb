#pragma once
#include "core/json.h"
#include "engine/component.h"
#include "ui/bars/bars.h"
#include "ui/pages.h"

namespace velmora {

class MainScene;
class Navbar;
class StarLeagueButtonController;
class TabBar;

// Where the main screen's buttons and tabs lead. It opens the pages of the other features over the main
// screen.
class MainScreenState : public Component {
 public:
  Ref<Node> parent;  // of the pages
  Ref<MainScene> mainScene;
  Ref<Navbar> navbar;
  Ref<TabBar> tabBar;
  Ref<Node> statistics;  // a button, where no tab leads there
  Ref<StarLeagueButtonController> starLeague;
  Ref<Node> gameLimitPopup, newOpponentSearch;  // templates

  // Tabs. Nothing happens while a page still slides.
  void OpenMainPageState_OnClick();
  void OpenClanState_OnClick();
  // For screens that change the player's clan and go back to it: also while that way slides, and when the tab
  // is open already.
  void ReloadClan();
  void OpenPartyState_OnClick();
  void OpenRecordState_OnClick();  // record mode, or the statistics in its place
  void OpenShopState_OnClick();

  // Buttons.
  void StartRandomGame_OnClick();
  void OpenSearchAndNewGame() { openPage(Page::NewGame); }  // to choose whom to play
  void OpenStartTournamentPopup_OnClick();
  void OpenFreeCoin_OnClick() { openPage(Page::FreeCoins); }
  void OpenLuckyWheel_OnClick();
  void OpenSetting_OnClick() { openPage(Page::Settings); }
  void OpenStatisticsState_OnClick() { openPage(Page::StatisticsMenu); }
  void OpenRankListWeekly_OnClick() { openPage(Page::WeeklyRanks); }
  void OpenRankListScore_OnClick() { openPage(Page::ScoreRanks); }
  void OpenProfile_OnClick();  // the player's own

  void OpenMatch();     // from any page: the game that CurrentGameHolder holds
  void OpenNewMatch();  // the same for one that has just begun

  void started() override;
  static void describe(Describe& t);

 private:
  void followLinks();
  Routine followDays();
  void openTab(Page page, int order, Bars bars, bool anew = false);
  void openClan(bool anew);
  void openPage(Page page);
  void OnBackToMain();
  void StartFirstGame();
  void SearchOpponent();
  void OpenRandomOpponentSearch();
  void UseUnlimitedAndSearch();
  void OpenOpponentSearchWithAd();
  void openSearch(bool watchedAd);
  void RandomGameSuccess(const Json& reply);
  void LogLuckySpinClick();
};

}  // namespace velmora
