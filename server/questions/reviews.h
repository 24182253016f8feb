#pragma once
#include "server/world.h"

// Questions that players write for others. Several reviewers decide about each, the server's own players
// among them, who write too.
namespace velmora::server {

struct Draft {
  std::string question;
  std::array<std::string, 4> choices;  // the right one first
  int category = 0;
};

// Both refuse what would break a round.
void sendIn(World& world, const Player& writer, const Draft& draft);
// The same mending again changes nothing: its reply got lost.
void sendAgain(World& world, const Player& writer, Question& declined, const Draft& mended);

// The first three as clients say them. Stored.
enum class Verdict { Skipped, Declined, Accepted, Open };

struct Review {
  Verdict verdict = Verdict::Open;
  int reason = 0;         // to decline it, by its id in the catalogue
  bool answered = false;  // rightly, before the answer was shown
};

// One to review, of any category for 0. Until it has a verdict the reviewer gets it again, and not after.
const Question& nextToReview(World& world, const Player& reviewer, int category);
// A verdict brings coins. The question stays in review until there are enough of them.
void review(World& world, Player& reviewer, Question& question, const Review& review);

void sendOwnPlayersQuestions(World& world);  // those that are new in the data folder
void offerAgain(World& world);  // some of them each day, each once a month, to those who have judged them
void reviewByOwnPlayer(World& world, Question& question);

}  // namespace velmora::server
