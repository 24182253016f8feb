// The order in which texts are drawn, held against Unicode's standard, which ICU knows: for every text of the
// game, and for lines as players and writers of questions type them.
//
// The game departs from the standard only for what its readers take as one piece, from the left. Such pieces
// stand between ⟦ and ⟧, below the name of their kind. ⏎ is where a long text goes on in the next line.
#include <gtest/gtest.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/unorm2.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "core/csv_table.h"
#include "core/files.h"
#include "core/json.h"
#include "core/localization.h"
#include "core/text/display_text.h"
#include "core/text/text.h"
#include "core/text/utf8.h"

namespace velmora {
namespace {

namespace fs = std::filesystem;

UChar32 code(char32_t c) { return static_cast<UChar32>(c); }
// True for the decimal digits of every script, as ICU gives -1 for anything else.
bool isDigit(char32_t c) { return u_charDigitValue(code(c)) >= 0; }
// The 26 regional indicators; two in a row make one flag.
bool isHalfOfFlag(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }

// Utf8::next moves `at` past the character it reads, which is what ends the loop.
std::u32string decoded(std::string_view text) {
  std::u32string all;
  for (size_t at = 0; at < text.size();) all += Utf8::next(text, at);
  return all;
}

// Asks only for letters, since digits and signs say nothing about the language of a text. Arabic
// and Persian letters share one direction class.
bool holds(const std::u32string& text, UCharDirection letters) {
  return std::any_of(text.begin(), text.end(),
                     [&](char32_t c) { return u_isalpha(code(c)) && u_charDirection(code(c)) == letters; });
}

// A drawn character without what isn't asked here: the forms of letters, their signs, the language's digits.
// The letters of a ligature come in drawing order.
std::string plain(char32_t drawn) {
  UErrorCode error = U_ZERO_ERROR;
  char16_t parts[64];
  const int32_t count =
      unorm2_getDecomposition(unorm2_getNFKDInstance(&error), code(drawn), parts, 64, &error);
  std::u32string letters = count > 0 ? std::u32string(parts, parts + count) : std::u32string(1, drawn);
  // ICU gives the letters of a ligature in reading order, lam before alef, but on the screen alef
  // stands to the left. What this turns round needlessly, such as the parts of ½, does no harm,
  // because both sides of the comparison pass through here.
  std::reverse(letters.begin(), letters.end());
  std::string result;
  for (char32_t c : letters) {
    // Drops vowel signs, joiners and direction marks, which take no place of their own in the
    // order.
    if (U_GET_GC_MASK(code(c)) & (U_GC_MN_MASK | U_GC_CF_MASK)) continue;
    // The Persian yeh and the dotless one count as the Arabic yeh, so a different choice of form
    // is not taken for a different order.
    const bool yeh = c == U'ى' || c == U'ی';
    Utf8::append(result, isDigit(c) ? U'0' + u_charDigitValue(code(c)) : yeh ? U'ي' : c);
  }
  return result;
}

// Works character by character, so only the inside of a ligature is turned round and the order of
// the line stays as drawn.
std::string plain(std::string_view drawn) {
  std::string result;
  for (char32_t c : decoded(drawn)) result += plain(c);
  return result;
}

// A paragraph as the standard orders it, but for four habits of its readers: quotes go in pairs, as brackets
// do; the Arabic comma belongs to the Arabic words, as other Arabic punctuation does; numbers at the
// beginning are read like those behind an Arabic word; and a flag is one sign, as other emoji are.
class Standard {
 public:
  Standard(std::string_view typed, bool fromTheLeft) {
    // An Arabic letter that ICU sees but nobody is shown. Behind it, numbers at the beginning
    // follow the rules for numbers after Arabic text.
    if (!fromTheLeft) add(U"", u'ا');
    const std::u32string text = decoded(typed);
    bool open = false;
    // A piece with a Latin letter, or in an English sentence, is like a Latin word; any other one is like a
    // number.
    char16_t piece = 0;
    for (size_t i = 0; i < text.size(); ++i) {
      const char32_t c = text[i];
      // A comma between two digits, as in 3،5, belongs to the number and keeps its own class; only
      // other Arabic commas are replaced below.
      const bool inNumber = i > 0 && i + 1 < text.size() && isDigit(text[i - 1]) && isDigit(text[i + 1]);
      // The position doubles as an index into the brackets below: « is 0 and becomes [, » is 1 and
      // becomes ].
      const size_t quote = std::u32string_view(U"«»“”‘’").find(c);
      if (c == U'⏎') {
        // The sign itself gets no entry, so this is the index of the first entry in the next line.
        lineEnds_.push_back(static_cast<int32_t>(ordered_.size()));
      } else if (c == U'⟦' || c == U'⟧') {
        // Looks from the opening mark to its closing one. At the closing mark the range is empty,
        // and the piece ends.
        const bool latin = fromTheLeft || holds(text.substr(i, text.find(U'⟧', i) - i), U_LEFT_TO_RIGHT);
        piece = c == U'⟧' ? 0 : latin ? u'a' : u'0';
      } else if (isHalfOfFlag(c) && i + 1 < text.size() && isHalfOfFlag(text[i + 1])) {
        // Takes both halves as one entry and steps over the second, so that a flag is never split
        // or turned round.
        add(text.substr(i++, 2), u'★');
      } else {
        // The order of the cases matters. Inside a piece, quotes and digits lose their own role;
        // outside, digits of all scripts become the same European one. A character beyond 16 bits
        // would need two units and shift all later entries, so a neutral star stands in for it.
        add({c}, piece                                ? piece
                 : c == '"'                           ? ((open = !open) ? u'(' : u')')
                 : quote != std::u32string_view::npos ? u"[]{}()"[quote]
                 : c == U'،' && !inNumber             ? u'؛'
                 : isDigit(c)                         ? u'0'
                 : c >= 0x10000                       ? u'★'
                                                      : static_cast<char16_t>(c));
      }
    }
    // The last entry is the length of the whole paragraph, which the call below and drawn() rely
    // on.
    lineEnds_.push_back(static_cast<int32_t>(ordered_.size()));
    // ICU keeps a pointer to these characters instead of copying them, so ordered_ must not change
    // from here on. The paragraph is resolved as a whole, before it is cut into lines, as the
    // standard demands.
    ubidi_setPara(bidi_.get(), ordered_.data(), lineEnds_.back(), fromTheLeft ? UBIDI_LTR : UBIDI_RTL,
                  nullptr, &error_);
  }

