/*
 * Sends the question factory's requests: to submit, fetch or review a question and to list the
 * player's own. They all pass through ask, which puts factoryBaseUrl before the path.
 * SubmitQuestion also reads the shared EditedQuestionHolder, which decides between a new question
 * and an edit.
 */
#include "features/factory/factory_question.h"

#include "config/server_paths.h"
#include "core/cipher/digest.h"
#include "model/games/round_question.h"

namespace velmora {
namespace {

void ask(const char* path, const Form& form, const char* name, Reply onSuccess, Reply onFailure) {
  request(AppConstants::factoryBaseUrl + path, form, name, std::move(onSuccess), std::move(onFailure));
}

}  // namespace

void FactoryQuestion::SubmitQuestion(int category, const std::string& question,
                                     const std::vector<std::string>& choices, Reply onSuccess,
                                     Reply onFailure) {
  const auto& edited = EditedQuestionHolder::EditedQuestion;
  Form form;
  if (edited) form.add("question_id", edited->id);
  form.add("question", question);
  // Gathers all that was typed, so that the digest below changes with any part of it: "Q" with the
  // choices "a" and "b" becomes three lines.
  std::string written = question;
  for (size_t i = 0; i < choices.size(); ++i) {
    form.add("choice" + std::to_string(i + 1), choices[i]);
    written += '\n' + choices[i];
  }
  // Choices are numbered from 1, and the right one is the first, hence the fixed answer.
  form.add("answer", 1).add("category_id", category);
  // An edit is identified by its question_id and leaves before a request_id is added. The holder
  // isn't emptied here.
  if (edited) return ask(ServerPaths::questionFactoryEdit, form, "EditQuestion", onSuccess, onFailure);
  // Sent again because its reply got lost, it is still one question.
  form.add("request_id", requestId("question " + std::to_string(category) + " " + Digest::md5(written)));
  ask(ServerPaths::questionFactoryNew, form, "NewQuestion", onSuccess, onFailure);
}

void FactoryQuestion::FetchQuestion(int categoryId, Reply onSuccess, Reply onFailure) {
  ask(ServerPaths::questionFactoryPick, {{"category_id", categoryId}}, "FetchQuestion", std::move(onSuccess),
      std::move(onFailure));
}

void FactoryQuestion::ReviewQuestion(const FactoryQuestion& question, int choice, QuestionVerdict verdict,
                                     std::optional<int> reason, Reply onSuccess, Reply onFailure) {
  // The verdict goes out as its enum value, so renumbering QuestionVerdict would change what the
  // server is told.
  Form form{{"id", question.id},
            {"status", static_cast<int>(verdict)},
            {"answer", choice},
            {"next_category_id", question.categoryId}};
  if (reason) form.add("reason_id", reportReasonAt(*reason));
  ask(ServerPaths::questionFactoryReview, form, "ReviewQuestion", std::move(onSuccess), std::move(onFailure));
}

void FactoryQuestion::GetUserQuestions(Reply onSuccess, Reply onFailure) {
  ask(ServerPaths::questionFactoryMy, {}, "GetUserQuestions", std::move(onSuccess), std::move(onFailure));
}

}  // namespace velmora
