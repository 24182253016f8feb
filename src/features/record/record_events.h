#pragma once
#include <functional>

#include "features/record/record_game_state.h"

// What analytics hear of record games. Those of one category have names of their own.
namespace velmora::RecordEvents {

void StartClicked(int categoryId);
void Started(int categoryId);
void Answered(const RecordGameplayDeserialization& game);
void HintUsed(const RecordGameplayDeserialization& game, const HintPrice& hint);
// `surviveCount`: second chances since record mode was opened. What this returns is to be called once the new
// one is paid, and tells how things stood before.
std::function<void()> Survived(const RecordGameplayDeserialization& game, int surviveCount);
void Finished(const RecordGameplayDeserialization& game, int surviveCount);
void StartedAgain(const RecordGameplayDeserialization& game, int surviveCount);
void QuestionReported(int64_t question, int reason);
void QuestionShared(int64_t question);

}  // namespace velmora::RecordEvents
