/*
 * Turns what happens in games, friendships and clans into analytics events. The player's id, level
 * and coins are read at the moment of the call, so each function reports the state as it then
 * stands and has to be called before that state moves on. Some take the game from
 * CurrentGameHolder and log nothing when there is none; the others are handed what they report.
 * The larger steps of a game also log milestones.
 */
#include "model/games/game_analytics.h"

#include <algorithm>
#include <cmath>

#include "analytics/analytics_manager.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"

namespace velmora::GameAnalytics {

namespace {

using AnalyticsManager::LogParamedEvent;

const LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Shared by befriending and unfriending, so that both events carry the same fields.
void logFriend(const std::string& event, const AbstractPlayer& player) {
  LogParamedEvent(event, {{"PlayerId", me().id},
                          {"PlayerLvl", me().level},
                          {"PlayerCurrentCoin", me().coin->amount},
                          {"FriendPlayerID", player.id},
                          {"FriendLvl", player.level}});
}

}  // namespace

// Writes a part of a whole as a decimal of at most two places without the leading zero: 1 of 3
// gives ".33", 1 of 2 gives ".5", all of it "1" and nothing an empty string.
std::string share(int part, size_t whole) {
  // An empty whole counts as 0 instead of being divided by. Rounding comes before the special
  // cases, so 199 of 200 is 99.5, becomes 100 and is written as "1".
  auto hundredths = whole ? std::lround(100.0 * part / static_cast<double>(whole)) : 0;
  // These two leave early because the steps below would turn 100 into ".10" and 0 into ".0".
  if (hundredths == 0 || hundredths == 100) return hundredths ? "1" : "";
  auto digits = std::to_string(hundredths);
  // 1 of 20 is 5 hundredths and needs the zero to become ".05"; without it, it would read as a
  // half.
  if (digits.size() == 1) digits.insert(0, "0");
  // 50 loses its zero and becomes ".5".
  if (digits.back() == '0') digits.pop_back();
  return "." + digits;
}

void LogRandomGame() {
  auto game = CurrentGameHolder::Game;
  if (!game) return;
  // The signed-in player may have either role, so the two sides are sorted out before logging.
  bool acceptor = PvpGame::IsAcceptor(game->GetMyRole());
  const AbstractPlayer& other = game->opponent;
  // Both sides are bound as references to the common base class, so the same fields can be read
  // whoever has which role, and no player is copied.
  const AbstractPlayer& challenger = acceptor ? other : me();
  const AbstractPlayer& accepting = acceptor ? me() : other;
  LogParamedEvent("RandomGame", {{"GameID", game->id},
                                 {"Role", acceptor ? "Acceptor" : "Challenger"},
                                 {"Challenger PlayerID", challenger.id},
                                 {"Challenger Player LVL", challenger.level},
                                 {"Challenger Player Coin", challenger.coin->amount},
                                 {"Acceptor PlayerID", accepting.id},
                                 {"Acceptor Player LVL", accepting.level},
                                 {"Acceptor Player Coin", accepting.coin->amount}});
  AnalyticsManager::LogMilestone("RandomGame");
}

// Must run while the finished game is still in CurrentGameHolder: the opponent's data come from
// there, and the new game gives only its id. The signed-in player is logged as the challenger.
void LogPlayAgainGame(const AbstractGame& newGame) {
  auto last = CurrentGameHolder::Game;
  if (!last) return;
  LogParamedEvent("PvpAgainGame", {{"NewGameID", newGame.id},
                                   {"LastGameID", last->id},
                                   {"ChallengerID", me().id},
                                   {"AcceptorID", last->opponent.id},
                                   {"ChallengerLvl", me().level},
                                   {"AcceptorLvl", last->opponent.level},
                                   {"ChallengerCoin", me().coin->amount},
                                   {"AcceptorCoin", last->opponent.coin->amount}});
}

void LogRequestGame(const AbstractGame& game) {
  LogParamedEvent("PvpRequestGame", {{"PlayerID", me().id},
                                     {"PlayerLvl", me().level},
                                     {"PlayersCurrentCoin", me().coin->amount},
                                     {"OpponentID", game.opponent.id},
                                     {"OpponentLvl", game.opponent.level},
                                     {"OpponentsCurrentCoin", game.opponent.coin->amount}});
}

// Whoever gives up is the loser whatever the score. Leaving at 12 to 9 in one's own favour logs 9
// as the winner's score and 12 as the loser's.
void LogGiveUp(const PvpGame& game) {
  LogParamedEvent("PvpGiveUp", {{"GameID", game.id},
                                {"UserID", me().id},
                                {"OpponentID", game.opponent.id},
                                {"WinnerScore", game.opponent.score},
                                {"LoserScore", game.myScore},
                                {"WinnerLvl", game.opponent.level},
                                {"LoserLvl", me().level}});
}

// Each question adds one mark, in order: right, wrong, right gives "101" and a rate of ".67". A
// question without an answer is marked 0 like a wrong one.
void LogAnswerSubmit(const PvpGame& game, const RoundModel& round, size_t roundIndex) {
  std::string marks;
  Json ids = Json::array();
  for (const auto& question : round.questions) {
    marks += question.myAnswer.status == AnswerStatus::correctAnswer ? '1' : '0';
    // Two entries for each question in one flat list: its own id, then the id its answer carries.
    ids.add(question.id).add(question.myAnswer.questionId);
  }
  int correct = static_cast<int>(std::count(marks.begin(), marks.end(), '1'));
  LogParamedEvent("PVP AnswerSubmit", {{"GameID", game.id},
                                       {"PlayerID", me().id},
                                       {"OpponentID", game.opponent.id},
                                       {"Category", round.category ? round.category->id() : 0},
                                       {"Round", roundIndex},
                                       {"AnswerStatus", marks},
                                       {"answer rate", share(correct, marks.size())},
                                       {"QuestionIDs", ids.dump()}});
}

void LogSixthRoundCompleted(const PvpGame& game, size_t roundIndex) {
  // The index counts from 0, so only the last round passes.
  if (roundIndex + 1 != PvpGame::roundCount) return;
  auto result = game.CreateFinishedGameData();
  // Depends on the exact text that CreateFinishedGameData writes. With another finishing state
  // WinLoseState stays empty, whatever the winner's id is.
  bool decided = result.finishingState == "Win or Lose";
  // The winner's id is text in the result, so the player's own is turned into text to compare.
  bool won = result.winnerId == std::to_string(me().id);
  LogParamedEvent("6th Round Completed", {{"GameID", game.id},
                                          {"PlayerID", me().id},
                                          {"OpponentID", game.opponent.id},
                                          {"Finishing State", result.finishingState},
                                          {"Winner's Player ID", result.winnerId},
                                          {"Winner's score", result.winnerScore},
                                          {"Loser's score", result.loserScore},
                                          {"Finisher", game.IsFinished()},
                                          {"WinLoseState", !decided ? ""
                                                           : won    ? "Win"
                                                                    : "Lose"}});
  AnalyticsManager::LogMilestone("6th RoundCompleted");
  AnalyticsManager::LogMilestone("CompletedFirstGame", true);
  AnalyticsManager::LogMilestone("RoundCompletedTotal");
}

void LogAddFriend(const AbstractPlayer& player) { logFriend("AddFriend", player); }
void LogUnfriend(const AbstractPlayer& player) { logFriend("UnFriend", player); }

// A player without a clan is logged with 0 for both the clan's id and its score.
void LogClanInvite(int64_t inviteeId) {
  LogParamedEvent("ClanInviteUserToClan", {{"InviterPlayerID", me().id},
                                           {"InviteePlayerID", inviteeId},
                                           {"ClanID", me().clan ? me().clan->id : 0},
                                           {"ClanScore", me().clan ? me().clan->score : 0}});
}

// The amount has the form's own value type, so a caller can pass it on as a number or as text.
void LogFreeCoin(const std::string& reason, const Form::Value& amount) {
  LogParamedEvent("FreeCoin", {{"PlayerId", me().id}, {"Amount", amount}, {"Reason", reason}});
}

}  // namespace velmora::GameAnalytics
