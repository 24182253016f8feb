#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/action.h"
#include "model/games/category_info.h"
#include "model/games/round_question.h"

namespace velmora {

// One round of a game: three questions of one category, and how far the player has come with them.
class RoundModel {
 public:
  int64_t roundId = 0;
  int number = 0;  // from 0
  size_t currentQuestion = 0;
  std::vector<RoundQuestion> questions;
  std::optional<CategoryInfo> category;  // none until it is chosen
  std::vector<int> offeredCategoryIds;   // the three to choose from, when they were shown before
  bool categoryChangeUsed = false;       // the player has paid for three others
  bool hasServerData = false;
  std::vector<int> hintChoiceIndexes;  // choices that a hint has taken away

  // Replaces the questions by those that the server sends. What can't be read throws JsonError and changes
  // nothing.
  void ParseRoundData(const Json& json);
  RoundQuestion* CurrentQuestion();  // none after the last one
  bool HasOpponentAnswered() const;
  bool isPlayed() const;  // the player's answers are complete, whether right, wrong or too late

  int HintCost(HintType hint) const;
  int UseHint(HintType hint);  // marks the current question and returns the cost

  // The round so far, for going on with it after a restart.
  using Choices = std::vector<int>;
  Json BuildRoundState(const std::optional<Choices>& hintChoiceIndexes = {}) const;
  void SaveRoundState(const std::optional<Choices>& hintChoiceIndexes = {}) const;  // with the game on screen

  // Sends the answers. What they bring has reached the player when `onSuccess` runs, and when the server has
  // had the round before, its reply holds the "game" as it stands, which the one on screen has taken.
  void Submit(Callback<const Json&> onSuccess, Callback<const Json&> onFailure) const;

 private:
  enum class HintForm { Plain, Enciphered };
  Json answerRecords(HintForm form) const;
};

}  // namespace velmora
