/*
 * Turns the enciphered fields of a server reply into plain values, inside the reply itself.
 * CheckEncryption chooses by the request's name which part is worked on and by which function;
 * these walk rounds, questions or results and hand single values to decrypt or decryptText. Within
 * a question the id comes first, because the other fields are deciphered with its plain text. The
 * flags that mark a question as enciphered stay set, so a reply must pass through once: a second
 * pass would try to decipher plain text.
 */
#include "net/protected_answers.h"

#include "config/request_names.h"
#include "core/cipher/payload_cipher.h"

namespace velmora::Network {

namespace {

void decrypt(Json& value, const std::string& id) {
  value = PayloadCipher::GetInstance().Decrypt(value.toText(), id);
}

// The cipher drops the zero with which the Base64 of a text in Cyrillic letters begins.
void decryptText(Json& value, const std::string& id) {
  decrypt(value, id);
  const std::string base64 = value.toText();
  // Base64 comes in groups of four, so 7 characters mean that the first was dropped and "0" makes
  // them 8, while 8 are decoded as they are. It is "0" because the common Cyrillic letters begin
  // in UTF-8 with the byte D0 or D1, whose upper six bits are 52.
  value = PayloadCipher::FromBase64(base64.size() % 4 == 3 ? "0" + base64 : base64);
}

bool isSet(const Json& flag) { return !flag.empty() && flag.toBool(); }

void decryptChoices(Json& question, const std::string& id) {
  if (question["choices"].empty()) return;
  for (size_t i = 0; i < 4; ++i) decryptText(question.at("choices").at(i), id);
}

template <class Each>
void forEach(Json& object, const char* list, Each each) {
  // A missing list is skipped. The length is read once, so the callback must not add or remove
  // elements.
  if (object[list].empty()) return;
  for (size_t i = 0, count = object[list].size(); i < count; ++i) each(object.at(list).at(i));
}

// The rounds of a game reply.
template <class Each>
void forEachRound(Json& reply, Each each) {
  if (!reply["data"]["game"].empty()) forEach(reply.at("data").at("game"), "rounds", each);
}

}  // namespace

void DecryptAnswerModel(Json& round) {
  forEach(round, "questions", [](Json& question) {
    if (!isSet(question["is_super_encrypted"])) return;
    // Only the copy in id becomes plain; id_enc stays enciphered.
    question.set("id", question["id_enc"]);
    decrypt(question.at("id"), "");
    auto id = question["id"].toText();
    decryptText(question.at("question"), id);
    decryptChoices(question, id);
    if (!question["answer"].empty()) decrypt(question.at("answer"), id);
    if (!question["answer_percentage"].empty())
      for (size_t i = 0; i < 4; ++i) decrypt(question.at("answer_percentage").at(i), id);
  });
}

void DecryptOpponentAnswer(Json& round) {
  forEach(round, "opponent_results", [](Json& result) {
    for (const char* member : {"status", "answer"})
      if (!result[member].empty()) decrypt(result.at(member), result["question_id"].toText());
  });
}

void DecryptClanGame(Json& reply) { forEachRound(reply, DecryptClanRound); }

void DecryptClanRound(Json& round) {
  DecryptOpponentAnswer(round);
  DecryptAnswerModel(round);
}

void DecryptRecordQuestion(Json& data) {
  if (data["question"].empty() || !isSet(data["question"]["super_encryption"])) return;
  Json& question = data.at("question");
  decrypt(question.at("id_enc"), "");
  auto id = question["id_enc"].toText();
  // The zone lies beside the question, yet its time is deciphered with the question's id.
  if (!data["zone"].empty()) decrypt(data.at("zone").at("answer_time"), id);
  decryptChoices(data.at("question"), id);
  decryptText(data.at("question").at("question"), id);
}

void DecryptTournamentState(Json& tournament) {
  const auto id = tournament["id"].toText();
  for (const char* member : {"status", "remaining_time"}) decrypt(tournament.at(member), id);
}

// These keep their id where it came.
void DecryptTournamentQuestions(Json& data) {
  DecryptAnswerModel(data);
  forEach(data, "questions", [](Json& question) {
    // DecryptAnswerModel reads id_enc and overwrites id, so this has to follow it; afterwards both
    // hold the plain id.
    if (isSet(question["is_super_encrypted"])) question.set("id_enc", question["id"]);
  });
}

void CheckEncryption(Json& reply, std::string_view requestName) {
  using namespace RequestNames;
  auto inData = [&](const char* member, void (*decipher)(Json&)) {
    if (!reply["data"][member].empty()) decipher(reply.at("data").at(member));
  };
  // Replies to requests not named here stay as they are.
  if (requestName == getOneVori || requestName == startRandomGame || requestName == clanGameFetch ||
      requestName == submitAnswer)
    DecryptClanGame(reply);
  else if (requestName == setCategory || requestName == clanFetchRound)
    inData("round", DecryptAnswerModel);
  else if (requestName == clanStartRound)
    inData("round", DecryptClanRound);
  else if (requestName == tournamentFetch || requestName == tournamentAttend)
    inData("tournament", DecryptTournamentState);
  else if ((requestName == tournamentPlay || requestName == tournamentQuestions) && !reply["data"].empty())
    DecryptTournamentQuestions(reply.at("data"));
  else if (requestName == submitRecord && !reply["data"].empty())
    DecryptRecordQuestion(reply.at("data"));
}

}  // namespace velmora::Network
