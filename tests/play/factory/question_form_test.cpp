/*
 * Tries the form for own questions under trouble: refused requests, lost replies, absences, links
 * that open other pages over it, and texts of extreme size. The fixture agrees to the rules
 * beforehand and stops at the open form, while the tests of the rules themselves use the plain
 * base and meet them. What the server really holds is asked through a second client with the same
 * access token, so a question that was stored twice can't hide behind what the screen shows.
 */
#include "engine/preferences.h"
#include "platform/links.h"
#include "support/question_writer.h"
#include "ui/deep_link_manager.h"
#include "ui/tutorial_manager.h"

using namespace velmora;

namespace {

// At the form, past the rules.
struct QuestionForm : QuestionWriter {
  // Kept because a test puts its own function in the place of this global one. The destructor
  // gives it back even when that test fails halfway.
  std::function<bool(const std::string&)> opener = Links::opener;

  void SetUp() override {
    QuestionWriter::SetUp();
    // Stands for an earlier agreement, so that entering the factory leads past the rules to its
    // menu.
    Preferences::setInt("QFAgreement", 1);
    enterFactory();
    press("Write Question");
    press("Category");
  }
  ~QuestionForm() override { Links::opener = opener; }

  // The same player on another device.
  Json onTablet(const std::string& path, const PlayerClient::Form& form = {}) {
    PlayerClient tablet(server.settings());
    // With the token of the running game the client acts for the same player, without a sign-up of
    // its own.
    tablet.accessToken = Network::accessToken();
    return tablet.data(path, form);
  }
  Json inReview() { return onTablet("/question/factory/my")["in_progress"]; }
};

}  // namespace

TEST_F(QuestionForm, KeepsWhatIsTypedUntilItHasBeenSent) {
  press("Send Question");
  EXPECT_TRUE(player.sees(text("Fill_Your_Choices") + "\n" + text("Write_Your_Question")));
  press("OK");
  const auto& [language, question, answers, slip] = kDrafts[0];
  write(question, answers);
  EXPECT_EQ(in("Question Text"), question);

  press("Change Category");
  press("تاريخ");
  press("تاريخ");  // not that one after all
  // The second tap has taken the choice back, so nothing is chosen here and the list must stay
  // open for the next press.
  player.tap("Choose");
  press("علوم");
  press("Choose");
  EXPECT_TRUE(player.sees(text("Category") + ": علوم"));
  const auto science = Preferences::getInt("SelectedCategory");
  leave();  // the same on the page before
  press("تاريخ");
  const auto history = Preferences::getInt("SelectedCategory");
  EXPECT_NE(history, science);
  EXPECT_EQ(in("Question Text"), question);
  // Now the preference says science while the form shows history. The check at the end expects
  // history, so the form has to send what it shows and not what the preference holds.
  Preferences::setInt("SelectedCategory", static_cast<int>(science));  // as a review by way of a link does

  Links::opener = [](const std::string& address) { return address.starts_with("https://"); };
  press("Random Topic");
  leaveFor(600);  // reading an article
  player.settle();
  EXPECT_EQ(in("Wrong Answer 3"), answers[3]);

  // Three attempts follow: the first is refused, the second reaches the server but its reply is
  // lost, and the third is thanked for. The text must stay in the form until then, and the server
  // must count the second and third as one question.
  refuse("/question/factory/new", [&] { press("Send Question"); });
  server.loseReply("/question/factory/new");
  press("Send Question");
  press("OK");
  EXPECT_EQ(in("Question Text"), question);
  press("Send Question");
  EXPECT_TRUE(player.sees("Your_Question_Submited"));
  press("OK");
  EXPECT_EQ(in("Question Text"), "");
  ASSERT_EQ(inReview().size(), 1u) << "sent twice because the first reply got lost";
  EXPECT_EQ(inReview()[0]["category_id"].toInt64(), history) << "as the form says";
}

TEST_F(QuestionForm, HasTheRulesAtHand) {
  press("Info Button");
  picture("factory/rules_again");
  EXPECT_TRUE(player.sees("Factory_Rule1") && player.sees("Factory_Rule4"));
  press("Close");
  EXPECT_TRUE(player.sees("Send Question"));
}

TEST_F(QuestionForm, GrowsWithAQuestionOfManyLines) {
  player.type("Question Text", std::string(200, 'W') + "\n");
  // Of the 200 letters and the line break 110 letters are kept. They are single bytes, so size()
  // counts characters here.
  EXPECT_EQ(in("Question Text").size(), 110u);
  picture("factory/longest");
  const Rect field = player.find("Question Text").screenRect(),
             send = player.find("Send Question").screenRect();
  EXPECT_GT(field.height, 300);
  EXPECT_LT(send.bottom(), kScreen.y);
  // The caret must move by the lines as shown, since the text has no line breaks of its own.
  // Erasing leaves 109 letters, so without the two steps up the new letter would stand at 109.
  // Below 80 it proves that the caret has moved back.
  auto& typed = player.find("Question Text").need<InputField>();
  typed.key(Key::Up);
  typed.key(Key::Up);
  typed.key(Key::Erase);
  typed.typed("ك");
  EXPECT_LT(typed.text().find("ك"), 80u);
}

