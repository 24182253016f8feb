/*
 * Reads the server's replies into the state of a record game and passes on to LocalPlayer what
 * concerns the player beyond it. Parse is the way in: it fills a copy with the help of the small
 * constructors, replaces the state only when the whole reply has been read, and then updates
 * coins, hearts and records. ApplyFinalScore works the other way, from the finished game to the
 * player's records.
 */
#include "features/record/record_game_state.h"

#include <algorithm>

#include "config/server_flags.h"
#include "core/json_util.h"
#include "model/local_player.h"
#include "storage/category_table.h"

namespace velmora {
namespace {

using JsonUtil::IsNullOrEmpty;

// An unknown key gives none, so such a hint stays in the list but is not found when a real type is
// looked up.
HintType hintCalled(const std::string& key) {
  if (key == "SKIP") return HintType::freezeTime;
  if (key == "DELETE_WRONG") return HintType::removeTwoWrong;
  if (key == "ANSWER_AGAIN") return HintType::answerTwice;
  if (key == "ANSWER_PERCENTAGE") return HintType::popularAnswers;
  return HintType::none;
}

// What the player has left. Coins first: each change redraws the bar.
void takeCounters(const Json& user) {
  auto& me = LocalPlayer::GetInstance();
  if (!IsNullOrEmpty(user["coin_amount"])) me.coin->SetAmount(user["coin_amount"].toInt(me.coin->amount));
  // Set ahead of the heart amount, so that the redraw which follows the new amount finds the new
  // time.
  if (!IsNullOrEmpty(user["last_heart_revived_at"]))
    me.hearts.lastHeartRevivedAt = user["last_heart_revived_at"].toInt64(me.hearts.lastHeartRevivedAt);
  if (!IsNullOrEmpty(user["heart_amount"])) me.hearts.SetAmount(user["heart_amount"].toInt(me.hearts.amount));
}

// Before a new game: a day or week may have ended since the player was loaded.
void takeRecords(const RecordStats& before) {
  // Overwrites instead of taking the larger value, so a record can fall: a daily 12 becomes 0 when
  // the server says that a new day has begun.
  auto& me = LocalPlayer::GetInstance();
  me.dailyRecord = before.dailyRecord;
  me.weeklyRecord = before.weeklyRecord;
  me.allTimeRecord = before.bestRecord;
}

}  // namespace

RecordUserState::RecordUserState(const Json& user)
    : rockets(user["current_rocket"].toInt(0)),
      score(user["current_score"].toInt(0)),
      canSurvive(user["can_survive"].toBool(false)) {
  // Without an offer, cost and time stay 0. The time to decide comes from ServerFlags, not from
  // the reply.
  if (!canSurvive) return;
  surviveCost = user["survive_cost"].toInt(0);
  surviveTime = ServerFlags::recordSurviveTime;
}

RecordZone::RecordZone(const Json& zone)
    : zoneNumber(zone["zone_number"].toInt(0)),
      endZoneReward(zone["end_zone_reward"].toInt(0)),
      endZoneQuestion(zone["end_zone_question"].toInt(0)),
      answerTime(zone["answer_time"].toInt(0)) {}

RecordStats::RecordStats(const Json& record)
    : bestRecord(record["best_record"].toInt()),
      dailyRecord(record["daily_record"].toInt()),
      weeklyRecord(record["weekly_record"].toInt()) {}

HintPrice::HintPrice(const Json& hint)
    : type(hintCalled(hint["type"].toText())),
      price(hint["price"].toInt()),
      currency(hint["currency"].toText()) {}

RecordQuestion::RecordQuestion(const Json& json) {
  if (!json["choices"].isArray()) throw JsonError("a question without choices");
  // The order is kept because choices are known by position: the answer at index 0 is choice 1 in
  // answeredChoice and correctAnswer.
  for (const auto& choice : json["choices"].items()) answers.push_back(choice.toText());
  id = json["id_enc"].toInt64(0);
  question = json["question"].toText();
  categoryId = json["category_id"].toInt();
  type = json["type"].toText("");
  createdBy = json["created_by"].toText("");
  if (const auto category = CategoryTable().GetDataById(categoryId)) categoryTitle = category->title;
}

void RecordGameplayDeserialization::Parse(const Json& reply) {
  const Json& data = reply["data"];
  const Json &zone = data["zone"], &question = data["question"], &user = data["user"];
  // A reply that grants another try may come without a zone; any other must have one.
  const bool again = !IsNullOrEmpty(data["answer_again"]);
  if (IsNullOrEmpty(zone) && !again) throw JsonError("a record game without a zone");

  // All reading that may throw works on this copy, which keeps the promise that a bad reply
  // changes nothing.
  auto next = *this;
  if (!IsNullOrEmpty(zone)) {
    // The stored zone is replaced only on a change or when there is none yet, which number 0
    // stands for. Hint prices are taken anew with each zone object.
    if (zone["has_zone_changed"].toBool() || currentZone.zoneNumber == 0) next.currentZone = RecordZone(zone);
    next.hints.clear();
    for (const auto& hint : zone["hint_config"].items()) next.hints.emplace_back(hint);
  }
  // No question means that the game is over; nextQuestion then keeps its old value.
  next.gameOver = IsNullOrEmpty(question);
  if (!next.gameOver) next.nextQuestion = RecordQuestion(question);
  if (!IsNullOrEmpty(user)) next.userData = RecordUserState(user);
  std::optional<RecordStats> before;
  if (!IsNullOrEmpty(data["record"])) before = RecordStats(data["record"]);
  // Only the first records are kept, so the score is compared with what was reached before this
  // game.
  if (!scores) next.scores = before;
  next.answerAgain = again;
  // With another try the question is still open, so the coins, the zone flag and the right answer
  // wait for the final reply.
  if (!again) {
    next.addedCoins = data["game"]["game_awards"]["added_coins"].toInt(addedCoins);
    next.hasZoneChanged = zone["has_zone_changed"].toBool();
    if (next.currentQuestion)
      next.currentQuestion->correctAnswer =
          data["prev_question_correct_answer"].toInt(next.currentQuestion->correctAnswer);
  }
  *this = std::move(next);
  // Comes last, as the player must not be touched by a reply that is refused halfway.
  takeCounters(user);
  if (before && categoryId == kGeneralRecord) takeRecords(*before);
}

// Gives nullptr when the hint is not offered. The pointer leads into hints and is valid only until
// the next Parse replaces them.
const HintPrice* RecordGameplayDeserialization::GetHint(HintType type) const {
  const auto hint = std::ranges::find(hints, type, &HintPrice::type);
  return hint == hints.end() ? nullptr : &*hint;
}

void RecordGameplayDeserialization::ApplyFinalScore() const {
  if (categoryId != kGeneralRecord) return;
  auto& me = LocalPlayer::GetInstance();
  me.lastScoreRecord = userData.score;
  // Each record can only rise here: a score of 15 turns 10, 20 and 40 into 15, 20 and 40.
  for (int* record : {&me.dailyRecord, &me.weeklyRecord, &me.allTimeRecord})
    *record = std::max(*record, userData.score);
}

}  // namespace velmora
