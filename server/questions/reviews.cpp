/*
 * Leads the questions of players from the draft to the verdict. sendIn and sendAgain write the
 * words and call `begin`, which sets the question to NotYet and plans a review by one of the
 * server's own players. Verdicts of people and of bots both go through `review`, and after each
 * that counts `decide` either plans the next bot or, at three, accepts or declines. The `reviews`
 * table holds one player's verdict on one question; Open means given out and not yet judged,
 * Skipped means seen but not counted.
 */
#include "server/questions/reviews.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "server/chance.h"
#include "server/client_config.h"
#include "server/due.h"
#include "server/inbox.h"
#include "server/players/people.h"
#include "server/questions/question_check.h"
#include "server/scores.h"

namespace velmora::server {

namespace {

constexpr int kVerdicts = 3;  // that decide
constexpr int kADay = 10;     // questions of one writer, since nobody can tell all the senseless ones

constexpr Phrase kNothingToReview{"لا توجد أسئلة للمراجعة الآن. عد لاحقا.",
                                  "الان سؤالی برای بررسی نمانده است. بعدا دوباره سر بزنید.",
                                  "There are no questions left to review. Please come back later."};
constexpr Phrase kAccepted{"سؤالك دخل اللعبة!", "سؤال شما وارد بازی شد!", "Your question is in the game!"};
constexpr Phrase kInReview{"لم يعد تعديل هذا السؤال ممكنا.",
                           "این سؤال را دیگر نمی‌توان عوض کرد.",
                           "This question can't be changed any more."};
constexpr Phrase kEnoughToday{
    "أرسلت أسئلة كثيرة اليوم. أرسل المزيد غدا.",
    "امروز سؤال‌های زیادی فرستاده‌اید. فردا باز هم بفرستید.",
    "You've sent many questions today. You can send more tomorrow."};

void write(World& world, Question& question, const Draft& draft) {
  const auto inAll = [](const std::string& text) { return Words{text, text, text}; };
  // The source goes with the category, since the queries for questions to ask look for both. The
  // category must have been checked by `fitting`.
  question.source = world.questions.category(draft.category)->source;
  question.category = draft.category;
  question.text = inAll(draft.question);
  std::ranges::transform(draft.choices, question.choices.begin(), inAll);
}

bool saysTheSame(World& world, const Question& question, const Draft& draft) {
  // Works on a copy, in which the draft replaces words, category and source. The comparison takes
  // in every field, but the others were copied and are equal anyway.
  Question other = question;
  write(world, other, draft);
  return other == question;
}

// The server's own players take their time. With what their like has written they wait for somebody else's
// verdict, and then a day, so that people always find something to review.
void awaitOwnPlayer(World& world, const Question& question) {
  constexpr int kMinute = 60'000, kDay = 86'400'000;
  // With the chance below, a person's question waits between two and six minutes for the next bot,
  // a bot's question a day and up to four minutes.
  const int delay = world.player(question.writer).bot ? kDay : 2 * kMinute;
  plan(world, Due::Review, question.id, Clock::unixMilliseconds() + delay + chance(4 * kMinute));
}

// One that is mended counts once more only on another day.
void begin(World& world, Question& question) {
  constexpr const char* kToday =
      "SELECT COUNT(*) AS questions FROM questions WHERE writer AND writer = ? AND sent_at >= ? AND id != ?";
  // The question itself isn't counted, so the tenth of a day still passes and the eleventh is
  // refused. The day is that of the last sending, as `sentAt` is set anew below.
  if (world.row(kToday, {question.writer, midnight(), question.id})["questions"].toInt() >= kADay)
    throw Refusal(kEnoughToday);
  question.judged = Judged::NotYet;
  // Found once, when the words are in place, and stored. reviewByOwnPlayer only reads it, so all
  // bots agree on a question.
  question.flaw = flawIn(world, question);
  question.sentAt = now();
  awaitOwnPlayer(world, question);
}

Draft fitting(World& world, const Player& writer, const Draft& draft) {
  const auto* category = world.questions.category(draft.category);
  if (!category || category->edition != writer.edition) throw Refusal(phrases::kNoSuchCategory);
  return checked(draft);
}

void accept(World& world, Question& question, double answeredRight) {
  question.judged = Judged::Accepted;
  // With three verdicts: all answered right gives 1, one or two right give 2 (2 * 2/3 rounds to
  // 1), none gives 3.
  question.difficulty = 3 - static_cast<int>(std::lround(2 * answeredRight));
  // Players would soon know that the first choice of such a question is right.
  question.correct = 1 + chance(static_cast<int>(question.choices.size()));
  // Trades the right choice, until now the first, with the one at the drawn place. If that is the
  // first too, nothing moves.
  std::swap(question.choices[0], question.choices[static_cast<size_t>(question.correct - 1)]);
  auto& writer = world.player(question.writer);
  writer.coins += kQuestionReward;
  ++writer.writingScore;
  tellOfCoins(world, writer, kAccepted, question.text.in(writer.edition), kQuestionReward);
}

void decline(World& world, Question& question) {
  // The reason named most often wins. 0, for no reason, sorts last and is taken only when nobody
  // gave another.
  constexpr const char* kReasons =
      "SELECT reason FROM reviews WHERE question = ? AND verdict = ? GROUP BY reason "
      "ORDER BY reason = 0, COUNT(*) DESC";
  question.judged = Judged::Declined;
  question.reason = world.row(kReasons, {question.id, static_cast<int>(Verdict::Declined)})["reason"].toInt();
}

void decide(World& world, Question& question) {
  constexpr const char* kCount =
      "SELECT COUNT(*) AS verdicts, SUM(verdict = ?2) AS accepted, AVG(answered) AS answered FROM reviews "
      "WHERE question = ?1 AND verdict IN (?2, ?3)";
  const auto count = world.row(
      kCount, {question.id, static_cast<int>(Verdict::Accepted), static_cast<int>(Verdict::Declined)});
  // Open and skipped reviews aren't among the verdicts. Until there are three, each one starts the
  // wait for the next bot again.
  if (count["verdicts"].toInt() < kVerdicts) return awaitOwnPlayer(world, question);
  plan(world, Due::Review, question.id, 0);
  // Two of three are enough: 2 * 2 is more than 3, 2 * 1 isn't.
  if (2 * count["accepted"].toInt() > kVerdicts)
    accept(world, question, count["answered"].toDouble());
  else
    decline(world, question);
}

}  // namespace

void sendIn(World& world, const Player& writer, const Draft& draft) {
  Question question{.writer = writer.id};
  // `fitting` throws before anything is stored when the category or the texts won't do.
  write(world, question, fitting(world, writer, draft));
  // Begun only after it is added, as the daily count, the search for repetitions and the planned
  // review all go by its id.
  begin(world, world.add(question));
}

void sendAgain(World& world, const Player& writer, Question& declined, const Draft& mended) {
  if (declined.writer != writer.id) throw Refusal(phrases::kNoSuchQuestion);
  const Draft fit = fitting(world, writer, mended);
  // The same words again, while they wait for verdicts, are a repeated request whose first reply
  // may not have arrived. It succeeds without a new start or a new count.
  if (declined.judged == Judged::NotYet && saysTheSame(world, declined, fit)) return;
  if (declined.judged != Judged::Declined) throw Refusal(kInReview);
  write(world, declined, fit);
  // What was said of the former words doesn't count for these, and who has read those gets others.
  world.run("UPDATE reviews SET verdict = ? WHERE question = ?",
            {static_cast<int>(Verdict::Skipped), declined.id});
  begin(world, declined);
}

// Gives the reviewer a question and notes it as Open, so that asking again without a verdict
// brings the same one. SQLite puts NULL last in descending order, so an open review comes before
// those not yet given out. After it come people's questions, then those of bots that are still
// undecided. Category 0 stands for all of the reviewer's edition, and a category of another
// edition leaves nothing to find.
const Question& nextToReview(World& world, const Player& reviewer, int category) {
  // People wait for an answer, the server's own players don't. What those have written stays to be read after
  // it is decided, so that there is always something.
  constexpr const char* kNext =
      "SELECT questions.id FROM questions JOIN players ON players.id = writer "
      "LEFT JOIN reviews ON question = questions.id AND player = ?1 "
      "WHERE writer AND (judged = 1 OR bot) AND category IN (SELECT value FROM json_each(?2)) "
      "AND writer != ?1 AND (verdict IS NULL OR verdict = ?3) "
      "ORDER BY verdict DESC, bot, judged != 1, RANDOM() LIMIT 1";
  // The list goes into the query as one JSON text, which json_each takes apart, as its length
  // varies.
  Json categories = Json::array();
  for (const int offered : world.questions.offered(reviewer.edition))
    if (!category || category == offered) categories.add(offered);
  const auto next = world.row(kNext, {reviewer.id, categories.dump(), static_cast<int>(Verdict::Open)});
  if (next.isNull()) throw Refusal(kNothingToReview);
  world.run("INSERT OR IGNORE INTO reviews VALUES (?, ?, ?, 0, 0)",
            {reviewer.id, next["id"], static_cast<int>(Verdict::Open)});
  return world.question(next["id"].toInt64());
}

void review(World& world, Player& reviewer, Question& question, const Review& review) {
  world.run("INSERT OR REPLACE INTO reviews VALUES (?, ?, ?, ?, ?)",
            {reviewer.id, question.id, static_cast<int>(review.verdict), review.reason, review.answered});
  // Skipping brings no coins, but the row stays, so the question isn't offered to this player
  // again.
  if (review.verdict == Verdict::Skipped) return;
  reviewer.coins += kReviewReward;
  // A bot's question can still be reviewed after it is decided. That pays the reviewer but changes
  // neither the result nor the writer's reward.
  if (question.judged == Judged::NotYet) decide(world, question);
}

void sendOwnPlayersQuestions(World& world) {
  for (const auto edition : {Edition::Arabic, Edition::Persian, Edition::English}) {
    const auto writers =
        world.rows("SELECT id FROM players WHERE bot AND edition = ?", {static_cast<int>(edition)});
    for (auto& question : world.questions.ofOwnPlayers(edition)) {
      // Their ids are fixed, so a later call adds only what is new in the files and leaves alone
      // what is stored and perhaps already judged.
      if (!world.row("SELECT 1 FROM questions WHERE id = ?", {question.id}).isNull()) continue;
      // Spreads the questions over the bots of the edition by id: with four of them, 900001 goes
      // to the second and 900002 to the third.
      question.writer = writers[static_cast<size_t>(question.id) % writers.size()]["id"].toInt64();
      question.sentAt = now();
      world.add(std::move(question));
    }
  }
}

// Lets people review the decided questions of bots again by deleting the old verdicts, without
// which nextToReview would pass over them. A thirtieth of them has its turn each day: on day
// 20000, whose remainder is 20, it is the ids like 900020. Open reviews stay, as their players may
// still send a verdict, and so do those of undecided questions, whose verdicts are still being
// counted.
void offerAgain(World& world) {
  constexpr int kDays = 30;
  world.run(
      "DELETE FROM reviews WHERE verdict != ? AND question IN (SELECT questions.id FROM questions "
      "JOIN players ON players.id = writer WHERE writer AND bot AND judged != 1 AND questions.id % ? = ?)",
      {static_cast<int>(Verdict::Open), kDays, number(Period::Day) % kDays});
}

void reviewByOwnPlayer(World& world, Question& question) {
  // A bot without a review of this question comes first, the writer is left out. Only when all
  // others have one is a bot drawn again.
  constexpr const char* kReviewer =
      "SELECT id FROM players LEFT JOIN reviews ON player = id AND question = ?1 "
      "WHERE bot AND edition = ?2 AND id != ?3 ORDER BY verdict IS NOT NULL, RANDOM() LIMIT 1";
  const auto edition = world.questions.category(question.category)->edition;
  const auto found = world.row(kReviewer, {question.id, static_cast<int>(edition), question.writer});
  // People may have decided the question since this review was planned.
  if (found.isNull() || question.judged != Judged::NotYet) return;
  auto& reviewer = world.player(found["id"].toInt64());
  // The verdict follows the flaw alone, while `answered` is drawn by the bot's skill in the
  // category. So bots have a say in the difficulty that `accept` works out. Through `review` this
  // may also decide the question or plan the next bot.
  review(world, reviewer, question,
         {.verdict = question.flaw ? Verdict::Declined : Verdict::Accepted,
          .reason = question.flaw,
          .answered = chance(100) < skillIn(reviewer, question.category)});
}

}  // namespace velmora::server
