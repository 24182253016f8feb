/*
 * Follows a player's own question from the rules through the form and the review until a game asks
 * it. One test takes a draft in each language all that way: a version with a slip is declined,
 * mended, accepted and then met in a round. The others start at the form or before the rules and
 * try lost replies, long texts, interruptions and long lists. Reviews need time to pass on the
 * server, and the list of questions is opened anew to show their outcome.
 */
#include "app/match_player.h"
#include "core/localization.h"
#include "engine/input_field.h"
#include "engine/preferences.h"
#include "features/settings/deep_link_manager.h"
#include "model/current_game_holder.h"
#include "platform/links.h"
#include "support/customer.h"
#include "ui/tutorial_manager.h"

using namespace velmora;

namespace {

// What somebody writes in each language, with what makes typing hard.
struct Draft {
  // Chooses the language of the device and also names the pictures and the test, so it has to
  // consist of characters that a test's name may have.
  const char* language;
  std::string question;
  std::array<std::string, 4> answers;
  std::string slip;  // into which a key got stuck
};
void PrintTo(const Draft& draft, std::ostream* out) { *out << draft.language; }

// The full questions stay below the 110 characters that the form keeps. A longer one would be cut,
// and the search for it in the game compares the whole text.
const Draft kDrafts[] = {
    {"ar",
     "ما اسم العنصر الكيميائي الذي يرمز إليه بالحرفين (Au) في الجدول الدوري، وقد تنافس الناس عليه منذ القدم؟",
     {"الذهب", "الفضة (Ag)", "النحاس", "الحديد"},
     "ما هو العنصررررر الذي رمزه (Au)؟"},
    {"fa",
     R"(کدام عنصر در جدول تناوبی با نشانهٔ (Au) نوشته می‌شود و مردم از قدیم با آن سکه و زیور می‌ساخته‌اند؟)",
     {"طلا", "نقره (Ag)", "مس", "آهن"},
     "نشانهٔ کدام عنصرررررر در جدول تناوبی (Au) است؟"},
    {"en",
     "Which chemical element is written as \"Au\" (from its Latin name) and has been made into coins for "
     "ages?",
     {"Gold", "Silver (Ag)", "Copper", "Iron"},
     "Which elementttttt is written as \"Au\"?"}};
// In the order of Draft::answers, whose first entry is the right one.
constexpr const char* kFields[] = {"Right Answer", "Wrong Answer 1", "Wrong Answer 2", "Wrong Answer 3"};

struct QuestionWriter : Customer {
  using Customer::Customer;

  void enterFactory() {
    press("Settings");
    press("Question Factory");
  }
  void write(const std::string& question, const std::array<std::string, 4>& answers) {
    player.type("Question Text", question);
    for (size_t i = 0; i < answers.size(); ++i) player.type(kFields[i], answers[i]);
  }
  static std::string text(const char* key) { return Localization::GetText(key); }
  std::string in(const char* field) const { return player.find(field).need<InputField>().text(); }
  // The server's own players read it one after the other.
  void letOthersReview() {
    for (int reviewer = 0; reviewer < 3; ++reviewer) server.letPass(7 * 60);
  }
};

struct OwnQuestions : QuestionWriter, testing::WithParamInterface<Draft> {
  // The parameter is set before the fixture is built, so it can already be read here.
  OwnQuestions() : QuestionWriter(GetParam().language) {}

  // The language in the name keeps the runs from overwriting each other's pictures.
  void look(const std::string& name) { picture(std::string("factory/") + GetParam().language + "_" + name); }
  // On another device, where the player meets one question after the other, until the next round of a game
  // has the own one.
  void playUntilItIsAsked(int category) {
    PlayerClient tablet(server.settings(), GetParam().language);
    tablet.accessToken = Network::accessToken();
    // Which questions a round gets is up to the server, so this tries again, but not for ever.
    for (int games = 0; games < 60; ++games) {
      const std::string game = tablet.data("/game/random")["game"]["id"].toText();
      const Json round =
          tablet.data("/game/setcategory", {{"game_id", game},
                                            {"category_id", std::to_string(category)},
                                            {"hint_used", tablet.encipher("0", game)}})["round"];
      for (const auto& question : round["questions"].items())
        if (question["created_by"].toText("") == me().username) return;
      tablet.data("/question/submit", tablet.answersFor(round, 3));
      // Ends the games without the question, so that they don't pile up as active ones beside the
      // one that is wanted.
      tablet.data("/game/giveup", {{"game_id", game}});
    }
    FAIL() << "never asked";
  }
};

}  // namespace

