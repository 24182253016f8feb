/*
 * Checks the time arithmetic, the writing of times and numbers, and the handling of text in Utils
 * and Utf16. The time tests hold the clock at a chosen instant and zone and move it by hand, so
 * the expected figures don't depend on the machine. Tests that need translated words put a small
 * table in place of the text resource and load it before they format. The language is shared
 * static state that rests at Arabic, so an expectation with no language set reads as Arabic.
 */
#include "core/utils.h"

#include <gtest/gtest.h>

#include "core/clock.h"
#include "core/localization.h"
#include "core/text/utf16.h"

using namespace velmora;

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr int64_t kWednesday = 1795564800;  // 25 November 2026, 00:00 UTC

class Times : public testing::Test {
 protected:
  // The held clock outlives a test, so it is let go here, where a failed expectation can't skip
  // it.
  ~Times() override { Clock::release(); }
  // Takes seconds, while the clock is held in milliseconds.
  static void holdAt(int64_t unixSeconds, const char* zone) { Clock::hold(unixSeconds * 1000, zone); }
};

// Sets the language for a scope. Leaving it sets Arabic, not the language before, so an inner
// scope would end the outer one's language too.
class In {
 public:
  explicit In(Language language) { Localization::currentLanguage = language; }
  ~In() { Localization::currentLanguage = Language::Ar; }
};

}  // namespace

TEST_F(Times, CountTheServersSecondsWhateverTheDevicesClock) {
  holdAt(kWednesday, "Asia/Riyadh");  // three hours ahead
  EXPECT_EQ(Utils::LocalNowSeconds(), kWednesday + 3 * kHour);

  const int64_t serverTime = kWednesday - 777;  // the device is fast
  Utils::SetServerTime(serverTime);
  // Now() must go on from the server's time by what has elapsed. If it followed the device's
  // clock, this jump of two hours would show in it.
  holdAt(kWednesday - 2 * kHour, "Asia/Dubai");  // its clock is set, and its zone changes
  Clock::advance(100);
  EXPECT_EQ(Utils::Now(), serverTime + 100);
  EXPECT_EQ(Utils::SecondsUntil(serverTime + 130), 30);
  // A moment that has passed gives a negative number, not zero.
  EXPECT_EQ(Utils::SecondsUntil(serverTime), -100);
  EXPECT_EQ(Utils::SecondsSince(serverTime), 100);
  // Dubai is four hours ahead of UTC, so second 0 reads as four o'clock there.
  EXPECT_EQ(Utils::FormatTimeOfDay(0), "04:00");
  EXPECT_EQ(Utils::FraudTimerNow(false), kWednesday - 2 * kHour + 100);
  EXPECT_EQ(Utils::FraudTimerNow(true), 100000);  // milliseconds that no change of the clock moves
}

// The game would ask for what isn't there yet.
TEST_F(Times, NeverRunAheadOfTheServer) {
  holdAt(kWednesday, "UTC");
  // This 0.9 lies before the server's answer and must not count. Added to the 0.9 after it, it
  // would make 1.8 and bring the next second too early.
  Clock::advance(0.9);
  Utils::SetServerTime(kWednesday);
  Clock::advance(0.9);
  EXPECT_EQ(Utils::Now(), kWednesday);
  Clock::advance(0.1);
  EXPECT_EQ(Utils::Now(), kWednesday + 1);
}

TEST_F(Times, TheDayEndsAtMidnightAndTheWeekOnFriday) {
  holdAt(kWednesday + 22 * kHour, "Asia/Riyadh");  // already Thursday, 01:00, there
  // The day ends at its last second, 23:59:59, hence the one second less than 23 hours.
  EXPECT_EQ(Utils::SecondsUntilLocal(Utils::EndOfDaySeconds()), 23 * kHour - 1);
  // The week ends with the last second of Friday. Wednesday at midnight has two more days after
  // it, so 3 * 86400 - 1 = 259199 seconds are left; Saturday starts again with six.
  const int64_t daysLeft[] = {2, 1, 0, 6, 5, 4, 3};  // from Wednesday on
  for (int day = 0; day < 7; ++day) {
    holdAt(kWednesday + day * kDay, "UTC");
    EXPECT_EQ(Utils::SecondsUntilLocal(Utils::EndOfWeekSeconds()), (daysLeft[day] + 1) * kDay - 1) << day;
  }
}

