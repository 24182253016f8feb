#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "features/record/record_game_state.h"
#include "model/request.h"

namespace velmora {

// What a hint of a record game has brought: the "data" of its reply.
struct HintResponseData {
  std::optional<int> new_coins;
  std::vector<int> choice_answer_stats;  // per cent of the players, for each choice
  std::vector<int> wrong_choices;        // to be taken away, from 1

  explicit HintResponseData(const Json& data);
};

// The requests of record games. The server decides everything: each reply has changed the state before its
// callback runs. One that can't be read counts as lost.
class RecordService {
 public:
  std::shared_ptr<RecordGameplayDeserialization> gameplayState =
      std::make_shared<RecordGameplayDeserialization>();

  // Below the address of record games; empty for none.
  static std::string GetPath(HintType hint);

  // The later requests belong to this game. `freeRocket` is sent as it is.
  void PostStartRecord(int categoryId, Reply onSuccess, Reply onFailure,
                       const std::optional<std::string>& freeRocket = {});
  void PostAnswer(int choice, Reply onSuccess, Reply onFailure) const;  // from 1; 0: none in time
  void PostSurvive(bool accept, Reply onSuccess, Reply onFailure) const;
  // One that skips the question changes the state; the others tell what they bring: HintResponseData.
  void PostUseHint(HintType hint, Reply onSuccess, Reply onFailure) const;
  static void FetchCategoryGameList(Reply onSuccess, Reply onFailure);

 private:
  // `tap` names what the player wants, once for each question.
  Form form(const std::string& tap) const;
  void play(const std::string& path, const Form& form, Reply onSuccess, Reply onFailure) const;
};

}  // namespace velmora