TEST_F(QuestionForm, MendsAQuestionAlsoWhenAFriendsGiftComesBetween) {
  write(kDrafts[0].slip, kDrafts[0].answers);
  press("Send Question");
  press("OK");
  letOthersReview();
  leave();
  leave();
  press("My Questions");
  press("Declined");
  press("Edit Question");
  // The link opens another page over the form while a declined question is being edited. After
  // leaving that page the form must still be editing it, or the next request would go to the path
  // for new questions.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");
  player.settle();
  leave();
  player.type("Question Text", kDrafts[0].question);
  // The same troubles as for a new question: refused, then stored with its reply lost, then sent
  // once more. One question in review is the right outcome.
  refuse("/question/factory/edit", [&] { press("Send Question"); });
  server.loseReply("/question/factory/edit");
  press("Send Question");
  press("OK");
  press("Send Question");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");  // over the thanks for it
  player.settle();
  leave();
  EXPECT_TRUE(player.sees("My_Questions"));
  EXPECT_EQ(inReview().size(), 1u);

  leave();
  press("Write Question");
  press("Category");
  EXPECT_EQ(in("Question Text"), "") << "a new one";
}

TEST_F(QuestionForm, HasManyBeforeIt) {
  const auto category = std::to_string(Preferences::getInt("SelectedCategory"));
  // Sent past the form, which would take far longer. The list shows the newest first, so number 10
  // is in sight and number 1 only after two long drags. The question mark right after the number
  // keeps "1" from also matching "10".
  for (int number = 1; number <= 10; ++number)
    onTablet("/question/factory/new", {{"question", "ما اسم الرئيس رقم " + std::to_string(number) + "؟"},
                                       {"choice1", "سامي"},
                                       {"choice2", "عمر"},
                                       {"choice3", "علي"},
                                       {"choice4", "نور"},
                                       {"answer", "1"},
                                       {"category_id", category}});
  leave();
  leave();
  press("My Questions");
  picture("factory/many");
  EXPECT_TRUE(player.sees("ما اسم الرئيس رقم 10؟"));
  EXPECT_FALSE(player.sees("ما اسم الرئيس رقم 1؟"));
  player.drag({540, 1700}, {540, 100});
  player.drag({540, 1700}, {540, 100});
  player.settle();
  press("ما اسم الرئيس رقم 1؟");
  EXPECT_TRUE(player.sees("عمر"));
  EXPECT_FALSE(player.sees("Report")) << "only for what is in the game";
  leave();
  press("Declined");
  EXPECT_TRUE(player.sees("No_Questions"));
  picture("factory/none");
}

TEST_F(QuestionForm, IsFollowedByARowThatHoldsTheWidestQuestion) {
  // As many of the widest letter as the form lets through. The label's laid out text is then
  // measured against the room its node has in the row.
  write(std::string(110, 'W'), kDrafts[0].answers);
  press("Send Question");
  press("OK");
  leave();
  leave();
  press("My Questions");
  const auto& shown = *player.find("Own Question").inChildren<Label>();
  EXPECT_LE(shown.layout().width(), shown.node().width());
}

using FactoryRules = QuestionWriter;
TEST_F(FactoryRules, LetNobodyInWhoDoesNotAcceptThem) {
  press("Settings");
  for (int time = 0; time < 2; ++time) {
    press("Question Factory");
    EXPECT_TRUE(player.sees("Factory_Rules"));
    press("Confirm Rules");  // does nothing yet
    // The first round leaves by the button and the second by the back key. Both have to end at the
    // settings, from where the factory was entered.
    time ? leave() : press("Close");
    EXPECT_TRUE(player.sees("Game Settings")) << "back where the way begins";
  }
  press("Question Factory");
  press("Agree");
  // The second press takes the agreement back, so confirming must again do nothing. Only the
  // single press further down lets the player in, and the next visit no longer asks.
  press("Agree");
  press("Confirm Rules");
  EXPECT_TRUE(player.sees("Factory_Rules"));
  press("Agree");
  press("Confirm Rules");
  EXPECT_FALSE(player.sees("Factory_Rules"));
  leave();
  press("Question Factory");
  EXPECT_FALSE(player.sees("Factory_Rules"));
}

TEST_F(FactoryRules, AreFollowedByTheFirstSteps) {
  // Both hints are made new again, so that they show: the first in the menu, the second after the
  // player has looked at the categories and come back.
  for (const char* step : {"15", "16"}) TutorialManager::ResetTutorial(step);
  enterFactory();
  press("Agree");
  press("Confirm Rules");
  picture("factory/first_step");
  EXPECT_TRUE(player.sees("Tutorial15_Text"));
  press("Write Question");
  EXPECT_TRUE(player.sees("Choose_Category"));
  leave();
  picture("factory/second_step");
  EXPECT_TRUE(player.sees("Tutorial16_Text"));
}
