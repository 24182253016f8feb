/*
 * Opens the pages of a match and ties them together by actions. The board gets one action for the
 * round and one for the categories; the category page gets the round as well, and a way back to
 * the board. The pages are handed no game, so TakeGame or another caller has to fill
 * CurrentGameHolder first.
 */
#include "features/match/pvp_navigation.h"

#include "engine/describe.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<PVPController> type("PVPController");
static const Pages::Registered<PVPController> page(Page::Match, "match",
                                                   [](PVPController& match) { match.Setup(); });

void PVPController::OpenGamePage() {
  SceneNavigator::OpenSubState(pvpMainPage, {.isDefaultView = true,
                                             .jumpKey = GamePageName,
                                             .onBackAction = {this, &PVPController::OnGamePageReturned}});
  // The back action covers only returns, so the first opening does the same setup by hand.
  OnGamePageReturned();
}

void PVPController::OnGamePageReturned() {
  pvpMainPage->Setup({this, &PVPController::OpenRoundPage}, {this, &PVPController::OpenCategoryPage});
}

void PVPController::OpenRoundPage() {
  if (auto* page = SceneNavigator::OpenFrozenState(pvpRoundPage)) page->Setup();
}

// The way back finds the board by the jump key that OpenGamePage gave it.
void PVPController::OpenCategoryPage() {
  if (auto* page = SceneNavigator::OpenFrozenState(pvpCategoryPage))
    page->Setup({this, &PVPController::OpenRoundPage}, [] { SceneNavigator::BackTo(GamePageName); });
}

void PVPController::TakeGame(const Json& game) {
  auto taken = std::make_shared<PvpGame>(game);
  auto& player = LocalPlayer::GetInstance();
  // The list gets an object of its own, parsed from the same data, so later changes to the game in
  // play don't reach it. A game already listed is left as it is.
  if (!player.GetGameById(taken->id)) player.AddGame(std::make_shared<AbstractGame>(game));
  CurrentGameHolder::Game = taken;
  taken->LoadFromGameDB();
}

void PVPController::describe(Describe& t) {
  t.members<&PVPController::pvpMainPage, &PVPController::pvpRoundPage, &PVPController::pvpCategoryPage>();
}

}  // namespace velmora