  std::string drawn() {
    std::string lines;
    int32_t begin = 0;
    for (const int32_t next : lineEnds_) {
      // Spaces at the end of a line are left out where the text goes on in the next one; the last
      // line keeps its own.
      int32_t end = next;
      while (next != lineEnds_.back() && end > begin && ordered_[end - 1] == ' ') --end;
      lines += (begin > 0 ? "\n" : "") + line(begin, end);
      begin = next;
    }
    // ICU functions do nothing once the code holds an error, so one check at the end covers all
    // calls before it.
    EXPECT_TRUE(U_SUCCESS(error_));
    return lines;
  }

 private:
  void add(std::u32string shown, char16_t ordered) {
    shown_.push_back(std::move(shown));
    ordered_ += ordered;
  }

  // Puts the entries from begin up to end in drawing order. The line takes its levels from the
  // paragraph, so a word keeps the direction it got from its neighbours in other lines.
  std::string line(int32_t begin, int32_t end) {
    const std::unique_ptr<UBiDi, void (*)(UBiDi*)> line(ubidi_open(), ubidi_close);
    std::vector<int32_t> order(end - begin);
    ubidi_setLine(bidi_.get(), begin, end, line.get(), &error_);
    ubidi_getVisualMap(line.get(), order.data(), &error_);
    std::string result;
    // The map lists entries from left to right, counted from the start of the line, hence begin +
    // at. Odd levels run from right to left, where brackets and the like are drawn mirrored.
    for (const int32_t at : order)
      for (char32_t c : shown_[begin + at])
        result +=
            plain(ubidi_getLevelAt(line.get(), at) % 2 ? static_cast<char32_t>(u_charMirror(code(c))) : c);
    return result;
  }

