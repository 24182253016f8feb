/*
 * Tells the time by several clocks and turns times, numbers and typed text into what players read.
 * Now() runs on the time since the device's start, tied to the server's by SetServerTime, and
 * SecondsUntil and SecondsSince build on it. The ends of day and week are local seconds and belong
 * with SecondsUntilLocal instead. The formatters share small helpers that pad, join and translate
 * figures.
 */
#include "core/utils.h"

#include <unicode/regex.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "core/account_rules.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/text/utf16.h"
#include "core/text/utf8.h"

namespace velmora::Utils {
namespace {

constexpr int64_t kDay = 24 * 60 * 60;
constexpr char32_t kAsciiZero = '0', kArabicIndicZero = 0x0660, kPersianZero = 0x06F0;

// Milliseconds since the device's start, its sleep included, minus those of the server's Unix time. In whole
// seconds the game could run ahead of the server.
std::optional<int64_t> serverTimeOffset;

std::string twoDigits(int64_t number) {
  // The sign is put back after padding, so that -5 becomes "-05" and not "-5".
  std::string digits = std::to_string(std::abs(number));
  if (digits.size() < 2) digits.insert(0, "0");
  return number < 0 ? "-" + digits : digits;
}

std::string clockText(int64_t first, int64_t second, int64_t third) {
  return twoDigits(first) + ":" + twoDigits(second) + ":" + twoDigits(third);
}

std::string inWords(int64_t number, std::string_view unit) {
  return std::to_string(number) + " " + Localization::GetText(unit) + " ";
}

std::string withDigits(std::string_view text, char32_t fromZero, char32_t toZero) {
  std::string changed;
  // An ASCII digit grows from one byte to two in either other script, hence twice the room.
  changed.reserve(text.size() * 2);
  for (size_t at = 0; at < text.size();) {
    char32_t c = Utf8::next(text, at);
    // Each script has its ten digits in a row, so '5' moves to 0x06F0 + 5. Other characters stay,
    // but invalid bytes come out as U+FFFD.
    Utf8::append(changed, c >= fromZero && c < fromZero + 10 ? c - fromZero + toZero : c);
  }
  return changed;
}

}  // namespace

int64_t LocalNowSeconds() {
  int64_t now = Clock::unixSeconds();
  return now + Clock::zoneOffset(now);
}

int64_t UtcNowSeconds() { return Clock::unixSeconds(); }
double UtcNowMilliseconds() { return static_cast<double>(Clock::unixMilliseconds()); }
void SetServerTime(int64_t unixSeconds) {
  // With 5,000 ms since the start and a server time of 100 the offset is -95,000; at 7,500 ms
  // Now() gives 102,500 / 1000 = 102. Setting the device's clock changes nothing in this.
  serverTimeOffset = Clock::millisecondsSinceBoot() - unixSeconds * 1000;
}
int64_t Now() {
  return serverTimeOffset ? (Clock::millisecondsSinceBoot() - *serverTimeOffset) / 1000
                          : Clock::unixSeconds();
}
int64_t SecondsUntil(int64_t serverTime) { return serverTime - Now(); }
int64_t SecondsSince(int64_t serverTime) { return Now() - serverTime; }
int64_t SecondsUntilLocal(int64_t localSeconds) { return localSeconds - LocalNowSeconds(); }

int64_t EndOfDaySeconds() {
  int64_t now = LocalNowSeconds();
  // Takes off what has passed of the day and adds all but one second of a whole one: 100,000
  // becomes 86,400 + 86,399 = 172,799.
  return now - now % kDay + kDay - 1;
}

int64_t EndOfWeekSeconds() {
  constexpr int64_t thursday = 4, friday = 5;  // from Sunday; 1970 began on a Thursday
  int64_t weekday = (LocalNowSeconds() / kDay + thursday) % 7;
  // The 7 keeps the difference from going negative: Saturday gives (5 - 6 + 7) % 7 = 6 days,
  // Friday itself 0.
  return EndOfDaySeconds() + (friday - weekday + 7) % 7 * kDay;
}

int64_t FraudTimerNow(bool haveFrodTimer) {
  // The two differ in unit and starting point, so compare a value only with one taken under the
  // same flag.
  return haveFrodTimer ? Clock::millisecondsSinceBoot() : Clock::unixSeconds();
}

std::string FormatRemainingTime(int64_t time, int style) {
  // Each figure is what the larger units leave over: 90,061 seconds are 1 day, 1 hour, 1 minute
  // and 1 second.
  const int64_t days = time / kDay, hours = time / 3600 % 24, minutes = time / 60 % 60, seconds = time % 60;
  const bool short4 = style == 4 && days < 1 && hours < 1;
  if (short4) return twoDigits(minutes) + ":" + twoDigits(seconds);
  if (style == 4) return days >= 1 ? clockText(days, hours, minutes) : clockText(hours, minutes, seconds);
  if (style == 3 && days < 1) return clockText(hours, minutes, seconds);
  if (style < 1 || style > 4) return "";

  // Style 4 has returned by now, and style 3 gets here only from a day on, where it reads like
  // style 1.
  const bool both = style != 2;
  if (days >= 1) return inWords(days, "Day") + (both ? inWords(hours, "Hour") : "");
  if (hours >= 1) return inWords(hours, "Hour") + (both ? inWords(minutes, "Minute") : "");
  if (minutes >= 1) return inWords(minutes, "Minute") + (both ? inWords(seconds, "Second") : "");
  return inWords(seconds, "Second");
}

std::string FormatClock(double seconds, bool withHours) {
  // Adding one before the fraction is cut makes 4.2 show as 00:05, so a countdown reaches 00:00
  // only below zero.
  const auto time = static_cast<int64_t>(seconds + 1);
  if (withHours) return clockText(time / 3600, time / 60 % 60, time % 60);
  return twoDigits(time / 60 % 60) + ":" + twoDigits(time % 60);
}

std::string FormatCountdown(int64_t time, Hours hours) {
  // 180,000 seconds are 50 hours. Counted keeps the 50, the others show 50 % 24 = 2, and only
  // AfterDays puts the 2 days in front.
  const std::string days = hours == Hours::AfterDays && time >= kDay ? twoDigits(time / kDay) + ":" : "";
  return days +
         clockText(hours == Hours::Counted ? time / 3600 : time / 3600 % 24, time / 60 % 60, time % 60);
}

// Never "0 seconds ago", also when the clock runs ahead.
std::string FormatAge(int64_t seconds) {
  // Style 1 gives at least one word with its blank for such a time, so pop_back() below has
  // something to remove.
  std::string time = FormatRemainingTime(std::max<int64_t>(seconds, 1), 1);
  time.pop_back();  // the blank after the last word
  return Ago(time);
}

std::string Ago(const std::string& time) { return Localization::GetText("Time_Ago", {{"$$time", time}}); }

std::string FormatTimeOfDay(int64_t unixSeconds) {
  const int64_t local = unixSeconds + Clock::zoneOffset(unixSeconds);
  return twoDigits(local / 3600 % 24) + ":" + twoDigits(local / 60 % 60);
}

bool IsValidPhoneNumber(std::string_view text) {
  const size_t length = Utf16::length(text);
  if (length < 6 || length > 12) return false;
  static const icu::UnicodeString pattern = uR"(\+?(\d[\d\-. ]+)?(\([\d\-. ]+\))?[\d\-. ]+\d)";
  UErrorCode error = U_ZERO_ERROR;
  UParseError where;
  // The whole text must match, not just a part of it, and it has to end in a digit.
  return icu::RegexPattern::matches(pattern, icu::UnicodeString::fromUTF8(std::string(text)), where, error);
}

std::string Truncate(std::string_view text, size_t maximum) {
  if (Utf16::length(text) <= maximum) return std::string(text);
  // A limit of 10 keeps 8 units and adds three dots, 11 in all. The inner minimum stops a limit
  // below 2 from wrapping around, as size_t has no negative values.
  return std::string(Utf16::first(text, maximum - std::min<size_t>(maximum, 2))) + "...";
}

std::string LocalizeDigits(std::string_view text, bool fromArabicIndic) {
  switch (Localization::currentLanguage) {
    case Language::Fa:
      return withDigits(text, fromArabicIndic ? kArabicIndicZero : kAsciiZero, kPersianZero);
    // `fromArabicIndic` has no effect here, since those digits are already the wanted ones.
    case Language::Ar:
      return withDigits(text, kAsciiZero, kArabicIndicZero);
    default:
      return std::string(text);
  }
}

std::string ToLatinDigits(std::string_view text) { return withDigits(text, kPersianZero, kAsciiZero); }

std::string FormatPercent(int64_t number) {
  return std::to_string(number) + (Localization::IsLeftToRight() ? "%" : "٪");
}

std::string FormatThousands(double number) {
  char digits[400];  // the longest double has 309
  // From 1000 on the fraction is rounded away. Below, 15 significant digits hide the noise of
  // binary fractions: 0.1 + 0.2 shows as 0.3.
  std::snprintf(digits, sizeof digits, number >= 1000 ? "%.0f" : "%.15g", number);
  std::string text = digits;
  if (number >= 1000) {
    // Works from the right, so that a new comma doesn't shift the places still to come: 1234567
    // becomes 1234,567, then 1,234,567. `at` is signed because it may drop below zero.
    for (int at = static_cast<int>(text.size()) - 3; at > 0; at -= 3) text.insert(at, ",");
  }
  return text;
}

PasswordRules CheckPasswordRules(std::string_view text) {
  PasswordRules rules;
  rules.isLongEnough = Utf16::length(text) >= kShortestPassword;
  for (size_t at = 0; rules.isLongEnough && at < text.size();) {
    const auto c = static_cast<UChar32>(Utf8::next(text, at));
    // Letters of scripts without case set neither flag, while decimal digits of any script count
    // as digits.
    rules.hasUpperCase |= u_charType(c) == U_UPPERCASE_LETTER;
    rules.hasLowerCase |= u_charType(c) == U_LOWERCASE_LETTER;
    rules.hasDigit |= static_cast<bool>(u_isdigit(c));
  }
  return rules;
}

}  // namespace velmora::Utils
