#include "app/main_screen.h"
#include "features/factory/question_factory.h"
#include "platform/links.h"
#include "support/customer.h"
#include "ui/app_link.h"

using namespace velmora;

namespace {

// What somebody writes in each language, with what makes typing hard.
struct Draft {
  const char* language;
  std::string question;
  std::array<std::string, 4> answers;
};
const Draft kDrafts[] = {
    {"ar",
     "ما اسم العنصر الكيميائي الذي يرمز إليه بالحرفين (Au) في الجدول الدوري، وقد تنافس الناس عليه منذ القدم؟",
     {"الذهب", "الفضة (Ag)", "النحاس", "الحديد"}},
    {"fa",
     "کدام عنصر در جدول تناوبی با نشانهٔ (Au) نوشته می‌شود و مردم از قدیم با آن سکه و زیور می‌ساخته‌اند؟",
     {"طلا", "نقره (Ag)", "مس", "آهن"}},
    {"en",
     "Which chemical element is written as \"Au\" (from its Latin name) and has been made into coins for ages?",
     {"Gold", "Silver (Ag)", "Copper", "Iron"}}};

struct OwnQuestions : Customer, testing::WithParamInterface<Draft> {
  OwnQuestions() : Customer(GetParam().language) {}

  void enter() {
    QuestionFactoryController::Open(Stage::get().find<MainScreenState>()->parent)->Setup("SettingScene");
    player.settle();
  }
  void look(const std::string& name) {
    picture(std::string("factory/") + GetParam().language + "_" + name);
  }
  void write(const Draft& draft) {
    player.type("Question Text", draft.question);
    for (size_t i = 0; i < 4; ++i) player.type(kFields[i], draft.answers[i]);
  }
  static constexpr const char* kFields[] = {"Right Answer", "Wrong Answer 1", "Wrong Answer 2",
                                            "Wrong Answer 3"};
};

}  // namespace

TEST_P(OwnQuestions, Story) {
  enter();
  look("rules");
  press("Agree");
  press("Confirm Rules");
  look("menu");
  press("Write Question");
  look("categories");
  press("Category");
  look("form");
  write(GetParam());
  look("written");
  press("Change Category");
  look("picker");
}

INSTANTIATE_TEST_SUITE_P(Languages, OwnQuestions, testing::ValuesIn(kDrafts),
                         [](const auto& draft) { return std::string(draft.param.language); });
