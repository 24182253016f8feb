#include "features/record/record_service.h"

#include "analytics/analytics_manager.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "model/local_player.h"

namespace velmora {
namespace {

std::vector<int> numbers(const Json& list) {
  std::vector<int> read;
  for (const auto& item : list.items()) read.push_back(item.toInt(0));
  return read;
}

}  // namespace

HintResponseData::HintResponseData(const Json& data)
    : new_coins(data["new_coins"].toInt(0)),
      currency_type(data["currency_type"].toText("")),
      choice_answer_stats(numbers(data["choice_answer_stats"])),
      wrong_choices(numbers(data["wrong_choices"])),
      status(data["status"].toBool(false)) {}

std::string RecordService::GetPath(HintType hint) {
  switch (hint) {
    case HintType::freezeTime:
      return "/hint/answer_skip";
    case HintType::removeTwoWrong:
      return "/hint/delete_wrong";
    case HintType::answerTwice:
      return "/hint/answer_again";
    case HintType::popularAnswers:
      return "/hint/answer_percentage";
    default:
      return "";
  }
}

Form RecordService::form() const {
  return {{"user_id", LocalPlayer::GetInstance().id}, {"category_id", categoryId_}};
}

void RecordService::PostStartRecord(int categoryId, Reply onSuccess, Reply onFailure,
                                    const std::optional<std::string>& freeRocket) {
  categoryId_ = categoryId;
  Form start = form();
  if (freeRocket) start.add("free_rocket", *freeRocket);
  Network::Post(
      AppConstants::recordBaseUrl + ServerPaths::recordSubmit, start, RequestNames::submitRecord,
      [categoryId, onSuccess = onSuccess.pinned()](const Json& reply) {
        LogRecordStartEvent(categoryId);
        onSuccess(reply);
      },
      std::move(onFailure));
}

void RecordService::PostUseHint(HintType hint, Reply onSuccess, Reply onFailure) const {
  Network::Post(AppConstants::recordBaseUrl + GetPath(hint), form(), RequestNames::submitRecord,
                std::move(onSuccess), std::move(onFailure));
}

void RecordService::LogRecordStartEvent(int categoryId) {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(categoryId == -1 ? "RecordStart" : "CatRecordStart",
                                    {{"PlayerID", me.id},
                                     {"PlayerCoins", me.coin->amount},
                                     {"PlayerLVL", me.level},
                                     {"Category", categoryId}});
}

}  // namespace velmora