TEST_P(OwnQuestions, AreReviewedMendedAndOneDayAsked) {
  const Draft& draft = GetParam();
  enterFactory();
  look("rules");
  press("Agree");
  press("Confirm Rules");
  look("menu");
  press("Write Question");
  look("categories");
  press("Category");
  look("form");
  // The slip goes first, because a declined question is needed before one can be mended.
  write(draft.slip, draft.answers);
  press("Send Question");
  look("sent");
  press("OK");
  EXPECT_EQ(in("Question Text"), "");
  leave();
  leave();

  press("My Questions");
  look("waiting");
  letOthersReview();
  leave();
  press("My Questions");
  press("Declined");
  look("declined");
  press("Edit Question");
  EXPECT_EQ(in("Question Text"), draft.slip);
  EXPECT_EQ(in("Wrong Answer 3"), draft.answers[3]);
  player.type("Question Text", draft.question);
  look("mended");
  press("Send Question");
  leave();  // closes the popup by the back key, and the form with it
  EXPECT_TRUE(player.sees("No_Questions")) << "nothing is declined any more";

  // Read before the review, as the 10 coins come with the acceptance and not with the sending.
  const int before = coins();
  letOthersReview();
  leave();
  press("My Questions");
  press("Accepted");
  EXPECT_EQ(coins(), before + 10);
  look("accepted");
  press("Own Question");
  look("preview");
  press("OK");

  // The category pressed above, as the form has stored it. Rounds of another category wouldn't
  // bring the question.
  const auto category = static_cast<int>(Preferences::getInt("SelectedCategory"));
  playUntilItIsAsked(category);
  // The device learns only now of the game that was begun on the tablet.
  restart();
  press("My Turn");
  MatchPlayer match(player);
  match.openRound();
  match.turnCard();
  // The own question can be any of the round's. Those before it are answered to get there, and
  // playUntilItIsAsked has made sure that it comes.
  while (CurrentGameHolder::Game->CurrentRound()->CurrentQuestion()->question != draft.question) {
    match.answer(true);
    match.goOn();
    player.settle();
  }
  EXPECT_TRUE(player.sees(me().username));
  look("asked");
}

INSTANTIATE_TEST_SUITE_P(Languages, OwnQuestions, testing::ValuesIn(kDrafts),
                         [](const auto& draft) { return std::string(draft.param.language); });

namespace {

// At the form, past the rules.
struct QuestionForm : QuestionWriter {
  // Kept from before the test, which may put its own function there. The destructor gives it back,
  // as it is shared with later tests.
  std::function<bool(const std::string&)> opener = Links::opener;

  void SetUp() override {
    QuestionWriter::SetUp();
    // Stands for rules already accepted. It has to be set before the factory opens, or the rules
    // would be in the way of "Write Question".
    Preferences::setInt("QFAgreement", 1);
    enterFactory();
    press("Write Question");
    press("Category");
  }
  ~QuestionForm() override { Links::opener = opener; }

  // The same player on another device.
  Json onTablet(const std::string& path, const PlayerClient::Form& form = {}) {
    PlayerClient tablet(server.settings());
    tablet.accessToken = Network::accessToken();
    return tablet.data(path, form);
  }
  // Counts what the server has, whatever the device shows.
  size_t inReview() { return onTablet("/question/factory/my")["in_progress"].size(); }
};

}  // namespace

TEST_F(QuestionForm, KeepsWhatIsTypedUntilItHasBeenSent) {
  // Everything is still empty, so both complaints come together.
  press("Send Question");
  EXPECT_TRUE(player.sees(text("Fill_Your_Choices") + "\n" + text("Write_Your_Question")));
  press("OK");
  const auto& [language, question, answers, slip] = kDrafts[0];
  write(question, answers);
  EXPECT_EQ(in("Question Text"), question);

  press("Change Category");
  press("تاريخ");
  // The second press takes the choice back. "Choose" then does nothing, and the page is still
  // there for the next category.
  press("تاريخ");  // not that one after all
  player.tap("Choose");
  press("علوم");
  press("Choose");
  EXPECT_TRUE(player.sees(text("Category") + ": علوم"));
  const auto science = Preferences::getInt("SelectedCategory");
  leave();  // the same on the page before
  press("تاريخ");
  EXPECT_NE(Preferences::getInt("SelectedCategory"), science);
  EXPECT_EQ(in("Question Text"), question);

  // Takes the place of the browser and accepts nothing but a secure address.
  Links::opener = [](const std::string& address) { return address.starts_with("https://"); };
  press("Random Topic");
  leaveFor(600);  // reading an article
  player.settle();
  EXPECT_EQ(in("Wrong Answer 3"), answers[3]);

  refuse("/question/factory/new", [&] { press("Send Question"); });
  // The server gets the question but the device sees a failure, so it must keep the text for
  // another try. That second sending may not make a second question, which is why one is expected
  // in review.
  server.loseReply("/question/factory/new");
  press("Send Question");
  press("OK");
  EXPECT_EQ(in("Question Text"), question);
  press("Send Question");
  EXPECT_TRUE(player.sees("Your_Question_Submited"));
  press("OK");
  EXPECT_EQ(in("Question Text"), "");
  EXPECT_EQ(inReview(), 1u) << "sent twice because the first reply got lost";
}

