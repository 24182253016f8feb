/*
 * Sends the requests of a record game and keeps its state up to date. PostStartRecord clears the
 * shared gameplayState and sets the category; later requests build their form from that state.
 * Those that move the game on go through play, which has the reply parsed into the state, while
 * the other hints and the category list are plain requests that leave it alone.
 */
#include "features/record/record_service.h"

#include "config/request_names.h"
#include "config/server_paths.h"
#include "features/record/record_events.h"
#include "model/local_player.h"

namespace velmora {
namespace {

// Gives one entry for each item, so a percentage keeps the position of its choice.
std::vector<int> numbers(const Json& list) {
  std::vector<int> read;
  for (const auto& item : list.items()) read.push_back(item.toInt(0));
  return read;
}

}  // namespace

HintResponseData::HintResponseData(const Json& data)
    : choice_answer_stats(numbers(data["choice_answer_stats"])),
      wrong_choices(numbers(data["wrong_choices"])) {
  // Stays without a value when the reply names no coins, which differs from a balance of 0.
  if (!data["new_coins"].empty()) new_coins = data["new_coins"].toInt();
}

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

// The text for requestId joins the tap and the question: answer 2 to question 17 gives "record
// answer 2 17". Before the first question the id is 0.
Form RecordService::form(const std::string& tap) const {
  const auto& question = gameplayState->currentQuestion;
  return {{"user_id", LocalPlayer::GetInstance().id},
          {"category_id", gameplayState->categoryId},
          {"request_id", requestId("record " + tap + " " + std::to_string(question ? question->id : 0))}};
}

void RecordService::play(const std::string& path, const Form& form, Reply onSuccess, Reply onFailure) const {
  // The lambda holds its own share of the state, so the reply can still be parsed if the service
  // is gone by then.
  request(AppConstants::recordBaseUrl + path, form, RequestNames::submitRecord, std::move(onSuccess),
          std::move(onFailure), [state = gameplayState](const Json& reply) { state->Parse(reply); });
}

void RecordService::PostStartRecord(int categoryId, Reply onSuccess, Reply onFailure,
                                    const std::optional<std::string>& freeRocket) {
  // Has to be set before form is called below, which reads the category from the state. The state
  // object itself stays the same, so others who share it see the new game.
  gameplayState->categoryId = categoryId;
  // Without this, the request id of the start would contain the last question of the game before.
  gameplayState->currentQuestion.reset();
  gameplayState->currentZone = {};
  gameplayState->scores.reset();
  gameplayState->addedCoins = 0;
  Form start = form("start " + std::to_string(categoryId));
  // The field is left out altogether when no value was given.
  if (freeRocket) start.add("free_rocket", *freeRocket);
  play(
      ServerPaths::recordSubmit, start,
      [categoryId, onSuccess = onSuccess.pinned()](const Json& reply) {
        // The start is announced before the caller's own callback runs.
        RecordEvents::Started(categoryId);
        onSuccess(reply);
      },
      std::move(onFailure));
}

void RecordService::PostAnswer(int choice, Reply onSuccess, Reply onFailure) const {
  // Needs an open question; value() throws if there is none.
  auto& question = gameplayState->currentQuestion.value();
  // Noted before the reply arrives, and 0 is noted as well when time ran out. The method is const,
  // but the state it points to is not.
  question.answeredChoice = choice;
  play(ServerPaths::recordSubmit,
       form("answer " + std::to_string(choice))
           .add("answered_choice", choice)
           .add("question_id", question.id)
           .add("type", 1),
       std::move(onSuccess), std::move(onFailure));
}

void RecordService::PostSurvive(bool accept, Reply onSuccess, Reply onFailure) const {
  play(ServerPaths::recordSurvive, form(accept ? "survive" : "decline").add("state", accept),
       std::move(onSuccess), std::move(onFailure));
}

void RecordService::PostUseHint(HintType hint, Reply onSuccess, Reply onFailure) const {
  const Form used = form("hint " + std::to_string(static_cast<int>(hint)));
  // This hint skips the question, so its reply has to go into the state like that of an answer.
  if (hint == HintType::freezeTime)
    return play(GetPath(hint), used, std::move(onSuccess), std::move(onFailure));
  request(AppConstants::recordBaseUrl + GetPath(hint), used, RequestNames::submitRecord, std::move(onSuccess),
          std::move(onFailure));
}

void RecordService::FetchCategoryGameList(Reply onSuccess, Reply onFailure) {
  request(AppConstants::recordBaseUrl + ServerPaths::recordCategories, {}, RequestNames::categoryRecord,
          std::move(onSuccess), std::move(onFailure));
}

}  // namespace velmora
