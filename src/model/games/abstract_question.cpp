/*
 * Reads questions from JSON and reports bad ones to the server. A report names its reason by
 * place; the stored catalogue turns that into an id, which goes to the server and, with the reply,
 * to the caller.
 */
#include "model/games/abstract_question.h"

#include "config/server_paths.h"
#include "core/file_helper.h"
#include "model/request.h"

namespace velmora {

int reportReasonAt(int position) {
  auto catalogue = FileBytesIO::LoadModel("ReasonDataModel");
  // A missing catalogue gives the same 0 as an unknown place.
  if (!catalogue) return 0;
  for (const auto& reason : (*catalogue)["new_reasons"].items())
    if (reason["position"].toInt(-1) == position) return reason["id"].toInt(0);
  return 0;
}

void AbstractQuestion::ParseQuestion(const Json& json) {
  id = json["id"].toInt64();
  question = json["question"].toText("");
  createdBy = json["created_by"].toText("");
  categoryId = json["category_id"].toInt();
  type = json["type"].toText("");
  // Cleared first, so that an object read a second time doesn't keep its earlier picture. One of
  // type "text" gets none even if the JSON has an image.
  image.reset();
  if (!type.empty() && type != "text" && !json["image"].empty()) image = QuestionImage(json["image"]);
  if (!json["choices"].isArray()) throw JsonError("a question without choices");
  answers.clear();
  for (const auto& choice : json["choices"].items()) answers.push_back(choice.toText());
  correctAnswer = json["answer"].toInt();
}

void AbstractQuestion::ReportQuestion(int position, const std::string& questionId,
                                      Callback<const Json&, int> onSuccess,
                                      Callback<const Json&> onFailure) const {
  int reason = reportReasonAt(position);
  // An empty questionId stands for this question's own id.
  Form form{{"question_id", questionId.empty() ? std::to_string(id) : questionId}, {"reason_id", reason}};
  request(
      ServerPaths::questionReport, form, "ReportQuestion",
      [reason, onSuccess = onSuccess.pinned()](const Json& reply) { onSuccess(reply, reason); }, onFailure);
}

}  // namespace velmora
