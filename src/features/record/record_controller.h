#pragma once
#include <string>
#include <utility>

#include "features/ranking/record_ranklist.h"
#include "features/record/record_category.h"
#include "features/record/record_game_over.h"
#include "features/record/record_gameplay.h"
#include "features/record/record_main_page.h"
#include "features/record/record_service.h"

namespace velmora {

// Record mode, behind its tab: its pages, and the way through a game. Each request leads to a reply that says
// what comes next; the server alone knows what is right and when a game is over.
class RecordController : public Component {
 public:
  Ref<RecordMainPage> mainPage;
  Ref<RecordCategory> category;
  Ref<RecordGameplay> gameplay;
  Ref<RecordGameOver> gameOver;
  Ref<RanklistController> ranklist;  // template

  void Setup();

  // For the pages.
  void StartGeneralRecord() { StartCategoryRecord(kGeneralRecord); }
  void StartCategoryRecord(int categoryId);

  void appFocused(bool focused) override;
  static void describe(Describe& t);

 private:
  void OnReturnToMainPage();
  void OpenCategoryList();
  void OnCategoryListLoaded(const Json& reply);
  void OnCategoryListFailed(const Json& reply);
  void OnReturnToCategoryList();
  void ShowCategories(const Json& reply);
  void ShowNoCategories(const Json& reply);
  void OpenRankList(int categoryId);

  // A game.
  void StartGame(int categoryId, const std::optional<std::string>& note);
  void OnGameStarted();
  void ShowZoneThenQuestion();
  void ShowQuestion();
  void SubmitAnswer(int choice);
  void HandleGameReply();
  void HintCallback(HintType hint);
  void OnHintReply(HintType hint, const Json& reply);
  void HintPostFailed(HintType hint, const Json& reply);

  // Its end.
  void OfferSurvive();
  void Survive(bool accept);
  void Declined();
  void ShowGameOverView();
  bool IsNewRecord();
  void TryAgain();

  // Whether replies are still for the game on the screen: record mode may have been opened anew meanwhile.
  bool isPlaying() const { return alive() && recordService_.gameplayState->currentQuestion; }

  // When nobody can say whether the server has heard of it, only the same request can tell how the game goes
  // on. What it refuses is told, and then comes what is left to do.
  void failed(const Json& reply, const Action& again, const Action& refused);

  // By a popup's button, or anew when the player is back from where a link has led: that has closed the
  // popup.
  void decide() { std::exchange(undecided_, {})(); }

  void ShowHeartRequiredPopup();
  void GoToShop();
  void OnHeartPopupOk();

  std::string noteKey(int categoryId) const;

  RecordService recordService_;
  RecordCategoryDeserialization categories_;
  HintType pendingHint_ = HintType::none;  // to be reported with the result of its question
  std::string currentPageName_;            // from which games are started, and to which they lead back
  int surviveCount_ = 0;
  Action undecided_;  // what the game's popup leads to
};

}  // namespace velmora
