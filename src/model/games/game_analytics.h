#pragma once
#include "model/games/pvp_game.h"
#include "net/form.h"

// What the game reports about players' games and friends.
namespace velmora::GameAnalytics {

void LogRandomGame();  // the game on screen
void LogPlayAgainGame(const AbstractGame& newGame);
void LogRequestGame(const AbstractGame& game);
void LogGiveUp(const PvpGame& game);
void LogAnswerSubmit(const PvpGame& game, const RoundModel& round, size_t roundIndex);
void LogSixthRoundCompleted(const PvpGame& game, size_t roundIndex);  // nothing after another round

void LogAddFriend(const AbstractPlayer& player);
void LogUnfriend(const AbstractPlayer& player);
void LogClanInvite(int64_t inviteeId);

void LogFreeCoin(const std::string& reason, const Form::Value& amount);  // coins that no game has brought

std::string share(int part, size_t whole);  // ".67" for two of three, "1" for all and nothing for none

}  // namespace velmora::GameAnalytics
