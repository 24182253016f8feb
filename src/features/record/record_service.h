#pragma once
#include <optional>
#include <string>
#include <vector>

#include "model/request.h"

namespace velmora {

// What a hint of a record game has brought: the "data" of its reply.
struct HintResponseData {
  int new_coins = 0;
  std::string currency_type;
  std::vector<int> choice_answer_stats;  // per cent of the players, for each choice
  std::vector<int> wrong_choices;        // to be taken away, from 1
  bool status = false;

  HintResponseData() = default;
  explicit HintResponseData(const Json& data);
};

// The requests of record games, which tell the server of every hint at once.
class RecordService {
 public:
  // Below the address of record games; empty for none.
  static std::string GetPath(HintType hint);

  // -1: a game without a category. The later requests belong to this game. `freeRocket` is sent as it is.
  void PostStartRecord(int categoryId, Reply onSuccess, Reply onFailure,
                       const std::optional<std::string>& freeRocket = {});
  void PostUseHint(HintType hint, Reply onSuccess, Reply onFailure) const;
  static void LogRecordStartEvent(int categoryId);

 private:
  Form form() const;

  int categoryId_ = -1;
};

}  // namespace velmora
