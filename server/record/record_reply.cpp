/*
 * Turns the state of a record game into the client's reply. recordReply lays down the zone, the
 * user and the coins won, and adds the question only while one is being asked. It reads player and
 * game as they are at the call, so a step must have paid, scored and picked the next question
 * before.
 */
#include "server/record/record_reply.h"

#include "server/questions/asking.h"

namespace velmora::server {

namespace {

using Phase = RecordGame::Phase;

Json zoneView(const RecordZone& zone, bool isNew) {
  Json hints = Json::array();
  for (const auto& hint : kRecordHints)
    hints.add(
        Json::object({{"type", hint.name}, {"price", zone.priceOf(hint)}, {"currency", kHintCurrency}}));
  // The count is that of this zone alone: the second runs from 5 to 12 and has 7 questions.
  return Json::object({{"has_zone_changed", isNew},
                       {"zone_number", zone.number},
                       {"end_zone_reward", zone.reward},
                       {"questions_count", zone.end - zone.begin},
                       {"end_zone_question", zone.end},
                       {"answer_time", zone.seconds},
                       {"hint_config", hints}});
}

Json userView(const Player& me, const RecordGame& game) {
  auto view = Json::object({{"current_rocket", game.rockets},
                            {"current_score", game.score},
                            {"can_survive", game.phase == Phase::Offering},
                            {"coin_amount", me.coins},
                            {"last_heart_revived_at", me.heartsAt},
                            {"heart_amount", me.hearts}});
  if (game.phase == Phase::Offering) view.set("survive_cost", survivalCost(game));
  return view;
}

// Without the right answer, which comes with the next reply.
void addQuestion(Call& call, const RecordGame& game, Json& reply) {
  const auto id = std::to_string(game.question);
  const auto whole = questionView(call.world, call.world.question(game.question), game.questionCategory,
                                  call.me().edition, true);
  // Members are copied by name, so whatever else the whole view holds stays on the server.
  auto view = Json::object({{"super_encryption", true}, {"created_by", whole["created_by"].toText("")}});
  for (const char* member : {"id_enc", "question", "choices", "category_id", "type"})
    view.set(member, whole[member]);
  reply.set("question", view);
  // Replaces the plain seconds from zoneView, so the zone must be in the reply by now. The
  // question's id goes into the seal; a reply without a question keeps the plain number.
  auto& seconds = reply.at("zone").at("answer_time");
  seconds = sealed(call.world, seconds.toText(), id);
}

}  // namespace

Json recordReply(Call& call, const RecordGame& game, bool newZone) {
  auto reply =
      Json::object({{"zone", zoneView(zoneAt(game.score), newZone)},
                    {"user", userView(call.me(), game)},
                    {"game", Json::object({{"game_awards", Json::object({{"added_coins", game.coins}})}})}});
  if (game.phase == Phase::Asking) addQuestion(call, game, reply);
  return reply;
}

}  // namespace velmora::server
