/*
 * Follows questions written by players from sending through review to acceptance or rejection. The
 * writer sends drafts. Verdicts come either from other players, through pick and then judge, or
 * from the server's own people, who act once the clock has moved and the due work has run. Tests
 * that count on those people settle them first. Outcomes are read back from the writer's lists,
 * the coin balances and the database.
 */
#include "server/questions/reviews.h"
#include "server/days.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/questions/asking.h"
#include "server/questions/question_check.h"
#include "server/scores.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

constexpr int kSkip = 0, kDecline = 1, kAccept = 2;
constexpr int kHistory = 147, kUnclear = 5, kRepeated = 6;

struct Reviews : WorldTest {
  std::string writer = signUp("writer"), reader = signUp("reader");

  // The answer counts from 1, so "1" makes "Right" the correct choice. Tests overwrite single
  // fields with set to spoil or mend a draft.
  static Json draft(const std::string& question, int category = kHistory) {
    return Json::object({{"question", question},
                         {"choice1", "Right"},
                         {"choice2", "Wrong"},
                         {"choice3", "Wronger"},
                         {"choice4", "Wrongest"},
                         {"answer", "1"},
                         {"category_id", category}});
  }
  bool send(const Json& form) { return post("/question/factory/new", form, writer)["status"].toBool(); }
  // Category 0 doesn't tie the pick to one category: a reader gets questions of both 147 and 148
  // that way.
  Json pick(const std::string& player, int category = 0) {
    return post("/question/factory/pick", Json::object({{"category_id", category}}),
                player)["data"]["question"];
  }
  Json judge(const std::string& player, const Json& question, int status, int reason = 0) {
    return post(
        "/question/factory/review",
        Json::object({{"id", question["id"]}, {"status", status}, {"answer", 1}, {"reason_id", reason}}),
        player);
  }
  Json own() { return post("/question/factory/my", {}, writer)["data"]; }
  // The token is read without a check, so it must still be valid at the present clock.
  int64_t idOf(const std::string& token) { return world.tokens.readAccess(token)->player; }
  int coins(const std::string& token) { return world.player(idOf(token)).coins; }
  // Moves on by 360 seconds three times, 18 minutes in all, and runs the due work after each step.
  void letOwnPlayersReview() {
    for (int verdict = 0; verdict < 3; ++verdict) letPass(6 * 60);
  }
  // The clock moves first. Then due work runs until none is left, so work that falls due through
  // other work is done as well.
  void letPass(double seconds) {
    Clock::advance(seconds);
    while (doWhatIsDue(world)) continue;
  }
};

}  // namespace

TEST_F(Reviews, TellWhyAQuestionIsDeclinedAndAcceptItOnceMended) {
  world.work([&] { settlePeople(world); });
  // Both requests carry the id "tap", so both succeed but a single question waits afterwards.
  for (int time = 0; time < 2; ++time)  // its reply got lost
    ASSERT_TRUE(send(draft("Whaaaaat?").set("request_id", "tap")));
  Json waiting = own()["in_progress"];
  ASSERT_EQ(waiting.size(), 1u);
  EXPECT_EQ(waiting[0]["choices"][0].toText(), "Right");

  letOwnPlayersReview();
  Json declined = own()["rejected"];
  ASSERT_EQ(declined.size(), 1u);
  EXPECT_EQ(declined[0]["reason_id"].toInt(), kUnclear);
  EXPECT_EQ(declined[0]["answer"].toInt(), 1);

  const int before = coins(writer);
  const Json mended = draft("Who was the first caliph?").set("question_id", declined[0]["id"]);
  EXPECT_FALSE(post("/question/factory/edit", mended, reader)["status"].toBool()) << "somebody else's";
  // The same edit may be repeated while the question is still under review. Once it is accepted,
  // the identical form is refused, as the check further down shows.
  for (int time = 0; time < 2; ++time)
    EXPECT_TRUE(post("/question/factory/edit", mended, writer)["status"].toBool());
  letOwnPlayersReview();
  const Json accepted = own()["accepted"];
  ASSERT_EQ(accepted.size(), 1u);
  // The right choice is found through the 1-based answer and compared by its text, so the test
  // doesn't depend on the order in which choices are kept.
  EXPECT_EQ(accepted[0]["choices"][accepted[0]["answer"].toInt() - 1].toText(), "Right");
  // The balance was read after the rejection, so the 10 coins are for the acceptance alone, and
  // the repeated edit adds nothing.
  EXPECT_EQ(coins(writer), before + 10);
  EXPECT_EQ(world.player(idOf(writer)).writingScore, 1);
  EXPECT_FALSE(post("/question/factory/edit", mended, writer)["status"].toBool()) << "it is in the game now";

  // Differs from the accepted question by a second space and a capital letter, and still counts as
  // a repetition.
  ASSERT_TRUE(send(draft("Who was  the first Caliph?")));
  letOwnPlayersReview();
  EXPECT_EQ(own()["rejected"][0]["reason_id"].toInt(), kRepeated);
}