TEST_F(QuestionForm, GrowsWithAQuestionOfManyLines) {
  // The widest letter fills the most lines, and as it takes one byte, size() counts the
  // characters: 110 of the 200 remain.
  player.type("Question Text", std::string(200, 'W') + "\n");
  EXPECT_EQ(in("Question Text").size(), 110u);
  picture("factory/longest");
  const Rect field = player.find("Question Text").screenRect(),
             send = player.find("Send Question").screenRect();
  EXPECT_GT(field.height, 300);
  // The field pushes the button down as it grows, and the button has to stay on the screen.
  EXPECT_LT(send.bottom(), kScreen.y);
  auto& typed = player.find("Question Text").need<InputField>();
  // Moves the caret up two lines from the end. Erasing makes room in the full field, and the new
  // letter must land where the caret is, not at the end. If it were missing, find would return
  // npos, which is not below 80 either.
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
  // The gift's page opens over the form. After leaving it the form must still know that it mends
  // an old question, since the sending has to go to the edit request.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");
  player.settle();
  leave();
  player.type("Question Text", kDrafts[0].question);
  refuse("/question/factory/edit", [&] { press("Send Question"); });
  server.loseReply("/question/factory/edit");
  press("Send Question");
  press("OK");
  press("Send Question");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");  // over the thanks for it
  player.settle();
  leave();
  EXPECT_TRUE(player.sees("My_Questions"));
  // The mended question takes the place of the declined one, and the repeated sending adds none.
  EXPECT_EQ(inReview(), 1u);

  leave();
  press("Write Question");
  press("Category");
  EXPECT_EQ(in("Question Text"), "") << "a new one";
}

TEST_F(QuestionForm, HasManyBeforeIt) {
  // Taken from the form, so that the questions sent past it have a category the server knows.
  const auto category = std::to_string(Preferences::getInt("SelectedCategory"));
  for (int number = 1; number <= 20; ++number)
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
  // The newest stands at the top, and the first is so far down that it appears after scrolling.
  EXPECT_TRUE(player.sees("ما اسم الرئيس رقم 20؟"));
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

using FactoryRules = QuestionWriter;
TEST_F(FactoryRules, LetNobodyInWhoDoesNotAcceptThem) {
  press("Settings");
  // Turned away twice, first by the button and then by the back key.
  for (int time = 0; time < 2; ++time) {
    press("Question Factory");
    EXPECT_TRUE(player.sees("Factory_Rules"));
    press("Confirm Rules");  // does nothing yet
    time ? leave() : press("Close");
    EXPECT_TRUE(player.sees("Game Settings")) << "back where the way begins";
  }
  press("Question Factory");
  press("Agree");
  // The second press takes the consent back, so confirming still does nothing.
  press("Agree");
  press("Confirm Rules");
  EXPECT_TRUE(player.sees("Factory_Rules"));
  press("Agree");
  press("Confirm Rules");
  EXPECT_FALSE(player.sees("Factory_Rules"));
  leave();
  // The consent outlasts the visit, and the rules don't come again.
  press("Question Factory");
  EXPECT_FALSE(player.sees("Factory_Rules"));
}

TEST_F(FactoryRules, AreFollowedByTheFirstSteps) {
  // Makes the two explanations due again, for a player who otherwise has the first steps behind
  // them.
  for (const char* step : {"15", "16"}) TutorialManager::ResetTutorial(step);
  enterFactory();
  press("Agree");
  press("Confirm Rules");
  picture("factory/first_step");
  EXPECT_TRUE(player.sees("Tutorial15_Text"));
  press("Write Question");
  EXPECT_TRUE(player.sees("Choose_Category"));
  // The second explanation belongs to the menu, and it appears on the way back from the
  // categories.
  leave();
  picture("factory/second_step");
  EXPECT_TRUE(player.sees("Tutorial16_Text"));
}