  // May hold no character, as for the letter put in front, or two, as for a flag; the index is the
  // same as in ordered_.
  std::vector<std::u32string> shown_;
  std::u16string ordered_;  // what ICU gets in their place, one for each
  std::vector<int32_t> lineEnds_;
  UErrorCode error_ = U_ZERO_ERROR;
  std::unique_ptr<UBiDi, void (*)(UBiDi*)> bidi_{ubidi_open(), ubidi_close};
};

// As a label draws the text that is marked like this.
std::string drawn(std::string text) {
  // The marks for pieces must go first, since the line starts below are byte positions in the text
  // without any marks.
  replaceAll(text, "⟦", "");
  replaceAll(text, "⟧", "");
  std::vector<uint32_t> lineStarts = {0};
  constexpr std::string_view next = "⏎";
  for (size_t at = 0; (at = text.find(next, at)) != text.npos;) {
    // After the removal, `at` is where the next line begins: "ab ⏎cd" becomes "ab cd" with lines
    // at 0 and 3.
    text.erase(at, next.size());
    lineStarts.push_back(static_cast<uint32_t>(at));
  }
  return plain(DisplayText::shown(text, lineStarts, false));
}

void expectStandard(const std::string& text, const std::string& kind) {
  const std::u32string letters = decoded(text);
  // Also in Arabic or Persian, a text with Latin letters and no Arabic ones is laid out from the
  // left. One without any letters, such as "50%", stays a paragraph from the right.
  const bool english = Localization::IsLeftToRight() ||
                       (!holds(letters, U_RIGHT_TO_LEFT_ARABIC) && holds(letters, U_LEFT_TO_RIGHT));
  EXPECT_EQ(drawn(text), Standard(text, english).drawn()) << kind << ": " << text;
}

// The name appears in the message of a failed comparison, to show which rule the line belongs to.
struct Kind {
  const char* name;
  std::vector<std::string> lines;
};

// Lines without marks pass only if the game draws them just as Standard does. Putting marks around
// a part changes what is expected of it, so they belong only where readers take the part as one
// piece.
const std::vector<Kind> kRightwards = {
    {"nothing but the standard",
     {
         "ما هو أكبر كوكب في المجموعة الشمسية؟",
         "فاز الفريق 3 - 2 بعد التمديد",
         "النتيجة 3-2، والمباراة القادمة غدا.",
         "الحرب العالمية الثانية (1939-1945)",
         "من 10:30 إلى 12:45.",
         "من 10:30-12:45 كل يوم",
         "يوم 24/7/2024.",
         "لعبنا بخطة 4-3-3 أمس",
         "خصم 50% اليوم!",
         "بين 50%-60% من اللاعبين",
         "50%-60%",
         "السعر 12.50 دينار",
         "عدد السكان 1,250,000 نسمة",
         "نحتاج 3،5 كيلو",
         "2 4 8 16 ما العدد التالي؟",
         "ما العدد التالي: 1 10 100؟",
         "ما العدد التالي: 0 1 1 2 3 5 8؟",
         "2، 4، 8، 16، ...",
         "1, 2, 3 انطلق",
         "2-1",
         "50%",
         "12",
         "كوفيد-19",
         "إف-16 طائرة",
         "سلمى-99",
         "سلمى_99 و عمر_12",
         "راشد_UAE",
         "سلمى_k",
         "ali_محمد",
         "س+5=8",
         "2س-3=7",
         "س + 3 = 7",
         "س × 4 ≥ 12",
         "العمر > 18 سنة",
         "#مسابقة_اليوم مع سلمى",
         "اكتب لي على omar_99@mail.com رجاء.",
         "رابط https://velmora.com/play?id=5 هنا",
         "فيلم Titanic (1997) رائع",
         "فيلم «Titanic» (1997)؟",
         "لعب Omar، ثم Ali؛ وفازا.",
         "فاز Omar، 12 مرة",
         "هل شاهدت (The Last of Us)؟",
         "قال \"مرحبا\" ثم \"وداعا\".",
         "كلمة “Hello” تعني مرحبا",
         "لعبة GTA 5 جديدة",
         "لقاح COVID-19 مجاني",
         "حساب omar_99 جديد",
         "ماذا يفعل Ctrl+C في ويندوز؟",
         "مرحبا :) كيف حالك؟",
         "!مرحبا",
         "- مرحبا",
         "1) القاهرة 2) دمشق",
         "أ) 12 ب) 15",
         "مبروك 😀🎉 يا بطل",
         "عائلتي 👨‍👩‍👧 كبيرة 👍🏽",
         "أنا من 🇦🇪!",
         "🇦🇪 ضد 🇸🇦",
         "الرَّحْمَٰن علَّم القرآن",
         "می‌خواهم ۳ بازی دیگر بکنم.",
         "کتاب‌ها (۱۲ جلد) کجاست؟",
         "موسیٰ و عیسیٰ",
         "کووید-۱۹ تمام شد",
         "ساعت ۱۲:۳۰ تا ۱۴:۰۰",
         "۵۰٪ تخفیف، فقط امروز!",
         "بازی ۳ - ۲ تمام شد",
         "تیم‌های Real و Barca ۲-۲ کردند",
         "هل تعرف Cristiano Ronaldo؟",
         "مسلسل Friends (10 مواسم) مضحك",
         "Real Madrid ضد Barcelona: 3-1",
         "iPhone 15 Pro، 256GB، جديد",
         "قناة MBC1 وMBC2 والـVIP",
         "نسخة v2.0.1 جديدة من 1.9.8",
         "سعره 12.99$ فقط",
         "سعره 12.99 $ فقط",
         "السرعة 5 كم/س",
         "1/2 كوب أو ½ كوب",
         "س=5",
         "ربع 100 = 25",
         "مجموع 3 و4 = 7",
         "3س + 2ص = 12",
         "س² + 1 = 5",
         "(س+1)(س-1)=0",
         "(س + 3) × 4 = 20",
         "5 + 3س = 8",
         "للأعمار 18+ فقط",
         "الحرارة 25° اليوم",
         "الحرارة 25°م اليوم",
         "موسم 2023-2024 وموسم 2022/2023",
         "1-0, 2-1, 3-3",
         "#كأس_العالم_2022 في قطر",
         "❤️ أحب ⚽ و🏀",
         "1️⃣ أولا 2️⃣ ثانيا",
         "⚽ 3-2 ⚽",
         "أحمد & سارة",
         "كلمة/كلمة [ملاحظة] {12}",
         "«كتاب (12) جديد» و‹قلم›",
         "السؤال 5: من هو؟ (3 خيارات)",
         "Velmora‌ها را دوست دارم",
         "پسر ۱۲‌ساله می‌رود؟",
         "کتاب‌های «Harry Potter» (۷ جلد)",
         "كتبت 中文 و日本語 هنا",
         "خصم Velmora: 50% اليوم",
         "أحبك <3 كثيرا",
         "قال: «نعم»، ثم «لا».",
     }},
    {"a long text",
     {
         "أهلا بك في اللعبة! لديك 3 جولات (من أصل 6) ⏎في انتظارك، فابدأ الآن.",
         "أفضل لعبة هذا العام هي بلا شك ⏎The Last of Us Part II.",
         "The Last of Us Part II! ⏎هي أفضل لعبة هذا العام.",
         "فاز الفريق في آخر مباراة على ملعبه ⏎3 - 2.",
         "رتب هذه الأعداد: 12، 5، ⏎7، 3، 9.",
         "هل شاهدت فيلم (The Lord ⏎of the Rings)؟",
         "Which word is missing here? ⏎... (3).",
         "لعبت أمس GTA ⏎5 ثم نمت",
     }},
    {"a sum",
     {
         "كم يساوي ⟦7 + 3 × 2⟧؟",
         "⟦5 × 3⟧ = كم؟",
         "⟦5 + 3 = ...⟧",
         "مساحة المربع = ⟦5 × 5⟧",
         "الناتج = ⟦12 + 7⟧",
         "⟦(5 - 3) × 2⟧",
         "كم يساوي ⟦(5 - 3) × 2⟧؟",
         "ما ناتج ⟦2 × (3 + 4) = ؟⟧",
         "ما ناتج ⟦2 × √16⟧؟",
         "ناتج ⟦12 + 4⟧ هو 16",
         "⟦3 + 4 = 7⟧ و⟦5+3=8⟧",
         "هل ⟦5 > 3⟧؟",
         "هل ⟦10 - 2 = 8⟧ صحيح؟",
         "⟦50% × 200⟧ كم؟",
         "حل المعادلة ⟦2x - 3 = 7⟧",
         "هل ⟦2+2=4⟧؟",
         "كم ⟦100 - 7 = ؟⟧",
         "هل ⟦√25 = 5⟧؟",
         "كم يساوي ⟦2 + 3 x 4⟧؟",
         "كم يساوي ⟦10 - 2 x 4⟧؟",
         "⟦(2 + 3) x 4⟧",
         "كم يساوي ⟦100 / 4⟧؟",
         "أ- ⟦12 ÷ 4⟧ ب- ⟦10 ÷ 2⟧",
         "⟦6 ÷ 2(1+2)⟧ = كم؟",
         "كم ⟦2(3+4)⟧؟",
         "احسب ⟦[(2 + 3) × 4] - 5⟧",
         "حل ⟦(x+1)(x-1) = 0⟧",
         "⟦2+2=؟⟧",
         "⟦3+؟=8⟧",
         "⟦؟ × 4 = 20⟧ ما العدد؟",
         "⟦3+4=7⟧، ⟦5+5=10⟧",
         "⟦3+4=7⟧, ⟦5+5=10⟧",
         "س=⟦5+3⟧",
         "مثال - ⟦5 × 3 = 15⟧ - سهل",
         "⟦2 × (3 + [4 - 1]) = 12⟧ صحيح",
         "⟦-5 + 3⟧ يساوي ⟦-2⟧",
         "حل المعادلة ⟦3 + x = 7⟧.",
         "⟦۱۲ ÷ ۴⟧ چند می‌شود؟",
         "حاصل ⟦۷ + ۳ × ۲⟧ چند است؟",
     }},
    {"a date, a phone number or a long number in groups",
     {
         "ولد يوم ⟦17-5-2024⟧ في عمان",
         "يوم ⟦2024-05-17⟧",
         "رقمي ⟦0912-345-6789⟧",
         "اتصل على ⟦050 123 4567⟧ الآن",
         "رقمي ⟦+98 912 345 6789⟧.",
         "هاتف: ⟦021-12345678⟧",
         "عندي ⟦1 250 000⟧ نقطة",
         "شماره‌ام ⟦۰۹۱۲ ۳۴۵ ۶۷۸۹⟧ است",
     }},
    {"a sign before its number",
     {
         "درجة الحرارة ⟦-5⟧ اليوم",
         "⟦-5⟧ درجات",
         "ربحت ⟦+50⟧ نقطة",
         "⟦+50⟧",
         "السعر ⟦$5⟧ فقط",
         "السعر (⟦€20⟧)",
         "أنا اللاعب ⟦#1⟧ هنا",
         "نقاط ⟦×2⟧ اليوم",
         "الجذر ⟦√16⟧ سهل",
         "اشتريته بـ⟦$5⟧ فقط",
         "للكبار ⟦+18⟧ فقط",
         "أحسنت. ⟦+50⟧ نقطة",
         "أحسنت ... ⟦+50⟧ نقطة",
         "آفرین... ⟦+50⟧ امتیاز",
         "ما رقمك؟ ⟦+966 50 123 4567⟧",
     }},
    {"a Latin word with what belongs to it",
     {
         "لغة ⟦C++⟧؟",
         "لغة ⟦C++⟧ و⟦C#⟧ صعبة",
         "لغة ⟦C#⟧؟",
         "فصيلة ⟦O+⟧؟",
         "الحرارة ⟦25°C⟧ اليوم",
         "الحرارة ⟦25 °C⟧",
         "تابع ⟦@sara⟧ على ⟦#Velmora⟧",
         "⟦@omar_99⟧ مرحبا",
         "أنا ⟦_omar_⟧ الجديد",
         "قالت ⟦*Hello*⟧ لنا",
         "فيلم ⟦12 Monkeys⟧ قديم",
         "السرعة ⟦120 km/h⟧ هنا",
         "متجر ⟦7-Eleven⟧ قريب",
         "تابع ⟦@sara⟧ و⟦@omar⟧",
         "الساعة ⟦10:30 PM⟧ اليوم",
         "فيلم ⟦3 Idiots⟧؟ نعم",
         "الحرارة ⟦-5°C⟧ هنا",
         "فيلم ⟦\"Tom\" and \"Jerry\"⟧ جميل",
         "فاز ⟦[ABC]omar⟧ أمس",
     }},
};

// In an English sentence each marked piece counts as a Latin word. Under the standard alone, the
// number in "سلمى ⟦50⟧ coins" would join the Arabic name and be drawn to its left; as a piece it
// stays on the right, before "coins".
const std::vector<Kind> kEnglish = {
    {"nothing but the standard",
     {
         "By راشد_UAE",
         "Block سلمى?",
         "Play with سلمى, دار or رد.",
         "Hello سلمى_12 again",
         "Ali and سلمى_k play",
         "Your friend (سلمى) is here!",
         "“سلمى” won 3-2.",
         "Welcome سلمى 😀 to the clan",
         "Which word means “book”: كتاب or قلم?",
         "سلمى's turn (not دار's)",
         "From سلمى to دار: hi!",
     }},
    {"a number behind an Arabic name",
     {
         "سلمى ⟦won 50 coins⟧",
         "سلمى ⟦50⟧ coins",
         "The player سلمى ⟦3 - 2⟧ Omar",
         "Omar beat سلمى ⟦3-2⟧",
         "Omar beat سلمى (⟦3-2⟧) today",
         "Clan الأبطال (⟦12/50⟧)",
         "Did you see سلمى? ⟦+50 coins⟧",
         "الأبطال: ⟦12⟧ members, ⟦3⟧ games",
     }},
};

TEST(TextOrder, IsTheStandardOneForWhatPeopleType) {
  for (Language language : {Language::Ar, Language::Fa}) {
    Localization::currentLanguage = language;
    // Each line is tried alone, between two Arabic words, and in brackets before a full stop,
    // since neighbours can change the direction of signs and numbers at its ends.
    for (const Kind& kind : kRightwards)
      for (const std::string& line : kind.lines)
        for (const std::string& text : {line, "كلمة " + line + " كلمة", "كلمة (" + line + ")."})
          expectStandard(text, kind.name);
  }
  Localization::currentLanguage = Language::Eng;
  for (const Kind& kind : kEnglish)
    for (const std::string& line : kind.lines) expectStandard(line, kind.name);
  // The language is shared by all tests in the program, so it goes back to Arabic.
  Localization::currentLanguage = Language::Ar;
}

// Every text of the game by its language, as players see it: line by line, with values in their places.
class GameTexts {
 public:
  // In the table the column tells the language. JSON files count as Arabic until a member says
  // otherwise, and those that can't be parsed are passed over.
  GameTexts() {
    const CsvTable table(Files::read(SOURCE_DIR "/assets/localisation.csv").value());
    for (auto& [language, name] : kLanguages)
      for (auto& [key, text] : table.GetColumn(name)) add(language, text);
    for (auto folder : {"server/data", "assets/LocalData"})
      for (auto& entry : fs::recursive_directory_iterator(fs::path(SOURCE_DIR) / folder))
        if (entry.path().extension() == ".json")
          if (const auto read = Json::parse(Files::read(entry.path()).value())) addAll(*read, Language::Ar);
  }
  // A set, because a text without values comes out the same from all three fillings and needs only
  // one check.
  std::map<Language, std::set<std::string>> lines;

