/*
 * Holds the player's progress in a round and turns it into two forms: a plain snapshot for the
 * device and a submission with enciphered hints for the server. ParseRoundData fills the
 * questions, UseHint and the answers change them, and SaveRoundState hands the snapshot to the
 * game on screen. Submit sends the answers, and its reply updates the player's coins and
 * experience and deletes the snapshot. The member names of the snapshot must match those that the
 * game reads back when it restores a round.
 */
#include "model/games/round_model.h"

#include <algorithm>

#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/cipher/payload_cipher.h"
#include "core/utils.h"
#include "model/games/current_game_holder.h"
#include "model/games/game_analytics.h"
#include "model/games/game_gains.h"
#include "model/games/hint_cost.h"
#include "model/local_player.h"
#include "model/request.h"

namespace velmora {

// Questions and both lists of results belong together by index. All that can throw is read into
// locals before the first member changes. The player's place in the round, currentQuestion, is
// left as it is.
void RoundModel::ParseRoundData(const Json& json) {
  const Json& results = json["my_results"];
  const Json& opponentResults = json["opponent_results"];
  std::vector<RoundQuestion> read;
  for (size_t i = 0; i < json["questions"].size(); ++i) {
    RoundQuestion question(json["questions"][i]);
    // Without a result of its own a question counts as not played yet.
    if (!results[i].empty()) question.SetMyAnswer(results[i]);
    if (!opponentResults[i].empty()) question.SetOpponentAnswer(opponentResults[i]);
    read.push_back(std::move(question));
  }
  std::optional<CategoryInfo> chosen;
  if (!json["category"].empty()) chosen = CategoryInfo(json["category"]);

  roundId = json["id"].toInt64(roundId);
  // The server counts rounds from 1: its 3 is stored as 2. Without a number, adding and
  // subtracting 1 keeps the old value.
  number = json["number"].toInt(number + 1) - 1;
  if (chosen) category = std::move(chosen);
  questions = std::move(read);
  hasServerData = true;
}

RoundQuestion* RoundModel::CurrentQuestion() {
  return currentQuestion < questions.size() ? &questions[currentQuestion] : nullptr;
}

bool RoundModel::HasOpponentAnswered() const {
  return !questions.empty() && questions.back().opponentAnswer &&
         questions.back().opponentAnswer->status != AnswerStatus::unanswered;
}

// The check for emptiness matters, since all_of is true for an empty range and a round without
// questions would count as played.
bool RoundModel::isPlayed() const {
  return !questions.empty() &&
         std::all_of(questions.begin(), questions.end(), [](const auto& q) { return q.myAnswer.isPlayed(); });
}

int RoundModel::HintCost(HintType hint) const {
  return hintCost(hint, questions, [](const RoundQuestion& question) { return question.myAnswer.hint; });
}

int RoundModel::UseHint(HintType hint) {
  // The cost is taken before the question is marked, or this use would be counted among the
  // earlier ones. Charging it is left to the caller.
  const int cost = HintCost(hint);
  if (auto* question = CurrentQuestion()) question->myAnswer.hint = hint;
  return cost;
}

// The server goes by these members; it reads the hint only enciphered.
Json RoundModel::answerRecords(HintForm form) const {
  Json records = Json::array();
  for (const auto& question : questions) {
    const auto& answer = question.myAnswer;
    auto hint = std::to_string(static_cast<int>(answer.hint));
    // No hint, "0", is enciphered as "-1", with the question's id as the key. The plain form keeps
    // "0", which reads back as the same hint type.
    if (form == HintForm::Enciphered)
      hint =
          PayloadCipher::GetInstance().XorTransform(hint == "0" ? "-1" : hint, std::to_string(question.id));
    // The number comes from the records added so far, so the first question gets 1. Restoring a
    // snapshot subtracts that 1 again.
    auto record = Json::object({{"status", static_cast<int>(answer.status)},
                                {"question_number", static_cast<int>(records.size()) + 1},
                                {"time", 1},
                                {"question_id", question.id},
                                {"answer", answer.choice},
                                {"rate", answer.rate},
                                {"hint", hint}});
    // Left out when negative; restoring reads a missing reason as -1.
    if (question.reasonId >= 0) record.set("reason_id", question.reasonId);
    records.add(std::move(record));
  }
  return records;
}

// Before a category is chosen, the snapshot holds id 0 and an empty title. Without
// hintChoiceIndexes the member is left out, and restoring then leaves no choices removed.
Json RoundModel::BuildRoundState(const std::optional<Choices>& hintChoiceIndexes) const {
  auto state = Json::object({{"answers", answerRecords(HintForm::Plain)},
                             {"category", Json::object({{"id", category ? category->id() : 0},
                                                        {"title", category ? category->title() : ""}})},
                             {"round_id", roundId},
                             {"round_number", number},
                             {"player_id", LocalPlayer::GetInstance().id},
                             {"is_category_set", true},
                             {"current_question_num", static_cast<int>(currentQuestion)}});
  if (hintChoiceIndexes) {
    Json indexes = Json::array();
    for (int index : *hintChoiceIndexes) indexes.add(index);
    state.set("hint_choice_indexes", indexes);
  }
  return state;
}

void RoundModel::SaveRoundState(const std::optional<Choices>& hintChoiceIndexes) const {
  // Without a game on screen nothing is saved.
  if (CurrentGameHolder::Game) CurrentGameHolder::Game->AsyncSaveToGameDB(BuildRoundState(hintChoiceIndexes));
}

void RoundModel::Submit(Callback<const Json&> onSuccess, Callback<const Json&> onFailure) const {
  auto game = CurrentGameHolder::Game;  // by the time of the reply another one may be on screen
  auto answers = Json::object({{"answers", answerRecords(HintForm::Enciphered)}, {"round_id", roundId}});
  // The state at sending is kept to compare with the one at the reply. Holding the player keeps
  // coins and experience with the one who sent the round.
  auto read = [game, sentIn = game ? game->state : GameState{},
               me = LocalPlayer::GetInstance().shared_from_this()](const Json& reply) {
    const Json& data = reply["data"];
    // Another phone was first, or the reply got lost. An event that has overtaken this one knows more.
    if (game && game->state == sentIn && !data["game"].empty()) {
      game->ParseGame(data["game"]);
      me->isOutdated = true;
    }
    // The server sends totals, not gains, so they replace the old values; a missing one changes
    // nothing.
    if (!data["new_coin"].empty()) me->coin->SetAmount(data["new_coin"].toInt(me->coin->amount));
    if (!data["current_xp"].empty()) me->SetCurrentXp(data["current_xp"].toInt(me->currentXp));
    if (!game) return;
    GameGains::Take(game->id, data);
    // The snapshot goes only once the reply is here. Until then it is the means to send the round
    // again after a restart.
    game->DeleteLocalData();
  };
  // The round and its index are copied now, because the reply may replace the game's rounds and
  // onSuccess may move the index on before the analytics calls use them.
  auto done = [game, round = *this, index = game ? game->currentRoundIndex : 0,
               onSuccess = onSuccess.pinned()](const Json& reply) {
    onSuccess(reply);
    if (!game) return;
    GameAnalytics::LogSixthRoundCompleted(*game, index);
    GameAnalytics::LogAnswerSubmit(*game, round, index);
  };
  request(ServerPaths::questionSubmit, {{"submittedAnswers", "[" + answers.dump(2) + "]"}},
          RequestNames::submitAnswer, done, onFailure, read);
  // Set on sending, without waiting for the reply.
  if (game) game->updatedAt = Utils::Now();
}

}  // namespace velmora
