#pragma once
#include <optional>
#include <span>

#include "server/world.h"

// What every kind of game needs to ask questions.
namespace velmora::server {

// Rows of "id", "difficulty" and "picture": the questions of a category, first those that neither player has
// met, then those met longest ago.
std::vector<Json> leastSeen(World& world, int category, int64_t player, int64_t other = 0);
// One without a picture that is none of the `asked` and about so hard, among those that come first there.
std::optional<int64_t> pickQuestion(World& world, int category, int difficulty,
                                    const std::vector<int64_t>& asked, int64_t player, int64_t other = 0);
void noteAnswer(World& world, int64_t player, int category, int64_t question, bool right);

// Enciphered for the client, under the id of the question that it belongs to.
std::string sealed(World& world, const std::string& text, const std::string& id);
std::string unsealed(World& world, const Json& token, int64_t id);  // empty when it is damaged

Json questionView(World& world, const Question& question, int category, Edition edition, bool seal);

// A player's answers as a client submits them, in the order of the questions. Throws a Refusal unless there
// is one to each.
std::vector<Json> answersTo(std::span<const int64_t> questions, const Json& submitted);
// Those to which the player has found a reason to complain.
void noteReports(World& world, int64_t player, const std::vector<Json>& answers);

// What the hints of one round cost, from its submitted answers: the same one costs its price once more each
// time.
int hintCost(World& world, const std::vector<Json>& answers);

}  // namespace velmora::server
