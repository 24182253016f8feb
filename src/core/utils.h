#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Small helpers for times, numbers and texts that players see or type. Layers above add theirs to the same
// namespace.
//
// The server's times are Unix seconds, and the device's clock may be wrong, or be set anew at any moment, as
// its time zone. So no code compares the two: countdowns ask the functions here, which count from the latest
// reply that has told the server's time. Local seconds are the device's date and time of day counted as if
// they were UTC.
namespace velmora::Utils {

void SetServerTime(int64_t unixSeconds);

int64_t LocalNowSeconds();
int64_t UtcNowSeconds();
double UtcNowMilliseconds();
int64_t Now();  // the server's Unix seconds; the device's until a reply has told them
int64_t SecondsUntil(int64_t serverTime);  // negative once it has passed
int64_t SecondsSince(int64_t serverTime);
int64_t SecondsUntilLocal(int64_t localSeconds);
// Today, and this week's Friday, at 23:59:59 in local seconds: count down to them with SecondsUntilLocal.
int64_t EndOfDaySeconds();
int64_t EndOfWeekSeconds();
// Unix seconds, or with the server's `haveFrodTimer` the milliseconds since the device was started.
int64_t FraudTimerNow(bool haveFrodTimer);

// Style 1: the two largest units in words, 2: the largest one, 3: days and hours in words, below a day
// 23:59:59, 4: figures only, days:hours:minutes, hours:minutes:seconds or minutes:seconds. A blank follows
// each word.
std::string FormatRemainingTime(int64_t seconds, int style);
// One second more than given, as minutes:seconds within the hour or as hours:minutes:seconds.
std::string FormatClock(double seconds, bool withHours = false);
// Every other countdown in figures. Past a day its hours count on, start anew or follow the days: 50:00:00,
// 02:00:00 or 02:02:00:00.
enum class Hours { Counted, Wrapped, AfterDays };
std::string FormatCountdown(int64_t seconds, Hours hours = Hours::Counted);
// How long ago something was, in words: "2 h 5 min ago".
std::string FormatAge(int64_t seconds);
std::string Ago(const std::string& time);          // the same for a time in words
std::string FormatTimeOfDay(int64_t unixSeconds);  // 23:59 in the device's time zone

// 6 to 12 characters: digits of any script, blanks, dots, dashes, one part in parentheses, + before them.
bool IsValidPhoneNumber(std::string_view text);
// Texts longer than so many UTF-16 units lose their end to "...", which makes them one unit longer than the
// limit.
std::string Truncate(std::string_view text, size_t maximum);
// ASCII digits become those of the current language; in Persian, `fromArabicIndic` converts Arabic-Indic ones
// instead.
std::string LocalizeDigits(std::string_view text, bool fromArabicIndic);
std::string ToLatinDigits(std::string_view text);  // from Persian ones
std::string FormatThousands(double number);        // 12,500
std::string FormatPercent(int64_t number);         // with the sign of the language

struct PasswordRules {
  bool isLongEnough = false;  // 6 characters; the others are looked at only then
  bool hasUpperCase = false;
  bool hasLowerCase = false;
  bool hasDigit = false;
};
PasswordRules CheckPasswordRules(std::string_view text);

}  // namespace velmora::Utils
