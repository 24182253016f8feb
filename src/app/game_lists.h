#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/node.h"
#include "model/abstract_game.h"
#include "model/tournament_records.h"
#include "ui/cells/game_cells.h"
#include "ui/widgets/object_pool.h"

namespace velmora {

// A tournament's row on the main screen.
class TournamentRow : public Component {
 public:
  virtual void Setup(const TournamentGameCellData& tournament, Node& parent, Action onOpen) = 0;
};

// The player's games and tournaments on the main screen, by whose turn it is. A section is seen while it has
// rows. Of the finished ones the first four are shown until the player asks for the rest.
class GameLists : public Component {
 public:
  // The rows of each section, two levels below it.
  Ref<Node> yourTurnContent, opponentTurnContent, waitingForResultsContent, finishedGamesContent;
  Ref<SimpleObjectPool> yourTurnPool, opponentTurnPool, finishedGamesPool;
  // Of TournamentRows. Tournaments without a pool aren't listed.
  Ref<SimpleObjectPool> tournamentYourTurnPool, tournamentWaitingForOthersPool,
      tournamentWaitingForResultsPool, tournamentFinishedPool;
  Ref<Node> moreGamesRect;                 // asks for the rest of the finished ones
  Ref<Node> hiddenFinishedGamesContainer;  // where they are until then
  Ref<Node> noGames;                       // what a player without any game sees

  GameClick onGame;
  Action onTournament;

  void Rebuild();
  void ShowAllFinished();
  void SlideFinishedOut(Action done);
  void UpdateUnseenMessages();

  static void describe(Describe& t);

 private:
  std::array<Node*, 5> contents() const;
  void addTournament(const TournamentGameCellData& tournament);
  void addGame(const std::shared_ptr<AbstractGame>& game);
  void addGameRow(Node& content, SimpleObjectPool& pool, const std::shared_ptr<AbstractGame>& game);
  Node& finishedContent() const;  // for the next row
};

}  // namespace velmora
