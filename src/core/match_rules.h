#pragma once

// What client and game server must agree on about a match between two.
namespace velmora {

// Of the match, seen from one of its players.
enum class GameState : int {
  WAITING_FOR_ACCEPTION = 1,
  CAN_PLAY_FIRST,
  CAN_PLAY_SECOND,
  WAITING_FOR_OPPONENT_PLAYER,
  GIVE_UP,
  STATE_OPPONENT_GIVEUP,
  FINISHED,
  I_EXPIRED,
  OPPONENT_EXPIRED,
  REJECTED,
  // The client's own from here on.
  TOTAL_FINISH,
  SYNCHRONIZE,  // a round is played, and the server hasn't taken it yet
  NOT_SYNCHRONIZE,
};

constexpr int kRounds = 6;
constexpr int kQuestions = 3;  // in each round

}  // namespace velmora
