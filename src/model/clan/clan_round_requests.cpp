// What leaves a round of a game between clans: the copy on this device, and requests.
#include <algorithm>
#include <filesystem>

#include "analytics/analytics_manager.h"
#include "config/request_names.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/cipher/digest.h"
#include "core/cipher/payload_cipher.h"
#include "core/files.h"
#include "core/log.h"
#include "model/clan/clan_game.h"
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"

namespace velmora {
namespace {

// As it is sent but for the hint.
Json toJson(const Answer& answer) {
  auto json = Json::object({{"question_id", answer.questionId},
                            {"answer", answer.choice},
                            {"status", static_cast<int>(answer.status)},
                            {"question_number", answer.questionNumber},
                            {"rate", answer.rate},
                            {"time", answer.time}});
  // A reason of 0 is left out, and keptAnswer reads the missing key as 0 again.
  if (answer.reasonId) json.set("reason_id", answer.reasonId);
  return json;
}

// Answer's own parser takes only status, choice, question id and number, so the other fields are
// read here. The status was kept as a number: -1 matches no name in enumValue and falls through to
// wrongAnswer.
Answer keptAnswer(const Json& json) {
  Answer answer(json);
  answer.rate = json["rate"].toInt(0);
  answer.time = json["time"].toInt(0);
  answer.reasonId = json["reason_id"].toInt(0);
  return answer;
}

}  // namespace

// ---- The copy on this device

// Clans may meet on one device, and then both players have a part in the same round.
std::string ClanRoundModel::CopyName() const {
  // Round 12 of player 7 is filed under the digest of "12-7". The name depends on nothing else, so
  // it is found again after a restart.
  return Digest::sha256(std::to_string(id) + "-" + std::to_string(LocalPlayer::GetInstance().id));
}

// Opens the file on first use and keeps it. The rename comes before anything is loaded, so a copy
// under the plain name is found too. When there is no such file the rename fails, and the error
// code takes that without a throw.
GameFile& ClanRoundModel::file() {
  if (file_) return *file_;
  const int64_t me = LocalPlayer::GetInstance().id;
  const std::string folder = Files::dataFolder() + "/";
  std::error_code none;  // Earlier versions have kept it under a plain name.
  std::filesystem::rename(folder + "ClanRounds/" + std::to_string(id) + "-" + std::to_string(me) + ".bin",
                          folder + CopyName(), none);
  file_ = std::make_unique<GameFile>(CopyName(), me);
  return *file_;
}

// Writes the whole state each time under the keys that restore reads, so a key changed here has to
// change there. Once this has run, started treats the round as one to go on with.
void ClanRoundModel::SaveCopy() {
  Json asked = Json::array(), answered = Json::array();
  for (const auto& question : questions) asked.add(question.ToJson());
  for (const auto& answer : myResults) answered.add(toJson(answer));
  file().Save(Json::object({{"questions", std::move(asked)},
                            {"my_results", std::move(answered)},
                            {"current_question_number", currentQuestionNumber},
                            {"needs_submission", isNeedSubmition},
                            {"used_coins", usedCoins}}));
  hasSavedCopy_ = true;
}

void ClanRoundModel::deleteCopy() {
  file().Delete();
  hasSavedCopy_ = false;
}

// Applies only to a round that the signed-in player has taken. A copy that the server's state has
// overtaken is dropped, and so is one that can't be read; otherwise it replaces what the server
// sent.
void ClanRoundModel::LoadCopy() {
  if (!IsOurPlayerLocal()) return;
  const auto copy = file().Load();
  if (!copy) return;
  if (isGameFinished || HasOurPlayerAnswered()) {
    // It was sent, and only the reply got lost: what its hints have cost comes with a load.
    LocalPlayer::GetInstance().isOutdated = true;
    return deleteCopy();
  }
  try {
    restore(*copy);
  } catch (const JsonError& error) {
    Log::warning(std::string("a stored round of a clan's game can't be read: ") + error.what());
    deleteCopy();
  }
}

// Questions and answers are read into locals first, so a malformed one throws before a member has
// changed.
void ClanRoundModel::restore(const Json& copy) {
  std::vector<ClanQuestion> asked;
  std::vector<Answer> answered;
  for (const auto& question : copy["questions"].items()) asked.emplace_back(question);
  if (asked.empty()) throw JsonError("no questions");
  for (const auto& answer : copy["my_results"].items()) answered.push_back(keptAnswer(answer));
  questions = std::move(asked);
  myResults = std::move(answered);
  completeAnswers();
  // A number outside the list is brought back into it: with 5 questions, 9 becomes 5 and -2
  // becomes 0.
  currentQuestionNumber =
      std::clamp(copy["current_question_number"].toInt(0), 0, static_cast<int>(questions.size()));
  // A round left on its last question, 5 of 5, has no next one to show and so counts as over, even
  // when it wasn't marked for sending.
  isNeedSubmition = copy["needs_submission"].toBool(false) || !HasNextQuestion();
  usedCoins = copy["used_coins"].toInt(0);
  hasSavedCopy_ = true;
}

// ---- Requests

void ClanRoundModel::StartRound(Action onSuccess, Reply onFailure) {
  // The reader of the reply holds a shared pointer to the round, so the round lives until the
  // reply has been handled even if its page is gone.
  request(
      ServerPaths::clanGamePlay, {{"round_id", id}}, RequestNames::clanStartRound,
      [onSuccess = onSuccess.pinned()] { onSuccess(); }, std::move(onFailure),
      [self = shared_from_this()](const Json& reply) {
        self->started(reply["data"]["round"]);
        self->LogPlayRound();
      });
}

// With a copy on the device, the player's questions, answers and hints stay as they are and only
// the opponent's side is taken from the reply. Without one the round begins anew and is saved at
// once.
void ClanRoundModel::started(const Json& round) {
  if (HasSavedCopy()) return takeOpponentSide(round);
  if (round["questions"].empty()) throw JsonError("a round without questions");
  // Asked before ParseRound takes over the reply. A round that was already the player's, but has
  // no copy here, starts again without costing another ticket.
  const bool isNew = !IsOurPlayerLocal();
  ParseRound(round);
  completeAnswers();
  currentQuestionNumber = usedCoins = 0;
  isNeedSubmition = false;
  SaveCopy();
  if (isNew) countTicket();
}

void ClanRoundModel::LogPlayRound() const {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "Clan Play Round",
      {{"PlayerID", me.id}, {"ClanID", me.clan ? me.clan->id : 0}, {"CategoryID", categoryId}});
  AnalyticsManager::LogMilestone("StartClanGame");
}

