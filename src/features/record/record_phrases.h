#pragma once
#include <string>

#include "features/record/record_game_state.h"

namespace velmora {

// What a player hears after a right answer, now and then: that a record is passed, or a word of praise. One
// object accompanies one game.
class RecordPhrases {
 public:
  RecordPhrases();
  // Empty when there is nothing to say.
  std::string GetPhrase(int score, const RecordStats& before);

 private:
  int motivationInterval_;  // between two words of praise, after the first ones
  int motivationStep_ = 1;
};

}  // namespace velmora
