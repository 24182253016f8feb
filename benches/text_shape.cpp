// How fast texts in Arabic script are made ready for display, against ICU doing the same: joining the letters
// and putting them into drawing order.
#include <unicode/ubidi.h>
#include <unicode/ushape.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "core/text/arabic_text_fixer.h"
#include "core/text/utf16.h"
#include "measure.h"

namespace {

using namespace velmora;

constexpr std::string_view kPage =
    "أهلاً بك في اللعبة! لديك 3 جولات جديدة (من أصل 6) في انتظارك.\n"
    "ما هو أكبر كوكب في المجموعة الشمسية؟ أجب خلال 15 ثانية.\n"
    "فاز فريق Red Stars على فريقك بنتيجة 12 - 9، والمباراة القادمة يوم 24/7.\n"
    "اجمع 2500 عملة [هدية] واشترِ قبعة جديدة لشخصيتك من المتجر.\n"
    "كتب الروائي روايته الأولى سنة 1947 (عن القاهرة القديمة)، ثم نال الجائزة.\n"
    "استخدم المساعدة «إزالة إجابتين» عندما لا تعرف الجواب الصحيح.\n"
    "يبلغ ارتفاع البرج 828 متراً، وفيه 163 طابقاً و57 مصعداً.\n"
    "أرسل لك Omar_99 طلب صداقة منذ 5 دقائق.\n"
    "المركز الأول: 1000 نقطة، المركز الثاني: 750 نقطة، المركز الثالث: 500 نقطة.\n"
    "من اخترع الهاتف؟ ومتى؟ (الجواب: في القرن 19)\n"
    "تحدث مع أعضاء فريقك، واطلب منهم المساعدة في Clan War قبل الساعة 21:30.\n"
    "شكراً لأنك أضفت سؤالاً جديداً. سنراجعه خلال 48 ساعة.";

[[noreturn]] void fail(const char* what) {
  std::fprintf(stderr, "%s failed\n", what);
  std::exit(1);
}

// The lines of the page as UTF-16, which is what ICU works on.
std::vector<std::u16string> linesOf(std::string_view page) {
  std::vector<std::u16string> lines;
  for (size_t start = 0; start < page.size();) {
    size_t end = std::min(page.find('\n', start), page.size());
    lines.push_back(Utf16::from(page.substr(start, end - start)));
    start = end + 1;
  }
  return lines;
}

// Shapes each line and reorders it, into buffers that are kept. Returns the length of the result.
size_t shapeWithIcu(const std::vector<std::u16string>& lines, UBiDi* bidi) {
  char16_t shaped[512], ordered[512];
  size_t length = 0;
  for (const std::u16string& line : lines) {
    UErrorCode error = U_ZERO_ERROR;
    int32_t count = u_shapeArabic(line.data(), static_cast<int32_t>(line.size()), shaped, 512,
                                  U_SHAPE_LETTERS_SHAPE | U_SHAPE_TEXT_DIRECTION_LOGICAL, &error);
    ubidi_setPara(bidi, shaped, count, UBIDI_DEFAULT_RTL, nullptr, &error);
    length += ubidi_writeReordered(bidi, ordered, 512, UBIDI_DO_MIRRORING, &error);
    if (U_FAILURE(error)) fail("ICU");
  }
  return length;
}

}  // namespace

int main() {
  const auto lines = linesOf(kPage);
  UBiDi* bidi = ubidi_open();
  size_t length = 0;
  auto often = [](auto work) {
    return [work] {
      for (int i = 0; i < 200; ++i) work();
    };
  };
  const double speed =
      bench::ratio(101, often([&] { length += shapeWithIcu(lines, bidi); }),
                   often([&] { length += ArabicTextFixer::Fix(kPage, false, false).size(); }));
  ubidi_close(bidi);
  if (length == 0) fail("shaping");
  bench::print("text.shape", speed, "ratio");
}