TEST_F(Times, AreWrittenInWordsAndFigures) {
  // The table holds just the Arabic word for a day, so the other units show their keys, as in "1
  // Hour".
  Localization::textResource = [](std::string_view) {
    return std::optional<std::string>("\"key\",\"en\",\"fa\",\"ar\"\n\"Day\",\"\",\"\",\"يوم\"");
  };
  Localization::LoadTables();
  // 90061 is one day, hour, minute and second. Style 1 writes the two largest units, style 2 the
  // largest one, style 3 days and hours or, below a day, a clock. Style 4 is a clock that drops
  // whole days, and hours when there are none. Styles 0 and 5 give an empty text. Written units
  // keep a space at the end.
  struct {
    int64_t seconds;
    int style;
    const char* text;
  } cases[] = {
      {90061, 1, "1 يوم 1 Hour "},
      {3600, 1, "1 Hour 0 Minute "},
      {61, 1, "1 Minute 1 Second "},
      {59, 1, "59 Second "},
      {90061, 2, "1 يوم "},
      {7260, 2, "2 Hour "},
      {0, 2, "0 Second "},
      {90061, 3, "1 يوم 1 Hour "},
      {86399, 3, "23:59:59"},
      {90061, 4, "01:01:01"},
      {3600, 4, "01:00:00"},
      {3599, 4, "59:59"},
      {90061, 0, ""},
      {59, 5, ""},
  };
  for (const auto& c : cases) EXPECT_EQ(Utils::FormatRemainingTime(c.seconds, c.style), c.text) << c.seconds;

  using Utils::Hours;
  EXPECT_EQ(Utils::FormatCountdown(50 * kHour + 61), "50:01:01");
  // 50 hours are two days and two hours: Wrapped drops the days, AfterDays puts them in front, and
  // leaves them out when there are none.
  EXPECT_EQ(Utils::FormatCountdown(50 * kHour + 61, Hours::Wrapped), "02:01:01");
  EXPECT_EQ(Utils::FormatCountdown(50 * kHour + 61, Hours::AfterDays), "02:02:01:01");
  EXPECT_EQ(Utils::FormatCountdown(2 * kHour, Hours::AfterDays), "02:00:00");

  // The clock shows one second more than it is given, after dropping the fraction: 59.4 becomes
  // 59, then 60. Without hours, 3600 becomes 3601 and shows just its last second; with them, they
  // may run past 99.
  EXPECT_EQ(Utils::FormatClock(0), "00:01");
  EXPECT_EQ(Utils::FormatClock(59), "01:00");
  EXPECT_EQ(Utils::FormatClock(59.4), "01:00");
  EXPECT_EQ(Utils::FormatClock(3600), "00:01");
  EXPECT_EQ(Utils::FormatClock(3599, true), "01:00:00");
  EXPECT_EQ(Utils::FormatClock(100 * kHour, true), "100:00:01");
}

TEST_F(Times, PastOnesReadAsPast) {
  Localization::textResource = [](std::string_view) {
    return std::optional<std::string>("\"key\",\"en\",\"fa\",\"ar\"\n\"Time_Ago\",\"\",\"\",\"منذ $$time\"");
  };
  Localization::LoadTables();
  EXPECT_EQ(Utils::FormatAge(22), "منذ 22 Second");
  // Zero and negative ages read as one second.
  for (int now : {0, -1}) EXPECT_EQ(Utils::FormatAge(now), "منذ 1 Second");
}

TEST(Texts, PercentagesHaveTheSignOfTheLanguage) {
  EXPECT_EQ(Utils::FormatPercent(46), "46٪");
  In english(Language::Eng);
  EXPECT_EQ(Utils::FormatPercent(46), "46%");
}