TEST_F(Reviews, AskAnAcceptedQuestionInItsLanguageAloneWithItsWritersName) {
  world.work([&] { settlePeople(world); });
  auto asked = [&](int category) { return leastSeen(world, category, 0).size(); };
  // Category 161 belongs to another language. Its count is taken as well, to show that accepting
  // an English question leaves it unchanged.
  const size_t english = asked(kHistory), arabic = asked(161);
  ASSERT_TRUE(send(draft("Who was the first caliph?")));
  EXPECT_EQ(asked(kHistory), english) << "not before it is accepted";
  letOwnPlayersReview();
  EXPECT_EQ(asked(kHistory), english + 1);
  EXPECT_EQ(asked(161), arabic);
  const auto& question = world.question(own()["accepted"][0]["id"].toInt64());
  const Json view = questionView(world, question, kHistory, Edition::English, true);
  EXPECT_EQ(view["created_by"].toText(), world.player(idOf(writer)).name);
}

TEST_F(Reviews, ShowNobodyAQuestionTwiceNorTheirOwn) {
  ASSERT_TRUE(send(draft("Who was the first caliph?")) && send(draft("Where does the Rhine begin?", 148)));
  EXPECT_TRUE(pick(writer).isNull());
  EXPECT_EQ(pick(reader, 148)["question"].toText(), "Where does the Rhine begin?");
  EXPECT_TRUE(pick(reader, 161).isNull()) << "a category of another language";
  // Either of the two questions may come first, so the checks below compare ids instead of
  // expecting a certain text.
  const Json first = pick(reader);
  EXPECT_EQ(pick(reader)["id"], first["id"]) << "the reply got lost, or the page was left";
  EXPECT_EQ(first["answer"].toInt(), 1);

  const int before = coins(reader);
  // Skipping pays nothing, but it does take the question off this reader's pile: the next pick
  // brings the other one, and after that nothing is left.
  EXPECT_EQ(judge(reader, first, kSkip)["data"]["new_coin"].toInt(), before);
  const Json second = pick(reader);
  EXPECT_NE(second["id"], first["id"]);
  // The second verdict is a repetition. Both replies show the same balance, 5 above the start, so
  // the review is paid once.
  for (int time = 0; time < 2; ++time)
    EXPECT_EQ(judge(reader, second, kAccept)["data"]["new_coin"].toInt(), before + 5);
  EXPECT_TRUE(pick(reader).isNull());

  const auto stranger = signUp("stranger");
  EXPECT_FALSE(judge(stranger, first, kAccept)["status"].toBool()) << "was never given it";
  // The reader has already skipped or accepted this question, yet it is still offered to others.
  EXPECT_EQ(pick(stranger, 148)["question"].toText(), "Where does the Rhine begin?");
}

TEST_F(Reviews, CountWhatMostOfThemSay) {
  ASSERT_TRUE(send(draft("Who was the first caliph?")));
  const char* devices[] = {"one", "two", "three"};
  // Two of three decline for reason 3, so the question is rejected for that reason despite the
  // acceptance in between. It has to stay in progress until the third verdict is in.
  const std::pair<int, int> verdicts[] = {{kDecline, 3}, {kAccept, 0}, {kDecline, 3}};
  for (size_t i = 0; i < std::size(verdicts); ++i) {
    EXPECT_EQ(own()["in_progress"].size(), 1u);
    // Each verdict needs a new player, because nobody is given the same question twice.
    const auto player = signUp(devices[i]);
    judge(player, pick(player), verdicts[i].first, verdicts[i].second);
  }
  EXPECT_EQ(own()["rejected"][0]["reason_id"].toInt(), 3);
}

TEST_F(Reviews, TakeNothingThatWouldBreakARound) {
  // 110 letters are the most that pass; one more is refused.
  const std::string longest(110, 'a');
  EXPECT_TRUE(send(draft(longest)));
  EXPECT_FALSE(send(draft(longest + "b")));
  // A space, a zero-width non-joiner and a line break leave nothing to read, so this counts as
  // empty.
  EXPECT_FALSE(send(draft(" \u200C\n")));
  EXPECT_FALSE(send(draft("Who?", 161))) << "a category of another language";
  EXPECT_FALSE(send(draft("Who?", 0)));
  // " Wrong " and the spelling with a zero-width character inside both equal choice2 once cleaned,
  // so a player would see two identical choices.
  for (const char* choice : {"", " \t", " Wrong ", "Wr\u200Cong", "A choice that is far too long"})
    EXPECT_FALSE(send(draft("Who?").set("choice1", choice))) << choice;
  EXPECT_FALSE(send(draft("Who?").set("choice1", "12").set("choice2", "۱۲"))) << "both are shown as 12";
  ASSERT_TRUE(send(draft("\nWho\n\n\nwas it?")));
  // Line breaks are trimmed at the ends and shrink to one space inside. The 110-letter question is
  // waiting too, so the first entry has to be the later one.
  EXPECT_EQ(own()["in_progress"][0]["question"].toText(), "Who was it?");
}

