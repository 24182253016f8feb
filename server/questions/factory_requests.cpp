/*
 * Answers the requests by which players write questions, change declined ones, review those of
 * others and look at their own. The handlers read the form, leave the rules to sendIn, sendAgain,
 * nextToReview and review, and put the outcome into JSON. A review takes two requests: `pick`
 * leaves an open row in `reviews`, and `judge` accepts a verdict only where such a row exists.
 */
#include <ctime>

#include "server/call.h"
#include "server/questions/asking.h"
#include "server/questions/reviews.h"
#include "server/repetition.h"

// What players ask of the question factory.
namespace velmora::server {

namespace {

// The first choice is the right one: `correct` stays 1 until the question is accepted and its
// choices are swapped. A missing category becomes 0, which is left to sendIn and sendAgain to
// judge.
Draft draftIn(const Call& call) {
  return {.question = call.text("question"),
          .choices = {call.text("choice1"), call.text("choice2"), call.text("choice3"), call.text("choice4")},
          .category = call.form["category_id"].toInt(0)};
}

Json send(Call& call) {
  const std::string request = tap(call);
  if (!ledTo(call, request).isNull()) return {};
  sendIn(call.world, call.me(), draftIn(call));
  // Kept only after sendIn has succeeded: a Refusal leaves before this line, so the same request
  // can be tried again. Once kept, a repetition returns above without a second question.
  keep(call, request, true);
  return {};
}

Json edit(Call& call) {
  sendAgain(call.world, call.me(), call.world.question(call.id("question_id")), draftIn(call));
  return {};
}

Json view(Call& call, const Question& question) {
  // The language follows the category of the question, not the player who looks at it.
  const auto edition = call.world.questions.category(question.category)->edition;
  return questionView(call.world, question, question.category, edition, false);
}

Json pick(Call& call) {
  const auto& question = nextToReview(call.world, call.me(), call.form["category_id"].toInt(0));
  return Json::object({{"question", view(call, question)}});
}

Json judge(Call& call) {
  auto& question = call.world.question(call.id("id"));
  const auto given = call.world.row("SELECT verdict FROM reviews WHERE player = ? AND question = ?",
                                    {call.me().id, question.id});
  const int verdict = call.form["status"].toInt(-1);
  // No row means that this player was never given the question. Only numbers below Open are
  // verdicts that a client may give.
  if (given.isNull() || verdict < 0 || verdict >= static_cast<int>(Verdict::Open))
    throw Refusal(phrases::kNoSuchQuestion);
  if (given["verdict"].toInt() == static_cast<int>(Verdict::Open))  // else the reply was lost
    review(call.world, call.me(), question,
           {.verdict = static_cast<Verdict>(verdict),
            .reason = call.form["reason_id"].toInt(0),
            .answered = call.form["answer"].toInt(0) == 1});
  return Json::object({{"new_coin", call.me().coins}});
}

std::string dateAndTime(int64_t unixSeconds) {
  char text[24];
  const auto time = static_cast<time_t>(unixSeconds);
  tm utc{};
  // 86400 becomes "1970-01-02T00:00:00Z". gmtime_r writes into `utc`, where gmtime would use a
  // buffer shared by all threads.
  std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%SZ", gmtime_r(&time, &utc));
  return text;
}

// The accepted ones have brought coins meanwhile.
Json own(Call& call) {
  auto lists = Json::object(
      {{"accepted", Json::array()}, {"in_progress", Json::array()}, {"rejected", Json::array()}});
  constexpr const char* kNames[] = {"accepted", "in_progress", "rejected"};  // as in Judged
  for (const auto& row :
       call.world.rows("SELECT id FROM questions WHERE writer AND writer = ? ORDER BY sent_at DESC, id DESC",
                       {call.me().id})) {
    const auto& question = call.world.question(row["id"].toInt64());
    lists.at(kNames[static_cast<size_t>(question.judged)])
        .add(view(call, question)
                 .set("created_at", dateAndTime(question.sentAt))
                 .set("reason_id", question.reason));
  }
  return lists.set("new_coin", call.me().coins);
}

}  // namespace

std::vector<Route> factoryRoutes() {
  return {{"/question/factory/new", send},
          {"/question/factory/edit", edit},
          {"/question/factory/pick", pick},
          {"/question/factory/review", judge},
          {"/question/factory/my", own}};
}

}  // namespace velmora::server