 private:
  static constexpr std::array<std::pair<Language, const char*>, 3> kLanguages{
      {{Language::Ar, "ar"}, {Language::Fa, "fa"}, {Language::Eng, "en"}}};

  // Goes down through the whole tree. A member named "ar", "fa" or "en" sets the language for
  // everything below it, while its neighbours keep the one from above.
  void addAll(const Json& json, Language language) {
    if (json.isText()) add(language, json.toText());
    for (auto& item : json.items()) addAll(item, language);
    for (auto& [name, value] : json.members()) {
      Language own = language;
      for (auto& [of, code] : kLanguages)
        if (name == code) own = of;
      addAll(value, own);
    }
  }
  void add(Language language, std::string text) {
    static const std::regex value("\\$\\$[A-Za-z0-9]+");
    // The files write a line break as a backslash and an n; it must become a real one for getline
    // to split there.
    replaceAll(text, "\\n", "\n");
    // An Arabic name, a Latin one and a number behave differently in a line, so each takes its
    // turn in all the places of a text.
    for (const char* shown : {"سلمى", "Omar_99", "25"}) {
      std::istringstream filled(std::regex_replace(text, value, shown));
      // The game marks its English sentences with values in them.
      const std::string mark = language == Language::Eng && std::regex_search(text, value) ? "\u200E" : "";
      // The search for values covers the whole text, so its lines without a value get the mark
      // too. The mark is a format character, which plain() drops before the comparison.
      for (std::string line; std::getline(filled, line);) lines[language].insert(mark + line);
    }
  }
};

TEST(TextOrder, IsTheStandardOneForEveryTextOfTheGame) {
  // Finds the sums in the game's own texts, which carry no marks: "7 + 3 × 2" becomes "⟦7 + 3 ×
  // 2⟧" below.
  static const std::regex sum("[0-9]+( (\\+|×) [0-9]+)+");
  // Naming the member directly keeps the temporary GameTexts alive for the whole loop.
  for (auto& [language, lines] : GameTexts().lines) {
    Localization::currentLanguage = language;
    // Guards against a test that passes because hardly any texts were found.
    EXPECT_GT(lines.size(), 1000u);
    for (const std::string& line : lines) {
      const std::string marked = std::regex_replace(line, sum, "⟦$&⟧");
      expectStandard(marked, "whole");
      // The first space from the middle on: in "one two three", 13 bytes long, the search starts
      // at 6 and finds 7, so the second line begins with "three".
      const size_t middle = marked.find(' ', marked.size() / 2);
      // A line with a marked sum is left whole, as the break could fall inside the piece.
      if (marked == line && middle != line.npos)
        expectStandard(std::string(line).insert(middle + 1, "⏎"), "in two lines");
    }
  }
  Localization::currentLanguage = Language::Ar;
}

}  // namespace
}  // namespace velmora
