/*
 * Holds sample questions in three languages and a customer who types them into the question
 * factory. A test takes a draft, enters the factory, writes the question with its answers, reads
 * fields back with in, and lets time pass on the server for the reviews.
 */
#pragma once
#include "core/localization.h"
#include "engine/controls/input_field.h"
#include "support/customer.h"

namespace velmora {

// What somebody writes in each language, with what makes typing hard.
struct Draft {
  const char* language;
  std::string question;
  std::array<std::string, 4> answers;
  std::string slip;  // into which a key got stuck
};
// GoogleTest finds this by the argument's type and prints the language alone instead of the whole
// draft.
inline void PrintTo(const Draft& draft, std::ostream* out) { *out << draft.language; }

inline const Draft kDrafts[] = {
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
// In the order of Draft's answers, so the first answer of a draft is the right one.
inline constexpr const char* kFields[] = {"Right Answer", "Wrong Answer 1", "Wrong Answer 2",
                                          "Wrong Answer 3"};

struct QuestionWriter : Customer {
  using Customer::Customer;

  void enterFactory() {
    press("Settings");
    press("Question Factory");
  }
  // Pairs answers and fields by index: answers[0] goes into "Right Answer", answers[3] into "Wrong
  // Answer 3".
  void write(const std::string& question, const std::array<std::string, 4>& answers) {
    player.type("Question Text", question);
    for (size_t i = 0; i < answers.size(); ++i) player.type(kFields[i], answers[i]);
  }
  static std::string text(const char* key) { return Localization::GetText(key); }
  std::string in(const char* field) const { return player.find(field).need<InputField>().text(); }
  // The server's own players read it one after the other.
  void letOthersReview() {
    // Three separate steps of 420, not one of 1260, so that the server gets a turn for each
    // reviewer.
    for (int reviewer = 0; reviewer < 3; ++reviewer) server.letPass(7 * 60);
  }
};

}  // namespace velmora