// One is good for all rounds of a game.
void ClanRoundModel::countTicket() const {
  const auto& clan = CurrentGameHolder::CurrentClan;
  const auto member = clan ? clan->Me() : nullptr;
  if (!member) return;
  // The count is compared before it grows: the first round takes it from 0 to 1 and uses up a
  // ticket, the second takes it from 1 to 2 and doesn't. With a limit of 3, the third round turns
  // canPlay off.
  if (member->currentPlayedRoundsCount++ == 0) --member->allowedPlayTimes;
  clan->canPlay = member->currentPlayedRoundsCount < ServerFlags::clanGameLimit;
}

void ClanRoundModel::GetQuestionsForReview(Action onSuccess, Reply onFailure) {
  // Here onSuccess runs before this function returns, and nothing is requested.
  if (!questions.empty()) return onSuccess();
  request(
      ServerPaths::clanGameRoundFetch, {{"round_id", id}}, RequestNames::clanFetchRound,
      [onSuccess = onSuccess.pinned()] { onSuccess(); }, std::move(onFailure),
      [self = shared_from_this()](const Json& reply) { self->ParseRound(reply["data"]["round"]); });
}

void ClanRoundModel::SubmitAnswers(std::shared_ptr<ClanGame> game, Reply onSuccess, Reply onFailure) {
  // Marked and saved before the request goes out, so a failed request or an ended program leaves a
  // copy that says it still has to be sent.
  isNeedSubmition = true;
  SaveCopy();
  game->UpdateUnsentRoundCount();
  request(ServerPaths::clanGameSubmit,
          {{"round_id", id},
           {"clan_game_id", game->gameId},
           {"answers", BuildAnswersJson().dump()},
           {"clan_id", game->myClan.id}},
          "TournamentSubmit", std::move(onSuccess), std::move(onFailure),
          [self = shared_from_this(), game](const Json& reply) { self->taken(reply["data"], *game); });
}

Json ClanRoundModel::BuildAnswersJson() const {
  Json answers = Json::array();
  for (size_t i = 0; i < myResults.size(); ++i) {
    Json answer = toJson(myResults[i]);
    // A question never reached has the choice -1 and is sent as 0, like one not answered in time.
    answer.set("answer", std::max(0, myResults[i].choice));
    // Relies on questions and myResults having the same order, with a question for each answer.
    const auto hint = static_cast<int>(questions[i].usedHintByUser);
    // No hint is written as "-1" and another by its number, before the transform with the
    // question's id as key.
    answer.set("hint", PayloadCipher::GetInstance().XorTransform(hint ? std::to_string(hint) : "-1",
                                                                 std::to_string(questions[i].id)));
    answers.add(std::move(answer));
  }
  return answers;
}

void ClanRoundModel::taken(const Json& data, ClanGame& game) {
  // Brings the answers here in line with what was sent, so that none looks unplayed any more.
  for (auto& answer : myResults) answer.choice = std::max(0, answer.choice);
  isNeedSubmition = false;
  // The flag is cleared and the copy deleted before the game counts its unsent rounds, so the
  // count meets the new state.
  deleteCopy();
  game.UpdateUnsentRoundCount();
  game.myClanScore = data["new_score"].toInt(game.myClanScore) + CountMyCorrectAnswers();
  auto& coin = *LocalPlayer::GetInstance().coin;
  // A field that the reply lacks keeps the present value. SetAmount also redraws the navigation
  // bar.
  coin.SetAmount(data["player_coins"].toInt(coin.amount));
  if (const auto& clan = CurrentGameHolder::CurrentClan)
    clan->canPlay = data["can_play"].toBool(clan->canPlay);
}

}  // namespace velmora
