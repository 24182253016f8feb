/*
 * Keeps the list of games and the unread messages, and applies real-time events to both. TakeEvent
 * sorts events by type: most game events end in updateGame, tournament events go to their own
 * methods, and the rest to the clan. An event for a game that isn't listed marks the player as
 * outdated, so that the main screen loads again. Unread counts are stored by sender and copied
 * into the games, which lets a game that arrives later pick them up in AddGame.
 */
#include <algorithm>

#include "config/app_constants.h"
#include "core/push_event_type.h"
#include "model/games/current_game_holder.h"
#include "model/games/game_gains.h"
#include "model/games/unsent_round.h"
#include "model/local_player.h"
#include "net/message_pipe.h"

namespace velmora {

namespace {

// SYNCHRONIZE counts as the player's turn but lies outside runs(), so callers that want it as
// active have to name it.
bool waitsForMe(const AbstractGame& game) { return game.isMyTurn() || game.state == GameState::SYNCHRONIZE; }

bool runs(const AbstractGame& game) {
  // Relies on the order of GameState: a state put between these two counts as running.
  return game.state >= GameState::WAITING_FOR_ACCEPTION &&
         game.state <= GameState::WAITING_FOR_OPPONENT_PLAYER;
}

template <class Predicate>
int count(const std::vector<std::shared_ptr<AbstractGame>>& games, Predicate fits) {
  return static_cast<int>(
      std::count_if(games.begin(), games.end(), [&](const auto& game) { return fits(*game); }));
}

}  // namespace

// Lists that come with the player. What the server leaves out stays as it was.
void LocalPlayer::readLists(const Json& data) {
  const bool countsMessages = data.has("unseen_messages_count_by_sender");
  // Cleared before games are added, or AddGame would give them the old counts. If the server sends
  // no counts, the old ones stay and the new games do get them.
  if (countsMessages) unseenMessages_.clear();
  if (data["games"].isArray()) {
    games.clear();
    for (const auto& game : data["games"].items()) {
      AddGame(std::make_shared<AbstractGame>(game));
      RecallRound(*games.back());
    }
  }
  if (data["tournaments"].isArray()) ParseTournaments(data["tournaments"]);
  // Messages that no screen has heard of yet are counted already.
  if (countsMessages) MessagePipe::RemoveUnresponsiveEvent(PushEventType::NEW_MESSAGE);
  // Runs after the games are in place, since setUnseenMessages also writes into them. Entries
  // without a sender, or with sender 0, are skipped.
  for (const auto& unseen : data["unseen_messages_count_by_sender"].items())
    if (const int64_t sender = unseen["sender_id"].toInt64(0))
      setUnseenMessages(sender, unseen["message_num"].toInt());
}

std::shared_ptr<AbstractGame> LocalPlayer::GetGameById(int64_t gameId) const {
  auto found = std::find_if(games.begin(), games.end(), [&](const auto& game) { return game->id == gameId; });
  return found == games.end() ? nullptr : *found;
}

std::shared_ptr<AbstractGame> LocalPlayer::updateGame(const Json& event, std::optional<GameState> state) {
  // Taken before the game is looked up, so the gains aren't lost when it isn't in the list.
  GameGains::Take(event["game_id"].toInt64(), event);
  auto game = GetGameById(event["game_id"].toInt64());
  if (!game) {  // the reply that brings it may be on its way, and older
    isOutdated = true;
    return nullptr;
  }
  game->UpdateScores(event);
  // Without a state the scores change and the game stays in the state it had.
  if (state) game->state = *state;
  return game;
}

// Coins, score and experience after a game, all of them or whichever are there. The place among the players
// of the week comes only with a load.
void LocalPlayer::takeTotals(const Json& event) {
  // These four are read without a fallback, and before anything is written, so an event that lacks
  // one can't leave the totals half changed.
  int newRank = event["rank"].toInt(), coins = event["new_coin"].toInt();
  int newScore = event["new_score"].toInt(), xp = event["current_xp"].toInt();
  isOutdated = true;
  rank = newRank;
  coin->SetAmount(coins);
  score = newScore;
  // Level and maximum come before SetCurrentXp, which redraws the bar from them.
  level = event["level"].toInt(level);  // a new one, if the event had to wait
  maxXp = event["max_xp"].toInt(maxXp);
  SetCurrentXp(xp);
}

// The lenient form of takeTotals: an event with only "new_coin" changes the coins and leaves score
// and experience alone.
void LocalPlayer::takeKnownTotals(const Json& event) {
  isOutdated = true;
  if (!event["new_coin"].empty()) coin->SetAmount(event["new_coin"].toInt(coin->amount));
  score = event["new_score"].toInt(score);
  if (!event["current_xp"].empty()) SetCurrentXp(event["current_xp"].toInt(currentXp));
}

// Of a round in which the player has gone on meanwhile, on the page of that game, nothing is news.
void LocalPlayer::TakeEvent(PushEventType type, const Json& event) {
  const auto& open = CurrentGameHolder::Game;
  // Only the game that is open can have gone on past the event; others take it without that check.
  const bool isOpen = open && open->id == event["game_id"].toInt64(0);
  switch (type) {
    case PushEventType::GAME_ACCEPTED:
      return SetGameWaitingForOpponent(event);
    case PushEventType::OPPONENT_FOUND:
      return UpdateGameOpponent(event);
    case PushEventType::OPPONENT_FINISH_FIRST:
      if (!isOpen || !open->HasGoneOnSince(event, true)) ApplyOpponentFinishedFirst(event);
      return;
    case PushEventType::OPPONENT_FINISH_SECOND:
      if (!isOpen || !open->HasGoneOnSince(event, false)) SetGameWaitingForOpponent(event);
      return;
    case PushEventType::OPPONENT_GIVE_UP:
      return void(ApplyOpponentGaveUp(event));
    case PushEventType::GAME_FINISHED:
      return ApplyGameFinished(event);
    case PushEventType::GAME_EXPIRED:
      return ApplyGameExpired(event);
    case PushEventType::MARKETING_EVENT:
      return takeKnownTotals(event);
    case PushEventType::TOURNAMENT_NEW_ATTENDANCE:
      return ApplyTournamentPush(event, false);
    case PushEventType::TOURNAMENT_NEW_RESULT:
      return ApplyTournamentPush(event, true);
    case PushEventType::TOURNAMENT_STARTED:
      return UpdateTournamentGameState(event, false, true);
    case PushEventType::TOURNAMENT_EVENT_FINISHED:
    case PushEventType::TOURNAMENT_EVENT_GIVE_UP:
      return UpdateTournamentGameState(event, true, false);
    default:
      // Whatever isn't about a game, a tournament or totals is offered to the clan, which ignores
      // it when there is none, unless it is an acceptance into one.
      return TakeClanEvent(type, event);
  }
}

void LocalPlayer::SetGameWaitingForOpponent(const Json& event) {
  updateGame(event, GameState::WAITING_FOR_OPPONENT_PLAYER);
}

void LocalPlayer::ApplyOpponentFinishedFirst(const Json& event) {
  updateGame(event, GameState::CAN_PLAY_SECOND);
}

void LocalPlayer::ApplyGameFinished(const Json& event) {
  // The totals belong to the player and are taken even if the game isn't listed. They come first,
  // so that an event which can't be read leaves the game unfinished.
  takeTotals(event);
  updateGame(event, GameState::FINISHED);
}

std::shared_ptr<AbstractGame> LocalPlayer::ApplyOpponentGaveUp(const Json& event) {
  takeTotals(event);
  return updateGame(event, GameState::STATE_OPPONENT_GIVEUP);
}

void LocalPlayer::ApplyGameExpired(const Json& event) {
  rank = event["rank"].toInt(rank);
  takeKnownTotals(event);
  updateGame(event, {});  // whose time ran out comes with the next load
}

// Returns the removed game so that the caller can still use it, or null if there was none.
std::shared_ptr<AbstractGame> LocalPlayer::RemoveGame(const Json& event) {
  auto game = GetGameById(event["game_id"].toInt64());
  if (game) std::erase(games, game);
  return game;
}

void LocalPlayer::UpdateGameOpponent(const Json& event) {
  // Here the id sits inside "game", not in "game_id" as in the other events.
  auto game = GetGameById(event["game"]["id"].toInt64());
  if (!game) return void(isOutdated = true);
  Opponent found;
  // Parsed into a separate object, so a failure leaves the game with its old opponent.
  found.ParseOpponent(event["game"]["opponent"]);
  game->opponent = std::move(found);
  // For an opponent who hasn't written yet, the lookup creates an entry of 0.
  game->unseenMessages = unseenMessages_[game->opponent.id];
}

void LocalPlayer::AddGame(std::shared_ptr<AbstractGame> game) {
  const auto unseen = unseenMessages_.find(game->opponent.id);
  if (unseen != unseenMessages_.end()) game->unseenMessages = unseen->second;
  games.push_back(std::move(game));
}

// The count is stored even if no game has this opponent, and AddGame uses it later.
void LocalPlayer::setUnseenMessages(int64_t sender, int count) {
  unseenMessages_[sender] = count;
  for (const auto& game : games)
    if (game->opponent.id == sender) game->unseenMessages = count;
}

void LocalPlayer::CountUnseenMessage(int64_t senderId) {
  // A sender without an entry starts at 0, so the first message gives 1, in every game against
  // them.
  setUnseenMessages(senderId, unseenMessages_[senderId] + 1);
}

void LocalPlayer::ClearUnseenMessages(const AbstractGame& game) { setUnseenMessages(game.opponent.id, 0); }

void LocalPlayer::SortGameList() {
  // Example: own turns updated at 10 and 20 come as 10, 20; behind them, others updated at 30 and
  // 40 come as 40, 30. Games with equal times keep their order.
  std::stable_sort(games.begin(), games.end(), [](const auto& a, const auto& b) {
    bool mine = waitsForMe(*a);
    if (mine != waitsForMe(*b)) return mine;
    return mine ? a->updatedAt < b->updatedAt : a->updatedAt > b->updatedAt;
  });
}

void LocalPlayer::DropCompleted() {
  // Must run before the tournaments are erased below, since it is given no list and needs to find
  // the finished ones.
  DeleteFinishedTournamentFiles();
  std::erase_if(games, [](const auto& game) { return game->hasEnded(); });
  std::erase_if(tournaments, [](const auto& tournament) {
    return tournament.my_gave_up || tournament.status == AppConstants::stateFinished ||
           tournament.status == AppConstants::stateGiveUp;
  });
}

int LocalPlayer::CountActiveGames() const {
  return count(games, [](const auto& game) { return runs(game) || game.state == GameState::SYNCHRONIZE; });
}

int LocalPlayer::CountMyTurnGames() const { return count(games, waitsForMe); }

int LocalPlayer::CountActiveGamesWithOpponent(int64_t opponentId) const {
  // Unlike CountActiveGames, this leaves out games in SYNCHRONIZE.
  return count(games, [&](const auto& game) { return game.opponent.id == opponentId && runs(game); });
}

bool LocalPlayer::CanStartNewGame() const {
  // With a limit of 5, four active games allow another and five don't. Unlimited games pass
  // without counting.
  return unlimitedGames.hasUnlimitedGames() || CountActiveGames() < AppConstants::activeGameLimit;
}

}  // namespace velmora
