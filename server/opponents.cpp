/*
 * Creates the server's own players and makes their moves. settleOpponents() adds twelve to each
 * edition. goOn() looks at the state of a game and lets one of them join through joinOne(), answer
 * an invitation or take a turn through play(), and otherwise leaves the game to expire(). Switches
 * in World can turn them off or fix how they answer.
 */
#include "server/opponents.h"

#include <algorithm>

#include "server/chance.h"
#include "server/matches.h"
#include "server/scores.h"

namespace velmora::server {

namespace {

// The rows are picked by the number of the Edition, so they have to keep its order. The place
// within a row also picks the avatar from kAvatars.
constexpr const char* kNames[3][12] = {
    {"نورة", "سالم", "ريم_88", "أبو_فهد", "ليلى", "عمر77", "هند", "صقر_الجزيرة", "دانة", "مازن", "سارة_م",
     "يوسف"},
    {"نگار", "آرش", "مهسا_۷۰", "کیان", "پریسا", "سهراب", "رها", "بابک99", "الناز", "پویا", "شیرین", "امید_ر"},
    {"Maya", "QuizFox", "Nadia", "Oliver7", "Ruby", "TomTheWise", "Elena", "Sam_K", "Priya", "Jonas",
     "OwlEyes", "Max1990"}};

// Women and men by turns, like the names. Face, eyes, mouth, hair, special.
constexpr Avatar kAvatars[12] = {{62, 2, 69, 101, 1},   {63, 6, 68, 100, 194},  {62, 5, 67, 103, 1},
                                 {64, 1, 67, 104, 573}, {61, 11, 70, 107, 199}, {65, 12, 68, 102, 1},
                                 {64, 13, 69, 133, 1},  {62, 29, 67, 134, 580}, {66, 8, 73, 123, 212},
                                 {63, 3, 70, 106, 195}, {62, 29, 68, 135, 198}, {61, 4, 72, 112, 197}};

void addOpponent(World& world, Edition edition, int index) {
  Player player{
      .name = kNames[static_cast<int>(edition)][index], .edition = edition, .bot = true, .guest = false};
  // The index runs from the weakest to the strongest: 0 gives skill 45 and level 1, 11 gives skill
  // 89 and level 23.
  player.skill = 45 + index * 4;
  player.level = 1 + index * 2;
  player.score = player.level * player.level * 12 + index * 7;
  player.avatar = kAvatars[index];
  player.played = player.level * 6;
  // The past has to add up, so the losses are what remains. Index 11 has played 138 games: 122
  // won, 11 tied, 5 lost. A skill much above 90 would make the losses negative.
  player.won = player.played * player.skill / 100;
  player.tied = player.played / 12;
  player.lost = player.played - player.won - player.tied;
  player.correct = player.played * kRounds * kQuestions * player.skill / 100;
  // The score needs the id, which the player has only once the world has added them.
  addScore(world, pointsBoard(edition), world.add(player).id, index * 9);
}

int chooseCategory(World& world, const Game& game, Edition edition) {
  auto offered = world.questions.offered(edition);
  // Categories that this game has had are struck off. At least one has to remain for the draw
  // below.
  std::erase_if(offered, [&](int id) {
    return std::any_of(game.rounds.begin(), game.rounds.end(),
                       [&](const Round& round) { return round.category == id; });
  });
  return offered.at(static_cast<size_t>(chance(static_cast<int>(offered.size()))));
}

void play(World& world, Game& game, int side) {
  const auto& player = world.player(game.players[static_cast<size_t>(side)]);
  // A round has to be opened first, since the loop below takes its questions from the last one.
  if (game.openingRound()) openRound(world, game, side, chooseCategory(world, game, player.edition));
  std::array<int, kQuestions> choices{};
  for (int i = 0; i < kQuestions; ++i) {
    const auto& question = world.question(game.rounds.back().questions[static_cast<size_t>(i)]);
    int told = world.switches.opponentCorrect;
    // If the switch is set, the first answers are right, as many as it says. Otherwise skill and
    // difficulty give the chance in percent: skill 61 and difficulty 3 make 61 + 20 - 30 = 51.
    bool right = told >= 0 ? i < told : chance(100) < player.skill + 20 - 10 * question.difficulty;
    // Choices count from 1 to 4. A wrong one is the next after the right one, and 4 goes round to
    // 1.
    choices[static_cast<size_t>(i)] = right ? question.correct : question.correct % 4 + 1;
  }
  playRound(world, game, side, game.rounds.size() - 1, choices);
}

}  // namespace

void settleOpponents(World& world) {
  // A single bot is enough to count as settled, so later starts add nobody.
  if (!world.row("SELECT id FROM players WHERE bot").isNull()) return;
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English})
    for (int i = 0; i < 12; ++i) addOpponent(world, edition, i);
}

bool joinOne(World& world, Game& game) {
  constexpr int kNearest = 4;
  constexpr const char* kByLevel = "SELECT id FROM players WHERE bot AND edition = ? ORDER BY ABS(level - ?)";
  const auto& player = world.player(game.players[0]);
  std::vector<int64_t> free;
  // The rows come with the nearest level first. The first four who aren't already playing with
  // this player are kept, and one of them is drawn, so it isn't the same one each time.
  for (const auto& row : world.rows(kByLevel, {static_cast<int>(player.edition), player.level}))
    if (free.size() < kNearest && !playing(world, player, row["id"].toInt64()))
      free.push_back(row["id"].toInt64());
  if (free.empty() || !world.switches.opponents) return false;
  join(world, game, world.player(free[static_cast<size_t>(chance(static_cast<int>(free.size())))]));
  return true;
}

void goOn(World& world, Game& game) {
  auto isOurs = [&](int side) { return world.player(game.players[static_cast<size_t>(side)]).bot; };
  // With the switch off they don't finish games they are in either: whatever is due just expires.
  if (!world.switches.opponents) return expire(world, game);
  if (game.phase == Game::Phase::Searching)
    return joinOne(world, game) ? tellOpponentFound(world, game) : schedule(world, game);
  // Side 0 is whoever began the game, so the invited one is side 1.
  if (game.phase == Game::Phase::Invited && isOurs(1))
    return world.switches.opponentsRefuse ? rejectInvitation(world, game) : acceptInvitation(world, game);
  if (auto side = game.toMove(); side && isOurs(*side)) return play(world, game, *side);
  expire(world, game);
}

}  // namespace velmora::server
