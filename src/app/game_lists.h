#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/node.h"
#include "model/games/abstract_game.h"
#include "ui/cells/game_cells.h"
#include "ui/widgets/object_pool.h"

namespace velmora {

// The player's games and tournaments on the main screen, by whose turn it is. A section is seen while it has
// rows. Of the finished ones the first four are shown until the player asks for the rest.
class GameLists : public Component {
 public:
  // The rows of each section, two levels below it.
  Ref<Node> yourTurnContent, opponentTurnContent, waitingForResultsContent, finishedGamesContent;
  Ref<SimpleObjectPool> yourTurnPool, opponentTurnPool, finishedGamesPool;
  Ref<SimpleObjectPool> tournamentPool;    // of TournamentRows
  Ref<Node> pages;                         // where those open theirs
  Ref<Node> moreGamesRect;                 // asks for the rest of the finished ones
  Ref<Node> hiddenFinishedGamesContainer;  // where they are until then
  Ref<Node> noGames;                       // what a player without any game sees

  GameClick onGame;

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
