/*
 * Carries a game from searching or invited through its rounds to an end: finished, given up,
 * refused or expired. A step first changes the Game, then calls touch(), which notes the time and
 * plans when the server has to act next, and after that sends the other player an event where one
 * is due. Ends that follow real play pass through settle(), whose result goes into the events and,
 * in playRound(), back to the caller as well. People's requests and the server's own players use
 * the same functions, so phase and turn are checked here and a breach is thrown as a Refusal.
 */
#include "server/matches/matches.h"

#include <algorithm>

#include "core/clock.h"
#include "server/chance.h"
#include "server/due.h"
#include "server/inbox.h"
#include "server/players/friends.h"
#include "server/players/people.h"
#include "server/questions/asking.h"
#include "server/rewards.h"
#include "server/views.h"

namespace velmora::server {

namespace {

constexpr int kHoursForMove = 12;

constexpr Phrase kPlayedElsewhere{"لقد لعبت هذه الجولة.", "این دور را بازی کرده‌اید.",
                                  "You've already played this round."};

// A question of each difficulty where the category has one, rather those that neither player has met lately.
std::array<int64_t, kQuestions> pickQuestions(World& world, const Game& game, int category) {
  // The candidates come in the order of leastSeen(), so the first that fits is the one to prefer.
  // Given difficulties 1, 1 and 3, the first pass takes the first 1, the second finds no 2 and
  // takes the other 1, and the third takes the 3. Each pass removes its pick, so no entry is taken
  // twice; there have to be at least kQuestions of them.
  auto candidates = leastSeen(world, category, game.players[0], game.players[1]);
  std::array<int64_t, kQuestions> picked{};
  for (int i = 0; i < kQuestions; ++i) {
    auto fits = std::find_if(candidates.begin(), candidates.end(),
                             [&](const Json& one) { return one["difficulty"].toInt() == i + 1; });
    if (fits == candidates.end()) fits = candidates.begin();
    picked[static_cast<size_t>(i)] = (*fits)["id"].toInt64();
    candidates.erase(fits);
  }
  return picked;
}

void tell(World& world, const Game& game, int side, Event event, Json data) {
  // An id of 0 is the empty seat of a game that still searches; nobody is told then.
  if (auto id = game.players[static_cast<size_t>(side)]) world.send(world.player(id), event, std::move(data));
}

// Where both have a name, the value of the second wins.
Json merged(Json into, const Json& from) {
  for (const auto& [name, value] : from.members()) into.set(name, value);
  return into;
}

// Both sides get what they have earned. Returns what each is told about it.
std::array<Json, 2> settle(World& world, Game& game) {
  // The final phase, and quitter for a game that was broken off, must be set before, because
  // outcomeOf() reads both. The entry of an empty seat stays null.
  std::array<Json, 2> told;
  for (int side : {0, 1}) {
    const int64_t id = game.players[static_cast<size_t>(side)];
    if (!id) continue;
    auto& player = world.player(id);
    // Else friends could make each other rich by giving up, or by waiting.
    told[static_cast<size_t>(side)] = game.playedBy(side)
                                          ? reward(world, player, outcomeOf(game, side), game.score(side))
                                          : totals(world, player);
  }
  return told;
}

void touch(World& world, Game& game) {
  // schedule() counts the deadline from updatedAt and reads phase and seats, so the time is set
  // first and callers change the game before they come here.
  game.updatedAt = now();
  schedule(world, game);
}

// The game is in no list any more, so this names who didn't want to play, or didn't answer.
void endInvitation(World& world, Game& game, bool answered) {
  game.phase = Game::Phase::Refused;
  game.cleared = {true, true};
  touch(world, game);
  inform(world, world.player(game.players[0]), Event::OPPONENT_REJECT_GAME,
         Json::object({{"game_id", game.id},
                       {"created_at", now()},
                       {"answered", answered},
                       {"opponent", playerView(world, world.player(game.players[1]))}}));
}

}  // namespace

Outcome outcomeOf(const Game& game, int side) {
  // Points decide only a game played to its end. In one that was broken off, the side that isn't
  // the quitter has won even when it was behind, say by 3 to 7.
  if (game.phase != Game::Phase::Finished) return side == game.quitter ? Outcome::GaveUp : Outcome::Won;
  const int own = game.score(side), other = game.score(1 - side);
  return own > other ? Outcome::Won : own < other ? Outcome::Lost : Outcome::Tied;
}

// The pair can sit either way round, hence the two halves. Searching and Invited come before
// Playing in the enum, so the comparison covers them too.
bool playing(World& world, const Player& player, int64_t other) {
  constexpr const char* kGames =
      "SELECT 1 FROM games WHERE (player = ? AND opponent = ? AND phase <= ?) "
      "OR (player = ? AND opponent = ? AND phase <= ?)";
  constexpr int kLast = static_cast<int>(Game::Phase::Playing);
  return !world.row(kGames, {player.id, other, kLast, other, player.id, kLast}).isNull();
}

int runningGames(World& world, const Player& player) {
  // The first seat counts from the start, the second only once the game is being played. Somebody
  // with one search, one invitation sent, one received and one accepted game has three.
  constexpr const char* kCount =
      "SELECT COUNT(*) AS games FROM games WHERE (player = ? AND phase <= ?) OR (opponent = ? AND phase = ?)";
  constexpr int kPlaying = static_cast<int>(Game::Phase::Playing);
  return world.row(kCount, {player.id, kPlaying, player.id, kPlaying})["games"].toInt();
}

int movesToMake(World& world, const Player& player) {
  constexpr const char* kGames = "SELECT id FROM games WHERE (player = ?1 OR opponent = ?1) AND phase <= ?2";
  int moves = 0;
  for (const auto& row : world.rows(kGames, {player.id, static_cast<int>(Game::Phase::Playing)})) {
    const auto& game = world.game(row["id"].toInt64());
    // toMove() is an optional: when it is empty, it equals no side and adds nothing.
    moves += game.toMove() == game.sideOf(player.id);
  }
  return moves;
}

void schedule(World& world, const Game& game) {
  if (!game.running()) return plan(world, Due::Game, game.id, 0);
  auto mover = game.toMove();
  // An invitation waits for the second seat, whoever would open the first round. Nobody is looked
  // up while searching, because the phase is tested before world.player() and next can be 0 then.
  int64_t next = game.phase == Game::Phase::Invited ? game.players[1]
                 : mover                            ? game.players[static_cast<size_t>(*mover)]
                                                    : 0;
  bool ours = game.phase == Game::Phase::Searching || world.player(next).bot;
  // Seconds become milliseconds here: an updatedAt of 1000 gives (1000 + 43200) * 1000 = 44200000.
  // If the server itself has to act, the time becomes a short pause from now, made from 2500 to
  // 6999 ms. With the opponents switched off the long deadline stays, and goOn() lets the game
  // expire.
  int64_t at = (game.updatedAt + kHoursForMove * 3600) * 1000;
  if (ours && world.switches.opponents)
    at = Clock::unixMilliseconds() + pauseOfPeople(world, 2500 + chance(4500));
  plan(world, Due::Game, game.id, at);
}

Game& startRandomGame(World& world, Player& player) {
  constexpr const char* kWaiting =  // a cross join looks at the few games first, never at all players
      "SELECT games.id, player FROM games CROSS JOIN players ON players.id = player "
      "WHERE phase = ? AND edition = ? AND player != ? ORDER BY games.id";
  constexpr int kSearching = static_cast<int>(Game::Phase::Searching);
  // Whoever has waited longest comes first, as ids grow. A pair that already has an unfinished
  // game is passed over, and so is one where either has blocked the other; the player's own search
  // is left out by the query.
  for (const auto& row : world.rows(kWaiting, {kSearching, static_cast<int>(player.edition), player.id})) {
    auto other = row["player"].toInt64();
    if (playing(world, player, other) || blocks(world, player.id, other) || blocks(world, other, player.id))
      continue;
    auto& game = world.game(row["id"].toInt64());
    join(world, game, player);
    tellOpponentFound(world, game);
    return game;
  }
  // The empty second seat makes this a game that searches; touch() also plans the moment when
  // goOn() looks for an opponent.
  auto& game = world.add(Game{.players = {player.id, 0}, .createdAt = now()});
  touch(world, game);
  return game;
}

// Sends no event: in newRandomGame() the reply already shows the new opponent. The other callers
// use tellOpponentFound() afterwards, for whom the waiting player is always side 0.
void join(World& world, Game& game, Player& player) {
  game.players[1] = player.id;
  game.phase = Game::Phase::Playing;
  touch(world, game);
}

void tellOpponentFound(World& world, const Game& game) {
  tell(world, game, 0, Event::OPPONENT_FOUND,
       Json::object({{"game_id", game.id}, {"game", gameWithRounds(world, game, 0, Seal::Nothing)}}));
}

// The direction matters: it finds what the first has sent to the second, not the reverse.
Game* invitation(World& world, const Player& from, const Player& to) {
  const Json row = world.row("SELECT id FROM games WHERE player = ? AND opponent = ? AND phase = ?",
                             {from.id, to.id, static_cast<int>(Game::Phase::Invited)});
  return row.isNull() ? nullptr : &world.game(row["id"].toInt64());
}

Game& invite(World& world, Player& from, Player& to) {
  if (from.id == to.id) throw Refusal(phrases::kYourself);
  // Two players who invite each other end up in one game. This has to come before playing(), which
  // counts an open invitation as an unfinished game and would refuse the second player.
  if (auto* same = invitation(world, to, from)) {
    acceptInvitation(world, *same);
    return *same;
  }
  if (playing(world, from, to.id)) throw Refusal(phrases::kAlreadyPlaying);
  auto& game = world.add(
      Game{.players = {from.id, to.id}, .phase = Game::Phase::Invited, .opener = 1, .createdAt = now()});
  touch(world, game);
  tell(world, game, 1, Event::NEW_GAME_REQUEST, Json::object({{"game", gameView(world, game, 1)}}));
  return game;
}

void acceptInvitation(World& world, Game& game) {
  if (game.phase == Game::Phase::Playing) return;  // asked again
  if (game.phase != Game::Phase::Invited) throw Refusal(phrases::kInvitationGone);
  game.phase = Game::Phase::Playing;
  touch(world, game);
  tell(world, game, 0, Event::GAME_ACCEPTED, Json::object({{"game_id", game.id}}));
}

void rejectInvitation(World& world, Game& game) {
  // Once accepted, a game can be left only through giveUp(), which settles it.
  if (game.phase == Game::Phase::Playing) throw Refusal(phrases::kInvitationGone);
  if (game.running()) endInvitation(world, game, true);  // else asked again, or taken back meanwhile
}

Round& openRound(World& world, Game& game, int side, int category) {
  if (!game.running()) throw Refusal(phrases::kGameOver);
  if (game.toMove() != side) throw Refusal(phrases::kNotYourTurn);
  // A round is open already, so the category asked for is ignored and a repeated request gets the
  // same round, with the same questions.
  if (!game.openingRound()) {
    if (game.rounds.back().playedBy(1 - side)) throw Refusal(kPlayedElsewhere);
    return game.rounds.back();
  }
  // The category must exist, belong to the edition of the player who opens, and not have been used
  // in this game.
  const auto* chosen = world.questions.category(category);
  if (!chosen || chosen->edition != world.player(game.players[static_cast<size_t>(side)]).edition ||
      std::ranges::find(game.rounds, category, &Round::category) != game.rounds.end())
    throw Refusal(phrases::kNoSuchCategory);
  Round round{.category = category, .questions = pickQuestions(world, game, category)};
  game.rounds.push_back(round);
  touch(world, game);
  return game.rounds.back();
}

Json playRound(World& world, Game& game, int side, size_t index, const std::array<int, kQuestions>& choices) {
  if (!game.running()) throw Refusal(phrases::kGameOver);
  // Only the newest round can be played; an older index is refused even if it is this side's turn.
  if (game.toMove() != side || index + 1 != game.rounds.size()) throw Refusal(phrases::kNotYourTurn);

  auto& round = game.rounds[index];
  auto& player = world.player(game.players[static_cast<size_t>(side)]);
  for (size_t i = 0; i < kQuestions; ++i) {
    // Compared before clamping: a choice of 9 is stored as 4 but stays wrong even where 4 is the
    // correct answer.
    bool right = choices[i] == world.question(round.questions[i]).correct;
    round.answers[static_cast<size_t>(side)][i] = {std::clamp(choices[i], 0, 4), right};
    // Answers of the server's own players are left out of what noteAnswer() records.
    if (!player.bot) noteAnswer(world, player.id, round.category, round.questions[i], right);
  }

  int other = 1 - side;
  // The second side to answer completes a round, and completing round number kRounds ends the
  // game. The phase is set before touch(), which then plans no further move, and before settle(),
  // which would otherwise take the game for one that was broken off.
  bool last = round.complete() && index + 1 == kRounds;
  if (last) game.phase = Game::Phase::Finished;
  touch(world, game);
  std::array<Json, 2> told;
  if (last) told = settle(world, game);
  // The first side can play before an opponent has been found; then there is nobody to build a
  // view for.
  if (game.players[static_cast<size_t>(other)]) {
    auto event = last               ? Event::GAME_FINISHED
                 : round.complete() ? Event::OPPONENT_FINISH_SECOND
                                    : Event::OPPONENT_FINISH_FIRST;
    auto data = scores(game, other).set("round", roundView(world, game, other, index, Seal::Answers));
    tell(world, game, other, event, merged(data, told[static_cast<size_t>(other)]));
  }
  // Null unless the game has just ended, which is how submit() knows whether there is something to
  // keep.
  return told[static_cast<size_t>(side)];
}

void giveUp(World& world, Game& game, int side) {
  if (!game.running()) return;
  // Remembered before the phase is overwritten, since only a game that was being played is
  // settled. Giving up a second time returns above and earns nothing more.
  bool begun = game.phase == Game::Phase::Playing;
  game.phase = Game::Phase::GivenUp;
  game.quitter = side;
  touch(world, game);
  if (!begun) {  // nobody has earned anything yet
    game.cleared[1] = true;
    return;
  }
  int other = 1 - game.quitter;
  auto told = settle(world, game);
  auto data = merged(scores(game, other), told[static_cast<size_t>(other)]).set("created_at", now());
  tell(world, game, other, Event::OPPONENT_GIVE_UP, data);
}

void expire(World& world, Game& game) {
  if (!game.running()) return;
  if (game.phase == Game::Phase::Invited) return endInvitation(world, game, false);
  bool begun = game.phase == Game::Phase::Playing;
  // Whoever should have moved counts as the one who gave up. This is read while the phase is still
  // the old one; if nobody was to move, it falls to side 0.
  game.quitter = game.toMove().value_or(0);
  game.phase = Game::Phase::Expired;
  touch(world, game);
  if (!begun) {
    game.cleared[1] = true;
    return;
  }
  auto told = settle(world, game);
  // Both are told, as neither has caused this with a request, while giveUp() tells only the other
  // side.
  for (int side : {0, 1})
    tell(world, game, side, Event::GAME_EXPIRED, merged(scores(game, side), told[static_cast<size_t>(side)]));
}

}  // namespace velmora::server
