/*
 * Judges other players' questions: choose a category, answer the card, then accept, decline with a
 * reason, or skip. The fixture opens the choice of categories directly, and a helper client writes
 * questions of the greatest length as somebody else. Coins are compared before and after to see
 * that a verdict is paid once, also when its reply is lost, the card is left halfway or another
 * page comes between. Since the next question is fetched while the old card still moves, some
 * tests tap and step by small times instead of waiting for calm.
 */
#include "features/factory/question_review.h"
#include "app/main_screen.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/question_rules.h"
#include "core/text/utf16.h"
#include "engine/preferences.h"
#include "features/factory/question_factory.h"
#include "storage/category_table.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"
#include "ui/loading.h"

using namespace velmora;

namespace {

using Localization::GetText;

// Paid for accepting and for declining. Skipping brings nothing.
constexpr int kVerdictCoins = 5;

// At the choice of a category, past the rules.
struct Reviewer : Customer {
  using Customer::Customer;

  void SetUp() override {
    Customer::SetUp();
    // Has to be set before the factory is opened, so that the rules don't stand in the way of the
    // categories.
    Preferences::setInt("QFAgreement", 1);
    QuestionFactoryController::Open(Stage::get().find<MainScreenState>()->parent)
        ->SetupReviewQuestion("FreeCoinScene");
    player.settle();
  }
  std::string question() const { return player.find("Question").need<Label>().text(); }
  // The verdicts are offered only after an answer, so one is given first. The tests don't care
  // whether it is right.
  void judge(const char* verdict) {
    press("Choice 2");
    press(verdict);
  }
  // As long as it can be, by somebody who waits for an answer.
  std::string longestQuestion(const std::string& word, const char* language = "ar") {
    PlayerClient writer(server.settings(), language);
    writer.signUp();
    writer.load();
    // Repeats the piece until the length is reached, cuts to one less and ends with a mark. For
    // length 5 and "ab" the text grows to "ababab", is cut to "abab" and becomes "abab!". Lengths
    // are in UTF-16 units, so Arabic letters count as one each and not as two bytes.
    auto filled = [](size_t length, const std::string& piece) {
      std::string text;
      while (Utf16::length(text) < length) text += piece;
      return std::string(Utf16::first(text, length - 1)) + "!";
    };
    PlayerClient::Form form{{"question", filled(kQuestionLength, word)},
                            {"category_id", std::to_string(CategoryTable().GetAllData(true)[0].id)}};
    // The leading digit keeps the four answers different from each other, although they are filled
    // with the same word.
    for (const char* choice : {"1", "2", "3", "4"})
      form[std::string("choice") + choice] = filled(kChoiceLength, choice + word);
    writer.data("/question/factory/new", form);
    return form["question"];
  }
  // The title alone isn't enough: a loading sign left over it would still block the player.
  bool isAtCategories() const { return player.sees("Choose_Category") && !Loading::IsActive(); }
};

struct ReviewInEachLanguage : Reviewer, testing::WithParamInterface<const char*> {
  ReviewInEachLanguage() : Reviewer(GetParam()) {}
  void look(const std::string& name) { picture(std::string("factory/review_") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(ReviewInEachLanguage, CardByCard) {
  const std::string longest = longestQuestion(GetText("Category") + " ", GetParam());
  const int before = coins();
  TutorialManager::ResetTutorial("18");
  look("categories");
  press("All_Cats");
  EXPECT_EQ(question(), longest) << "people come first";
  look("first_step");
  const Rect tip = player.find("Tip").screenRect();
  EXPECT_LE(tip.bottom(), kScreen.y);
  // The hint must not cover the answers it speaks of, even beside the longest question.
  for (const char* answer : {"Choice 1", "Choice 2", "Choice 3", "Choice 4"})
    EXPECT_FALSE(tip.overlaps(player.find(answer).screenRect())) << answer;
  press("FakeBkg");
  look("longest");
  // Tapped without waiting for calm, so that the picture at 0.4 seconds catches the answer before
  // the verdicts are there.
  player.tap("Choice 2");
  player.step(0.4);
  look("answered");
  player.settle();
  look("verdict");
  press("Accept");
  EXPECT_EQ(coins(), before + kVerdictCoins);
  EXPECT_EQ(player.find("Coins").inChildren<Label>()->text(), std::to_string(coins()));

  const std::string second = question();
  EXPECT_NE(second, longest);
  judge("Decline");
  look("reasons");
  // Taken from the loaded reasons, so the same line works in each language.
  const std::string reason = AssetUpdateManager::Instance().GetReasonData().at(1).title;
  press(reason);
  press("Confirm");
  look("sure");
  // Going back to the reasons drops the chosen one, which is why it is pressed again. Only "Yes"
  // sends the verdict: with the accepted card before it that makes 2 * 5 = 10 coins, and the
  // skipped card after it adds none.
  press("No");
  press(reason);
  press("Confirm");
  press("Yes");
  EXPECT_EQ(coins(), before + 2 * kVerdictCoins);
  EXPECT_NE(question(), second);
  judge("Skip");
  EXPECT_EQ(coins(), before + 2 * kVerdictCoins);
}

INSTANTIATE_TEST_SUITE_P(Languages, ReviewInEachLanguage, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return std::string(language.param); });

TEST_F(Reviewer, SeesTheWidestAnswerBesideItsMark) {
  longestQuestion("WWWWWWW");
  press("All_Cats");
  press("Choice 1");
  const auto& shown = *player.find("Right Answer").inChildren<Label>();
  EXPECT_LE(shown.layout().width(), shown.node().width());
  EXPECT_LE(shown.layout().height(), shown.node().height());
}

TEST_F(Reviewer, ReadsACategoryUntilNothingIsLeft) {
  press("تاريخ");
  std::set<std::string> read;
  // Skips until the popup with "OK" says that nothing is left. The insertion fails for a question
  // that was already shown, so this also proves that skipped ones don't come back.
  for (; !player.sees("OK"); judge("Skip")) EXPECT_TRUE(read.insert(question()).second) << question();
  EXPECT_GE(read.size(), 4u);
  picture("factory/review_nothing_left");
  press("OK");
  EXPECT_TRUE(isAtCategories());
  press("تاريخ");
  player.back();  // in place of the button
  player.settle();
  EXPECT_TRUE(isAtCategories());
  press("علوم");
  EXPECT_FALSE(player.sees("OK"));
}

// What is asked for meanwhile comes after the page was left.
TEST_F(Reviewer, LeavesWhileACardFlies) {
  press("تاريخ");
  press("Choice 1");
  // Each reply now takes half a second. The coins show that the verdict has been answered, and 0.2
  // seconds later the player leaves, while the next question is still on its way. The full second
  // after that lets it arrive at the categories, where it must not open a card.
  server.answerAfter(0.5);
  const int before = coins();
  player.tap("Accept");
  player.waitFor([&] { return coins() > before; }, "the reply to the verdict");
  player.step(0.2);
  EXPECT_FALSE(Loading::IsActive());
  player.back();
  player.step(1);
  EXPECT_TRUE(isAtCategories());
  player.settle();
  EXPECT_TRUE(isAtCategories());
  EXPECT_FALSE(player.sees("Question Card"));

  press("تاريخ");
  // The same again, but the player stays. The loading sign may appear for the late question and
  // has to go once it is there.
  press("Choice 1");
  const int now = coins();
  player.tap("Accept");
  player.waitFor([&] { return coins() > now; }, "the reply to the verdict");
  player.step(1);
  EXPECT_TRUE(Loading::IsActive()) << "the next question is late";
  player.settle();
  EXPECT_FALSE(Loading::IsActive());
  EXPECT_TRUE(player.sees("Choice 1"));
}

TEST_F(Reviewer, IsPaidOnceForAVerdictWhoseReplyGetsLost) {
  const int before = coins();
  press("تاريخ");
  const std::string first = question();
  // The server has taken the verdict and paid for it, though the game only sees an error. So the
  // question doesn't return, and together with the next verdict there are 10 coins and not 15.
  server.loseReply("/question/factory/review");
  judge("Accept");
  press("OK");
  EXPECT_TRUE(isAtCategories());
  press("تاريخ");
  EXPECT_NE(question(), first);
  judge("Accept");
  EXPECT_EQ(coins(), before + 2 * kVerdictCoins);

  const std::string third = question();
  // A refused verdict counts for nothing on the server, so the same question has to be offered
  // again.
  refuse("/question/factory/review", [&] { judge("Accept"); });
  EXPECT_TRUE(isAtCategories());
  press("تاريخ");
  EXPECT_EQ(question(), third) << "has no verdict yet";
}

TEST_F(Reviewer, AnswersAgainWhenAFriendsGiftCameBetween) {
  press("تاريخ");
  const std::string first = question();
  press("Choice 1");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");
  player.settle();
  // The page over the card takes its answered state away. The same question is shown afterwards,
  // and it has to be answered again before the verdict.
  EXPECT_FALSE(player.sees("Accept"));
  leave();
  EXPECT_EQ(question(), first);
  judge("Accept");
  EXPECT_NE(question(), first);
}
