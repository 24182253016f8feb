#include <algorithm>

#include "server/call.h"
#include "server/chance.h"
#include "server/client_config.h"
#include "server/questions/asking.h"
#include "server/record/record_people.h"
#include "server/record/record_reply.h"
#include "server/record/records.h"
#include "server/repetition.h"
#include "server/rewards.h"

// Record mode: a player alone against the clock.
namespace velmora::server {

namespace {

using Phase = RecordGame::Phase;

// By them the client praises whoever gets past one.
Json recordsBefore(Call& call, int category) {
  const auto& me = call.me();
  auto best = [&](Period period) { return bestOf(call.world, me.id, period, category); };
  return Json::object({{"last_game_record", me.lastRecord},
                       {"best_record", best(Period::Ever)},
                       {"daily_record", best(Period::Day)},
                       {"weekly_record", best(Period::Week)},
                       {"monthly_record", best(Period::Ever)},  // shown nowhere, as is the next
                       {"total_record", best(Period::Ever)}});
}

void ask(Call& call, RecordGame& game) {
  const auto offered = call.world.questions.offered(call.me().edition);
  game.questionCategory = game.category == kAllCategories
                              ? offered[static_cast<size_t>(chance(static_cast<int>(offered.size())))]
                              : game.category;
  const auto question = pickQuestion(call.world, game.questionCategory, zoneAt(game.score).difficulty,
                                     {game.question}, game.id);
  if (!question) throw Refusal(phrases::kNoSuchQuestion);
  game.question = *question;
  game.answerTwice = false;
  game.phase = Phase::Asking;
}

// The client waits for each reply before it goes on, so only that of the latest step can have got lost.
template <class Take>
Json once(Call& call, const std::string& step, Take take) {
  constexpr const char* kLatest = "record";
  if (const auto user = call.id("user_id"); user && user != call.me().id)
    throw Refusal(phrases::kNoSuchPlayer);
  if (const auto latest = ledTo(call, kLatest); !step.empty() && latest["step"].toText("") == step)
    return latest["reply"];
  auto& game = call.world.recordGame(call.me().id);
  Json reply = take(call.me(), game);
  game.at = now();
  keep(call, kLatest, Json::object({{"step", step}, {"reply", reply}}));
  return reply;
}

// No clock runs while a player looks at an answer or at a new zone, and only the client knows when it does.
// So the server gives each question far more time than anybody needs. An offer stands until it is decided.
void mustBeIn(Phase phase, const RecordGame& game) {
  const bool tooLate = phase == Phase::Asking && now() - game.at > kDay;
  if (game.phase != phase || tooLate) throw Refusal(phrases::kGameOver);
}

Json start(Call& call) {
  const int category = call.form["category_id"].toInt(kAllCategories);
  return once(call, tap(call), [&](Player& me, RecordGame& game) {
    const auto* known = call.world.questions.category(category);
    if (category != kAllCategories && (!known || known->edition != me.edition))
      throw Refusal(phrases::kNoSuchCategory);
    if (me.level < kRecordLevel) throw Refusal(phrases::kLevelTooLow);
    needHeart(me);
    letPeopleSetRecords(call.world, me.edition);
    if (game.phase == Phase::Asking)  // one that broke off
      noteAnswer(call.world, me.id, game.questionCategory, game.question, false);
    const auto before = recordsBefore(call, category);
    game = {.id = me.id, .category = category, .clan = me.clan, .rockets = kRockets};
    ask(call, game);
    return recordReply(call, game, true).set("record", before);
  });
}

// Returns whether the game has come to a new zone.
bool score(Call& call, Player& me, RecordGame& game) {
  const auto zone = zoneAt(game.score++);
  reach(call.world, recordBoard(me.edition, game.category), me.id, game.score);
  if (game.category == kAllCategories && me.clan && me.clan == game.clan)
    reach(call.world, clanRecordBoard(call.world.clan(me.clan).edition), me.clan, game.score);
  if (game.score < zone.end) return false;
  game.coins += zone.reward;
  gain(me, zone.reward, 0);
  return true;
}

// Returns whether the game goes on.
bool err(const Player& me, RecordGame& game) {
  if (game.rockets > 0) return --game.rockets, true;
  const bool mayGoOn = game.score && !game.survived && me.coins >= survivalCost(game);
  game.phase = mayGoOn ? Phase::Offering : Phase::Over;
  return false;
}

Json answer(Call& call) {
  const auto id = call.id("question_id");
  const int choice = call.form["answered_choice"].toInt(0);  // 0: the time ran out
  const auto step = "answer " + std::to_string(id) + " " + std::to_string(choice);
  return once(call, step, [&](Player& me, RecordGame& game) {
    mustBeIn(Phase::Asking, game);
    if (id != game.question) throw Refusal(phrases::kGameOver);
    const int correct = call.world.question(id).correct;
    const bool right = choice == correct;
    if (!right && choice && std::exchange(game.answerTwice, false))
      return recordReply(call, game).set("answer_again", true);
    // Not with the start: when its reply gets lost, nobody may ever have seen that game. Since then the last
    // heart may have been spent on another phone, and whoever has begun goes on.
    if (!game.score && game.rockets == kRockets) takeHeart(me);
    noteAnswer(call.world, me.id, game.questionCategory, id, right);
    const bool newZone = right && score(call, me, game);
    if (right || err(me, game)) ask(call, game);
    if (game.category == kAllCategories) me.lastRecord = game.score;
    return recordReply(call, game, newZone).set("prev_question_correct_answer", correct);
  });
}

Json submit(Call& call) { return call.form.has("answered_choice") ? answer(call) : start(call); }

Json survive(Call& call) {
  const bool accepted = call.flag("state");
  return once(call, accepted ? "survive" : "end", [&](Player& me, RecordGame& game) {
    const int correct = call.world.question(game.question).correct;
    if (accepted) {
      mustBeIn(Phase::Offering, game);
      pay(me, survivalCost(game));
      game.survived = true;
      game.rockets = 1;
      ask(call, game);
    } else {
      game.phase = Phase::Over;
    }
    return recordReply(call, game).set("prev_question_correct_answer", correct);
  });
}

// ---- Hints

void payHint(Player& me, const RecordGame& game, const char* name) {
  mustBeIn(Phase::Asking, game);
  const auto* hint = std::ranges::find(kRecordHints, std::string_view(name), &RecordHint::name);
  pay(me, zoneAt(game.score).priceOf(*hint));
}

// The question is passed: it neither scores nor costs a rocket.
Json skip(Call& call) {
  return once(call, tap(call), [&](Player& me, RecordGame& game) {
    payHint(me, game, "SKIP");
    const int correct = call.world.question(game.question).correct;
    constexpr int kNone = 0;  // in no category it counts as a wrong answer
    noteAnswer(call.world, me.id, kNone, game.question, false);
    ask(call, game);
    return recordReply(call, game).set("prev_question_correct_answer", correct);
  });
}

// Those that help with the question on the screen. `help` returns what the client is told.
template <class Help>
Json hint(Call& call, const char* name, Help help) {
  const auto question = call.world.recordGame(call.me().id).question;
  return once(call, name + std::to_string(question), [&](Player& me, RecordGame& game) {
    payHint(me, game, name);
    Json reply = help(game, call.world.question(question));
    return reply.set("new_coins", me.coins).set("currency_type", kHintCurrency).set("status", true);
  });
}

Json answerAgain(Call& call) {
  return hint(call, "ANSWER_AGAIN", [](RecordGame& game, const Question&) {
    game.answerTwice = true;
    return Json::object();
  });
}

Json answerPercentage(Call& call) {
  return hint(call, "ANSWER_PERCENTAGE", [&](RecordGame& game, const Question& question) {
    const auto view = questionView(call.world, question, game.questionCategory, call.me().edition, false);
    return Json::object({{"choice_answer_stats", view["answer_percentage"]}});
  });
}

Json deleteWrong(Call& call) {
  return hint(call, "DELETE_WRONG", [](RecordGame&, const Question& question) {
    Json wrong = Json::array();
    const int kept = (question.correct + chance(3)) % 4 + 1;
    for (int choice = 1; choice <= 4; ++choice)
      if (choice != question.correct && choice != kept) wrong.add(choice);
    return Json::object({{"wrong_choices", wrong}});
  });
}

Json categories(Call& call) {
  auto& world = call.world;
  const auto& me = call.me();
  letPeopleSetRecords(world, me.edition);
  Json list = Json::array();
  for (int id : world.questions.offered(me.edition)) {
    const RecordList records{recordBoard(me.edition, id)};
    const auto best = standings(world, records, 1, 1);
    list.add(Json::object({{"category_id", id},
                           {"category_name", world.questions.category(id)->title.in(me.edition)},
                           {"best_record", best.empty() ? 0 : best[0].score},
                           {"my_best_record", recordOf(world, records, me.id)},
                           {"status", "ACTIVE"}}));
  }
  return Json::object({{"category_list", list}});
}

}  // namespace

std::vector<Route> recordRoutes() {
  return {{"/record/game/submit", submit},
          {"/record/game/survive", survive},
          {"/record/hint/answer_skip", skip},
          {"/record/hint/answer_again", answerAgain},
          {"/record/hint/answer_percentage", answerPercentage},
          {"/record/hint/delete_wrong", deleteWrong},
          {"/record/category_game/list", categories}};
}

}  // namespace velmora::server
