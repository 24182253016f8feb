#pragma once
#include <string_view>

#include "core/json.h"

// Questions and answers travel enciphered, so that nobody reads them off the wire. These replace them by
// plain texts, in place. They throw CipherError or JsonError when a protected value can't be read.
namespace velmora::Network {

// What is protected in the reply to a request of this name.
void CheckEncryption(Json& reply, std::string_view requestName);

void DecryptAnswerModel(Json& round);     // its questions
void DecryptOpponentAnswer(Json& round);  // its opponent's results
void DecryptClanGame(Json& reply);
void DecryptClanRound(Json& round);
void DecryptRecordQuestion(Json& data);
void DecryptTournamentState(Json& tournament);
void DecryptTournamentQuestions(Json& data);

}  // namespace velmora::Network
