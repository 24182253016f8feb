#include "app/game_lists.h"

#include <algorithm>

#include "config/app_constants.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/tween.h"
#include "model/local_player.h"

namespace velmora {
namespace {

const Registered<GameLists> type("GameLists");

constexpr size_t kFinishedShown = 4;
constexpr float kSlideSeconds = 0.3f;

void clear(Node& content) {
  for (Node* row : content.children()) {
    Tweens::killOn(*row);
    row->need<PooledObject>().pool->ReturnObject(*row);
  }
}

Image& ground(const Node& row) {
  const auto* game = row.get<PVPCellScript>();
  return game ? *game->buttonBackground : *row.need<TournamentRow>().buttonBackground;
}

// One group of rows, the first of them round above and the last one below.
void styleRowBackgrounds(const std::vector<Node*>& rows, bool endsHere) {
  for (size_t i = 0; i < rows.size(); ++i) {
    const bool first = i == 0, last = endsHere && i + 1 == rows.size();
    ground(*rows[i]).setPicture(first  ? "Images/oneEdgeRoundButton"
                                : last ? "Images/twoEdgeRoundButton"
                                       : "Images/blueBtn");
  }
}

}  // namespace

std::array<Node*, 5> GameLists::contents() const {
  return {&*yourTurnContent, &*opponentTurnContent, &*waitingForResultsContent, &*finishedGamesContent,
          &*hiddenFinishedGamesContainer};
}

void GameLists::Rebuild() {
  for (Node* content : contents()) clear(*content);
  auto& player = LocalPlayer::GetInstance();
  for (const auto& tournament : player.tournaments) addTournament(tournament);
  player.SortGameList();
  for (const auto& game : player.games) addGame(game);

  const bool more = hiddenFinishedGamesContainer->childCount() > 0;
  hiddenFinishedGamesContainer->setActive(false);
  moreGamesRect->setActive(more);
  bool any = false;
  for (Node* content : contents()) {
    if (content == &*hiddenFinishedGamesContainer) continue;
    styleRowBackgrounds(content->children(), content != &*finishedGamesContent || !more);
    content->parent()->parent()->setActive(content->childCount() > 0);
    any |= content->childCount() > 0;
  }
  noGames->setActive(!any);
}

void GameLists::addTournament(const TournamentGameCellData& tournament) {
  const std::string& status = tournament.status;
  const bool playing = (status == AppConstants::statePlaying && !tournament.my_gave_up) ||
                       status == AppConstants::stateSync || status == AppConstants::stateContinue;
  Node& content = playing                                          ? *yourTurnContent
                  : status == AppConstants::stateWaitingForPlayers ? *opponentTurnContent
                  : status == AppConstants::stateWaitingForResult && !tournament.my_gave_up
                      ? *waitingForResultsContent
                      : finishedContent();
  Node& row = tournamentPool->GetObject();
  row.setParent(content);
  row.need<TournamentRow>().Setup(tournament, *pages);
}

void GameLists::addGame(const std::shared_ptr<AbstractGame>& game) {
  switch (game->state) {
    case GameState::CAN_PLAY_FIRST:
    case GameState::CAN_PLAY_SECOND:
    case GameState::SYNCHRONIZE:
      return addGameRow(*yourTurnContent, *yourTurnPool, game);
    case GameState::WAITING_FOR_ACCEPTION:
    case GameState::WAITING_FOR_OPPONENT_PLAYER:
    case GameState::REJECTED:
    case GameState::TOTAL_FINISH:
      return addGameRow(*opponentTurnContent, *opponentTurnPool, game);
    default:
      addGameRow(finishedContent(), *finishedGamesPool, game);
      game->DeleteLocalData();
  }
}

void GameLists::addGameRow(Node& content, SimpleObjectPool& pool, const std::shared_ptr<AbstractGame>& game) {
  Node& row = pool.GetObject();
  row.setParent(content);
  row.need<PVPCellScript>().Setup(game, onGame);
}

Node& GameLists::finishedContent() const {
  return finishedGamesContent->childCount() < kFinishedShown ? *finishedGamesContent
                                                             : *hiddenFinishedGamesContainer;
}

// The row with the question leaves to the side, and the rest moves up from below into its place.
void GameLists::ShowAllFinished() {
  if (hiddenFinishedGamesContainer->active() || Tweens::runningOn(*moreGamesRect)) return;
  Tween::moveX(*moreGamesRect, -1500, kSlideSeconds)
      .then({this, [](GameLists& lists) {
               lists.moreGamesRect->setActive(false);
               Node& rest = *lists.hiddenFinishedGamesContainer;
               rest.setActive(true);
               std::vector<Node*> rows = lists.finishedGamesContent->children();
               for (Node* row : rest.children()) rows.push_back(row);
               styleRowBackgrounds(rows, true);
               Layout::settle();
               const float y = rest.position().y;
               rest.setY(y - 600);
               Tween::moveY(rest, y, kSlideSeconds - 0.1f).ease(Ease::OutQuad);
             }});
}

// One after the other.
void GameLists::SlideFinishedOut(Action done) {
  std::vector<Node*> rows = finishedGamesContent->children();
  if (hiddenFinishedGamesContainer->active())
    for (Node* row : hiddenFinishedGamesContainer->children()) rows.push_back(row);
  if (rows.empty()) return done();
  const float seconds = std::min(kSlideSeconds - 0.1f, 1.5f / static_cast<float>(rows.size()));
  std::vector<Tween> steps;
  for (Node* row : rows) steps.push_back(Tween::moveX(*row, -200 - row->width(), seconds).ease(Ease::InQuad));
  Tween::inOrder(std::move(steps)).then(std::move(done));
}

void GameLists::UpdateUnseenMessages() {
  for (Node* content : contents())
    for (Node* row : content->children())
      if (auto* cell = row->get<PVPCellScript>()) cell->UpdateUnseenMessagesBadge();
}

void GameLists::describe(Describe& t) {
  using G = GameLists;
  t.members<&G::yourTurnContent, &G::opponentTurnContent, &G::waitingForResultsContent,
            &G::finishedGamesContent, &G::yourTurnPool, &G::opponentTurnPool, &G::finishedGamesPool,
            &G::tournamentPool, &G::pages, &G::moreGamesRect, &G::hiddenFinishedGamesContainer,
            &G::noGames>();
}

}  // namespace velmora