TEST(Texts, PhoneNumbersAreCheckedAsTyped) {
  // Spaces, brackets, dots, hyphens and Arabic digits may stand between or in place of plain ones.
  for (auto number : {"+98 912 1234", "0501234567", "(050) 12345", "٠٥٠١٢٣٤٥", "050-123.45"}) {
    EXPECT_TRUE(Utils::IsValidPhoneNumber(number)) << number;
  }
  // Refused are too few or too many digits, a hyphen at the end, a plus inside, letters and a line
  // break.
  for (auto number : {"", "12345", "12345678901234", "1234567-", "call me", "+", "12+34567", "123456\n"}) {
    EXPECT_FALSE(Utils::IsValidPhoneNumber(number)) << number;
  }
}

TEST(Texts, LongOnesAreCutBetweenCharacters) {
  // A text over the limit keeps two UTF-16 units fewer than the limit, then gets three dots: 12
  // leaves ten letters. One that just fits stays whole.
  EXPECT_EQ(Utils::Truncate("abcdefghijklmnopqrst", 12), "abcdefghij...");
  EXPECT_EQ(Utils::Truncate("abcdefghijkl", 12), "abcdefghijkl");
  EXPECT_EQ(Utils::Truncate("أهلا وسهلا بك", 8), "أهلا و...");
  EXPECT_EQ(Utils::Truncate("abcde😀ghijkl", 8), "abcde...");  // the pair would be cut in two
  EXPECT_EQ(Utils::Truncate("abc", 1), "...");
}

TEST(Texts, DigitsFollowTheLanguage) {
  EXPECT_EQ(Utils::LocalizeDigits("2024 a", false), "٢٠٢٤ a");
  // Persian digits become Latin; the Arabic three is another character and stays.
  EXPECT_EQ(Utils::ToLatinDigits("۰۹۱۲ ٣"), "0912 ٣");
  EXPECT_EQ(Utils::FormatThousands(12500), "12,500");
  EXPECT_EQ(Utils::FormatThousands(1234567.4), "1,234,567");
  // A fraction is kept below a thousand and dropped in the grouped 1,234,567. Negative numbers are
  // not grouped.
  EXPECT_EQ(Utils::FormatThousands(999.5), "999.5");
  EXPECT_EQ(Utils::FormatThousands(-12500), "-12500");
  {
    In persian(Language::Fa);
    EXPECT_EQ(Utils::LocalizeDigits("2024 ٣", false), "۲۰۲۴ ٣");
    // With true, Arabic digits become Persian and Latin ones stay; with false it is the other way
    // round.
    EXPECT_EQ(Utils::LocalizeDigits("2024 ٣", true), "2024 ۳");
  }
  In english(Language::Eng);
  EXPECT_EQ(Utils::LocalizeDigits("2024", false), "2024");
}

TEST(Texts, PasswordsNeedLengthCasesAndADigit) {
  auto rules = [](const char* text) {
    const auto r = Utils::CheckPasswordRules(text);
    return std::array{r.isLongEnough, r.hasUpperCase, r.hasLowerCase, r.hasDigit};
  };
  // Below six characters every rule reads as unmet, even those that the text meets.
  EXPECT_EQ(rules("Ab123"), (std::array{false, false, false, false}));
  EXPECT_EQ(rules("Abc123"), (std::array{true, true, true, true}));
  EXPECT_EQ(rules("abcdef"), (std::array{true, false, true, false}));
}

TEST(Texts, Utf16LengthsAndPairsAreKept) {
  const std::string text = "aأ€😀";
  // The four characters take 1, 1, 1 and 2 units, as the last needs a surrogate pair.
  EXPECT_EQ(Utf16::length(text), 5u);
  EXPECT_EQ(Utf16::from(text), u"aأ€😀");
  EXPECT_EQ(Utf16::toUtf8(Utf16::from(text)), text);
  const char16_t half[] = {'a', 0xD83D, 'b'};
  EXPECT_EQ(Utf16::toUtf8({half, 3}), "a\uFFFDb");
  // Overlong, a surrogate, too large, cut off.
  for (auto bytes : {"\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82", "\x80"}) {
    // Finding nothing but replacement characters is enough; how many stand for a broken run is
    // left open.
    EXPECT_EQ(Utf16::from(bytes).find_first_not_of(u'\uFFFD'), std::u16string::npos) << bytes;
  }
}
