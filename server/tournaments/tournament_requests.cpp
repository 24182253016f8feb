/*
 * Answers what clients ask about tournaments: entering one, looking at it, starting, submitting or
 * giving up their game, and reviewing the questions. Apart from entering, each handler first finds
 * the caller's own seat through ownPart, then checks phase and seat, and only then changes
 * anything. Entering and submitting expect to be repeated after a lost reply: a repeat finds the
 * earlier result and is neither charged nor counted again.
 */
#include <algorithm>

#include "server/call.h"
#include "server/matches/matches.h"
#include "server/questions/asking.h"
#include "server/repetition.h"
#include "server/rewards.h"
#include "server/tournaments/tournament_view.h"
#include "server/tournaments/tournaments.h"

// The requests of the tournaments, in front of their rules.
namespace velmora::server {

namespace {

using Phase = Tournament::Phase;

constexpr Phrase kStillWaiting{
    "ننتظر بقية اللاعبين. ستبدأ البطولة بعد قليل.",
    "منتظر بقیهٔ بازیکنان هستیم. مسابقه به‌زودی شروع می‌شود.",
    "We're waiting for the other players. The tournament starts soon."};
constexpr Phrase kOver{"انتهت هذه البطولة.", "این مسابقه تمام شده است.", "This tournament is over."};
constexpr Phrase kPlayed{"انتهى دورك في هذه البطولة.", "نوبت شما در این مسابقه تمام شده است.",
                         "Your game in this tournament is over."};

// Both are references into the world's tournament, so what a handler writes through them is the
// record itself, even when the binding is const.
struct Part {
  Tournament& tournament;
  Seat& seat;
};

// The two user fields may be missing, but one that is given must name the caller. A tournament in
// which the caller has no seat is refused like a game that doesn't exist.
Part ownPart(Call& call) {
  for (const char* field : {"user_id", "my_user_id"})
    if (const auto id = call.id(field); id && id != call.me().id) throw Refusal(phrases::kNoSuchPlayer);
  auto& tournament = call.world.tournament(call.id("tournament_id"));
  auto* seat = tournament.seatOf(call.me().id);
  if (!seat) throw Refusal(phrases::kNoSuchGame);
  return {tournament, *seat};
}

void mustRun(const Tournament& tournament) {
  if (tournament.phase == Phase::Waiting) throw Refusal(kStillWaiting);
  if (tournament.phase == Phase::Finished) throw Refusal(kOver);
}

// Level and game limit are checked before anything is paid, so a refusal there costs no heart and
// no advert. The tap is tied to the tournament last, when its id is known; enteredBefore looks it
// up by the same tap.
Tournament& enter(Call& call) {
  constexpr int kMoves = 6;  // with so many games to go on with, clients begin no new one
  auto& me = call.me();
  if (me.level < kTournamentLevel) throw Refusal(phrases::kLevelTooLow);
  if (movesToMake(call.world, me) >= kMoves) throw Refusal(phrases::kGameLimit);
  if (call.flag("view_ad")) {
    acceptAdvert(me, call.form["ad_key"]);
    useVideoEntry(me);
  } else {
    payHeart(me);
  }
  auto& tournament = attend(call.world, me);
  keep(call, tap(call), tournament.id);
  return tournament;
}

// Whoever asks again because the reply got lost. Those who have found their way and played there since, or
// come when it is over, want another one.
Tournament* enteredBefore(Call& call) {
  const auto id = ledTo(call, tap(call));
  if (id.isNull()) return nullptr;
  auto& tournament = call.world.tournament(id.toInt64());
  const auto* seat = tournament.seatOf(call.me().id);
  // The end counts only once the tournament has left the waiting phase, because until then endsAt
  // may still be its initial 0, which would look long past.
  const bool over = tournament.phase != Phase::Waiting && tournament.endsAt <= now();
  return !seat || over || seat->done() ? nullptr : &tournament;
}

// For a repeated request enter is skipped altogether, so neither heart nor advert is used twice.
// The hearts and video entries in the reply are read after that, and so show what entering has
// cost.
Json takePart(Call& call) {
  auto* before = enteredBefore(call);
  auto& tournament = before ? *before : enter(call);
  auto& me = call.me();
  growHearts(me);
  const auto videos = videoEntries(me);
  return Json::object({{"tournament", sealedTournament(call.world, tournament, *tournament.seatOf(me.id))},
                       {"new_hearts", me.hearts},
                       {"last_heart_revived_at", me.heartsAt},
                       {"remaining_advertise_times", videos.left},
                       {"next_advertise_at", videos.nextAt}});
}

Json fetch(Call& call) {
  const auto [tournament, seat] = ownPart(call);
  return Json::object({{"tournament", sealedTournament(call.world, tournament, seat)}});
}

Json questions(Call& call, const Tournament& tournament) {
  Json views = Json::array();
  for (const auto& [category, id] : tournament.questions) {
    views.add(questionView(call.world, call.world.question(id), category, call.me().edition, true));
    views.at(views.size() - 1).erase("time");  // clients would take it for the time that the answer took
  }
  return views;
}

// Nothing is noted on the seat, so a player who lost the reply can begin again. Beginning must
// happen before endsAt, but it keeps the tournament open for at least 360 seconds from now:
// whoever begins 10 seconds before the end has until 350 seconds after it. The larger value is
// kept, so a later time that is already set isn't shortened.
Json begin(Call& call) {
  auto [tournament, seat] = ownPart(call);
  mustRun(tournament);
  if (seat.done()) throw Refusal(kPlayed);
  if (tournament.endsAt <= now()) throw Refusal(kOver);
  // Whoever begins in time may also finish, reading each answer at leisure.
  tournament.openUntil = std::max(tournament.openUntil, now() + 2 * kTournamentClock);
  return Json::object({{"questions", questions(call, tournament)}});
}

// The questions to look at again, with the player's own choices.
Json review(Call& call) {
  const auto [tournament, seat] = ownPart(call);
  if (tournament.phase == Phase::Waiting) throw Refusal(kStillWaiting);
  constexpr int kNone = -1;
  Json answers = Json::array();
  for (size_t i = 0; i < tournament.questions.size(); ++i) {
    // Seats can hold fewer choices than there are questions, as when the player hasn't played.
    // Those places count as 0, and 0 goes out as -1: stored choices 2, 0 for three questions
    // become 2, -1, -1.
    const int choice = i < seat.choices.size() ? seat.choices[i] : 0;
    answers.add(Json::object({{"answer", choice ? choice : kNone}}));
  }
  return Json::object({{"questions", questions(call, tournament)}, {"my_answers", answers}});
}

Json quit(Call& call) {
  auto [tournament, seat] = ownPart(call);
  // This comes before the check of the phase, so that a repeated request still succeeds when the
  // tournament has finished meanwhile.
  if (seat.gaveUp) return {};  // asked again
  mustRun(tournament);
  if (seat.played) throw Refusal(kPlayed);
  giveUp(call.world, tournament, seat);
  return {};
}

// Scores the one game that a seat gets. The choices, the asked ids and the tournament's questions
// are matched by index, so their order must stay the same throughout. The caller makes sure that
// the seat hasn't played yet, since a second run would charge hints and note answers again.
void count(Call& call, Tournament& tournament, Seat& seat) {
  mustRun(tournament);
  if (seat.gaveUp) throw Refusal(kPlayed);
  auto& me = call.me();
  std::vector<int64_t> asked;
  for (const auto& question : tournament.questions) asked.push_back(question.id);
  const auto answers = answersTo(asked, Json::parse(call.text("answers")).value_or(Json()));
  std::vector<int> choices;
  for (size_t i = 0; i < answers.size(); ++i) {
    const int answer = answers[i]["answer"].toInt(0);
    const bool answered =
        answers[i]["status"].toInt(0);  // a question that was never shown names a choice too
    // Three cases: status 1 with answer 3 stores 3 and is noted; status 0 with answer 0 stores 0
    // and is noted too, as a question left unanswered; status 0 with answer 3 stores 0 and is not
    // noted. Clamping keeps stored choices within 0 to 4 whatever the client sends.
    choices.push_back(answered ? std::clamp(answer, 0, 4) : 0);
    if (answered || !answer)
      noteAnswer(call.world, me.id, tournament.questions[i].category, asked[i],
                 choices[i] == call.world.question(asked[i]).correct);
  }
  takeCoins(me, hintCost(call.world, answers));
  noteReports(call.world, me.id, answers);
  // Without a total time from the client the whole clock of 180 seconds counts, which is the
  // slowest full game and so brings no advantage in a tie.
  play(call.world, tournament, seat, choices, call.form["total_time"].toInt(kTournamentClock));
}

Json submit(Call& call) {
  auto [tournament, seat] = ownPart(call);
  if (!seat.played) count(call, tournament, seat);  // else the reply was lost, and the game comes once more
  const auto& me = call.me();
  return Json::object({{"new_coin", me.coins}, {"current_xp", me.xp}, {"max_xp", maxXp(me.level)}});
}

}  // namespace

std::vector<Route> tournamentRoutes() {
  return {{"/tournament/attend", takePart},     {"/tournament/fetch", fetch}, {"/tournament/play", begin},
          {"/tournament/cache/update", review}, {"/tournament/giveup", quit}, {"/tournament/submit", submit}};
}

}  // namespace velmora::server