TEST_F(Reviews, HaveSomethingToReadInEveryCategoryOnTheFirstDay) {
  // Runs the preparation twice, as two starts of the server would.
  for (int start = 0; start < 2; ++start)
    world.work([&] {
      settlePeople(world);
      sendOwnPlayersQuestions(world);
    });
  for (const auto& category : world.questions.categories()) {
    SCOPED_TRACE(category.title.en);
    language = nameOf(category.edition);
    const auto player = post("/player/register/fast", Json::object({{"UDID", std::to_string(category.id)}}));
    const auto token = player["data"]["access_token"].toText();
    int read = 0;
    // Ends when nothing is left to pick. The verdict in the body is what moves it on, since an
    // unjudged question would be handed out again.
    for (Json one; !(one = pick(token, category.id)).isNull(); ++read) {
      EXPECT_EQ(one["category_id"].toInt(), category.id);
      Draft draft{.question = one["question"].toText()};
      for (size_t i = 0; i < draft.choices.size(); ++i) draft.choices[i] = one["choices"][i].toText();
      // The server's own questions have to pass the same check as those of players.
      EXPECT_NO_THROW(checked(draft)) << draft.question;
      judge(token, one, kAccept);
    }
    EXPECT_GE(read, 4);
  }
  language = "en";
  // SQL takes the writer column as a truth value here, so rows whose writer is null or 0 aren't
  // counted.
  auto count = [&](const char* which) {
    return world
        .row(std::string("SELECT COUNT(*) AS number FROM questions WHERE writer AND ") + which)["number"]
        .toInt();
  };
  letPass(20 * 3600);
  EXPECT_EQ(count("judged != 1"), 0) << "others come later that day";
  for (int day = 0; day < 2; ++day) letPass(25 * 3600);
  EXPECT_EQ(count("judged = 1"), 0);
  // As many questions are judged 2 as have a flaw, and the next check wants the reason to be that
  // very flaw.
  EXPECT_EQ(count("judged = 2"), count("flaw"));
  EXPECT_EQ(count("reason != flaw"), 0);

  const auto newcomer = idOf(signUp("newcomer"));
  auto readAll = [&] {
    // Makes a new token on each call, because more than a day passes before the last one.
    const auto token = world.tokens.access(Tokens::newSession(world.player(newcomer)));
    int read = 0;
    for (Json one; !(one = pick(token)).isNull(); ++read) judge(token, one, kAccept);
    return read;
  };
  EXPECT_GE(readAll(), 50) << "on a server that has long run";
  EXPECT_EQ(readAll(), 0);
  world.work([&] { planNextDay(world); });
  letPass(25 * 3600);
  EXPECT_GE(readAll(), 1) << "some come round again";
}

TEST_F(Reviews, TakeOnlySoManyOfOneWriterADay) {
  world.work([&] { settlePeople(world); });
  auto sent = [&] {
    int taken = 0;
    for (int i = 0; i < 30; ++i) taken += send(draft("Who was caliph number " + std::to_string(i) + "?"));
    return taken;
  };
  ASSERT_TRUE(send(draft("Whaaaaat?")));
  // The draft above already took one of the day's ten places, so nine of these thirty get through.
  EXPECT_EQ(sent(), 9);
  letOwnPlayersReview();
  // Reviewed questions still count towards the day, so a verdict frees no place. Mending a
  // rejected one needs none.
  EXPECT_EQ(sent(), 0);
  EXPECT_TRUE(post("/question/factory/edit",
                   draft("Who was the first caliph?").set("question_id", own()["rejected"][0]["id"]),
                   writer)["status"]
                  .toBool());
  // The id is read while the token is valid; after the jump to the day's end a new token is made
  // from it.
  const auto id = idOf(writer);
  Clock::advance(static_cast<double>(endOf(Period::Day) - now()));
  writer = world.tokens.access(Tokens::newSession(world.player(id)));
  // Some of these texts were sent the day before. They are taken all the same, as repetitions are
  // sorted out in review and not on sending.
  EXPECT_EQ(sent(), 10);
}

TEST_F(Reviews, AcceptAQuestionThatWasSentTwiceOnce) {
  world.work([&] { settlePeople(world); });
  const int before = coins(writer);
  // No request id is sent, so these are three separate questions under review at the same time.
  // One is accepted and paid; a rejected one is marked as repeated.
  for (const char* words :
       {"Who was the first caliph?", "Who was the first caliph?", "who was the  first Caliph?"})
    ASSERT_TRUE(send(draft(words)));
  letOwnPlayersReview();
  EXPECT_EQ(own()["accepted"].size(), 1u);
  EXPECT_EQ(own()["rejected"][0]["reason_id"].toInt(), kRepeated);
  EXPECT_EQ(coins(writer), before + 10);
}
