// How the characters of a paragraph follow each other: as Unicode's standard says, but for what readers take
// as one piece, from the left: sums, numbers in groups, a sign with its number, a Latin word with what
// belongs to it.
#include <unicode/uchar.h>

#include <algorithm>
#include <array>

#include "core/text/arabic_characters.h"
#include "core/text/arabic_letter_shaper.h"

namespace velmora::ArabicLetterShaper {
namespace {

using Char = ArabicCharacter;

// Numbers are read from the left, and count as Arabic words for what stands beside them.
enum class From : uint8_t { Neighbours, Left, Right, Number };

constexpr std::u16string_view kDashes = u"-–—−";
// Before numbers. Behind an Arabic letter the first ones stand for something else, as in كوفيد-19 and س+5.
constexpr std::u16string_view kSigns = u"+-–−±×", kOwnSigns = u"#√$€£";
constexpr std::u16string_view kUnits = u"%٪°$€£";  // behind numbers
constexpr std::u16string_view kInsideNumbers = u".,:/'٫٬،";
constexpr std::u16string_view kTimes = u" x ";  // as keyboards without × write it
constexpr std::u16string_view kBeforeNames = u"@#_*°", kBehindNames = u"+#_*";

bool among(std::u16string_view set, char16_t c) { return set.find(c) != set.npos; }

class Paragraph {
 public:
  Paragraph(std::u16string_view letters, bool fromTheLeft) {
    letters_.reserve(letters.size());
    from_.reserve(letters.size());
    int traits = 0;
    for (char16_t c : letters) {
      const Char character = characters_[c];
      if (character.is(Char::Ignored)) continue;
      letters_ += c;
      from_.push_back(character.is(Char::Mark) && !from_.empty() ? from_.back() : of(character));
      traits |= character.traits;
    }
    const bool arabic = traits & (Char::Script | Char::RightToLeft);
    if (fromTheLeft || (!arabic && (traits & Char::Latin || !(traits & Char::Number)))) around_ = From::Left;
    if (!arabic && around_ == From::Left) {
      keep(0, size(), From::Left);
      return;
    }

    if (traits & Char::Paired) findPairs();
    if (traits & Char::Number) keepNumbersWhole();
    if (traits & Char::Operator || letters_.find(kTimes) != letters_.npos) keepSumsWhole();
    if (traits & Char::Latin) keepNamesWhole();
    if (traits & Char::Number) followLetters();
    if (traits & Char::Paired) joinPairs();
    followNeighbours();
  }

  std::vector<DirectedLetter> directed() const {
    std::vector<DirectedLetter> all;
    all.reserve(size());
    for (size_t i = 0; i < size(); ++i) {
      if (is(i, Char::NotDrawn)) continue;
      const bool own = letters_[i] == kLineBreak || (from_[i] == From::Left && around_ == From::Left);
      all.push_back({letters_[i], static_cast<uint8_t>(own ? 0 : from_[i] == From::Right ? 1 : 2)});
    }
    return all;
  }

 private:
  static From of(Char character) {
    if (!character.is(Char::Number | Char::Latin | Char::Script | Char::RightToLeft)) return From::Neighbours;
    return character.is(Char::Number) ? From::Number : character.is(Char::Latin) ? From::Left : From::Right;
  }

  size_t size() const { return letters_.size(); }
  bool is(size_t at, int anyOf) const { return at < size() && characters_[letters_[at]].is(anyOf); }
  bool isAmong(std::u16string_view set, size_t at) const { return at < size() && among(set, letters_[at]); }
  void keep(size_t begin, size_t end, From from) {
    std::fill(from_.begin() + begin, from_.begin() + end, from);
  }
  bool holds(size_t begin, size_t end, From from) const {
    return std::find(from_.begin() + begin, from_.begin() + end, from) != from_.begin() + end;
  }
  bool isPiece(size_t at) const {  // of a word or number that is read from the left
    return at < size() && (from_[at] == From::Left || from_[at] == From::Number);
  }
  // The place behind the blanks that begin at `at`, and the one before those that end before `at`: size() or
  // more when there is none.
  size_t behindBlanks(size_t at) const {
    while (is(at, Char::Blank)) ++at;
    return at;
  }
  size_t beforeBlanks(size_t at) const {
    while (is(--at, Char::Blank)) continue;
    return at;
  }

  void findPairs() {
    partner_.assign(size(), kNone);
    std::vector<size_t> open;
    for (size_t i = 0; i < size(); ++i) {
      if (!is(i, Char::Paired)) continue;
      const size_t mark = Char::pairs.find(letters_[i]);
      const auto first = std::find_if(open.rbegin(), open.rend(), [&](size_t at) {
        return letters_[at] == Char::pairs[mark & ~size_t{1}];
      });
      const bool closes = mark % 2 == 1 || letters_[i] == '"';
      if (closes && first != open.rend()) {
        partner_[i] = *first;
        partner_[*first] = i;
        open.erase(first.base() - 1, open.end());
      } else if (mark % 2 == 0 && open.size() < kDeepest) {
        open.push_back(i);
      }
    }
  }

  bool opens(size_t at) const { return is(at, Char::Paired) && partner_[at] != kNone && partner_[at] > at; }
  bool closes(size_t at) const { return is(at, Char::Paired) && partner_[at] < at; }

  void keepNumbersWhole() {
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] != From::Number) continue;
      size_t end = endOfGroups(i);
      while (isAmong(kInsideNumbers, end) && is(end + 1, Char::Number)) end = endOfGroups(end + 1);
      size_t begin = i;
      while (isAmong(kOwnSigns, begin - 1)) --begin;
      if (isAmong(kSigns, begin - 1) && (begin == 1 || is(begin - 2, Char::Blank | Char::Paired))) --begin;
      keep(begin, end, From::Number);
      i = end;
    }
  }

  // The end of the number that begins here. Phone numbers (050 123-4567), dates (17-5-2024) and long numbers
  // (1 000 000) have several groups; otherwise a gap or a dash stands between two numbers, as in a row of
  // them (1 10 100).
  size_t endOfGroups(size_t begin) const {
    const bool phone =
        isAmong(u"+", begin - 1) || (u_charDigitValue(letters_[begin]) == 0 && is(begin + 1, Char::Number));
    const char16_t gapBefore = is(begin - 2, Char::Number) ? letters_[begin - 1] : 0;
    size_t first = 0, groups = 0, digits = 0, longest = 0;
    bool thousands = true;
    char16_t gap = 0;
    for (size_t at = begin;; ++at) {
      size_t length = 0;
      while (is(at + length, Char::Number)) ++length;
      at += length;
      if (++groups == 1) first = at;
      digits += length;
      longest = std::max(longest, length);
      thousands = thousands && (groups == 1 ? length <= 3 : length == 3);
      const char16_t next = is(at, Char::Blank) || isAmong(kDashes, at) ? letters_[at] : 0;
      if (next && is(at + 1, Char::Number) && (phone || (next != gapBefore && (gap == 0 || gap == next)))) {
        gap = next;
        continue;
      }
      const bool whole = phone                 ? digits > 6
                         : among(kDashes, gap) ? groups > 2 && longest > 1  // 4-3-3 is no date
                                               : thousands;
      return whole ? at : first;
    }
  }

  bool isOperator(size_t at) const {
    return is(at, Char::Operator) ||
           (isAmong(u"x", at) && at > 0 && letters_.compare(at - 1, 3, kTimes) == 0);
  }

  void keepSumsWhole() {
    for (size_t begin = 0, end; begin < size(); begin = end) {
      end = endOfTerm(begin);
      if (end == begin) {
        while (++end < size() && from_[end] == from_[end - 1] && isPiece(end)) continue;
        continue;
      }
      // A dash alone may also stand between two numbers. Before an equals sign, or with a sum in brackets,
      // may be more.
      bool surely = holdsSum(begin, end), mayBeSum = false;
      bool isSum = isAmong(u"√", begin) || (surely && partner_[end - 1] > begin);  // 2(3 + 4)
      for (;;) {
        const size_t sign = behindBlanks(end), next = behindBlanks(sign + 1), nextEnd = endOfTerm(next);
        if (!(isOperator(sign) || isAmong(kDashes, sign)) || nextEnd == next) break;
        if (letters_[sign] == '=')
          surely = true;
        else
          (isAmong(kDashes, sign) ? mayBeSum : isSum) = true;
        surely = surely || holdsSum(next, nextEnd);
        end = nextEnd;
      }
      isSum = isSum || (mayBeSum && surely);
      const size_t before = isAmong(kSigns, begin) ? begin : beforeBlanks(begin);
      if (!isSum || is(end, Char::Script) || isArabicSum(before, -1) || isArabicSum(behindBlanks(end), 1)) {
        if (is(begin, Char::Paired)) end = begin + 1;  // there may be one in the brackets
        continue;
      }
      keep(begin, end, holds(begin, end, From::Left) ? From::Left : From::Number);
    }
  }

  // The end of what stands on one side of a plus sign; `at` itself when nothing like that begins there.
  size_t endOfTerm(const size_t at) const {
    size_t begin = at;
    while (begin < at + 2 && isAmong(u"+-−±√", begin)) ++begin;
    if (begin >= size() || isAmong(u"²³", begin) || (opens(begin) && closes(begin - 1))) return at;
    size_t end = begin, letters = 0;
    if (!opens(begin)) {
      for (; letters <= 2 && isPiece(end); ++end) letters += from_[end] == From::Left;
      if (letters > 2) return at;  // a word
      if (end == begin) return endOfGap(at);
      while (isAmong(kUnits, end)) ++end;
    }
    while (opens(end) && !holds(end, partner_[end], From::Right)) end = partner_[end] + 1;  // 2(3 + 4)
    return end == begin ? at : end;
  }

  // Whether a term ends with brackets and has a sign in them.
  bool holdsSum(size_t begin, size_t end) const {
    if (!closes(end - 1)) return false;
    while (begin < end && !isOperator(begin)) ++begin;
    return begin < end;
  }

  // What is to be found, as in 7 × 8 = ؟ and ... + 5 = 8. It is no sentence's end, also before +50.
  size_t endOfGap(size_t begin) const {
    constexpr std::u16string_view gap = u"؟?_….";
    const bool apart = begin == 0 || is(begin - 1, Char::Blank | Char::Operator) ||
                       isAmong(kDashes, begin - 1) || opens(begin - 1);
    if (!isAmong(gap, begin) || !apart) return begin;
    size_t end = begin;
    while (isAmong(gap, end)) ++end;
    const size_t sign = behindBlanks(end);
    const bool inSum =
        isAmong(u"=", beforeBlanks(begin)) || (isOperator(sign) && from_[sign] != From::Number);
    return inSum ? end : begin;
  }

  // Whether the sum goes on behind this sign with an Arabic letter or word. Then all of it is read from the
  // right.
  bool isArabicSum(size_t sign, int step) const {
    const bool dash = isAmong(kDashes, sign);
    if (!dash && (!is(sign, Char::Operator) || isAmong(u"=√", sign))) return false;
    if (dash && is(sign - 1, Char::Script) && is(sign + 1, Char::Blank))
      return false;  // أ- 5 × 3 is an answer
    size_t letters = 0;
    for (size_t at = step > 0 ? behindBlanks(sign + 1) : beforeBlanks(sign);
         letters < 2 && at < size() && !is(at, Char::Blank); at += step) {
      letters += is(at, Char::Script);
      if (is(at, Char::Paired) && partner_[at] != kNone && (partner_[at] > at) == (step > 0))
        return holds(std::min(at, partner_[at]), std::max(at, partner_[at]), From::Right);
    }
    return dash ? letters == 1 : letters > 0;  // a dash may also stand behind a word
  }

  // Signs (@omar_, C++) and the number before a word (25 °C, 12 Monkeys).
  void keepNamesWhole() {
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] != From::Left) continue;
      size_t begin = i, end = i, at = i;
      while (isPiece(end)) ++end;
      while (at > 0 && among(kBeforeNames, letters_[at - 1])) --at;
      if (!is(at - 1, Char::Script) || isAmong(u"@#", at)) begin = at;
      for (at = end; isAmong(kBehindNames, at);) ++at;
      if (!is(at, Char::Script)) end = at;
      keep(beginOfNumberBefore(begin), end, From::Left);
      i = end;
    }
  }

  size_t beginOfNumberBefore(size_t name) const {
    size_t begin = name;
    if (begin > 0 && (is(begin - 1, Char::Blank) || letters_[begin - 1] == '-')) --begin;
    if (begin == 0 || from_[begin - 1] != From::Number) return name;
    while (begin > 0 && from_[begin - 1] == From::Number && !is(begin - 1, Char::Blank)) --begin;
    if (begin > 0 && !is(begin - 1, Char::Blank | Char::Paired)) return name;
    size_t before = beforeBlanks(begin);
    if (isAmong(kDashes, before)) before = beforeBlanks(before);
    return before < size() && from_[before] == From::Number ? name : begin;  // one of several
  }

  // Numbers behind a Latin word are read with it. In a sentence that is read from the left, so are those
  // behind its last Arabic word.
  void followLetters() {
    From letter = around_;
    auto next = from_.begin();  // the first letter behind a number
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] != From::Number) {
        if (from_[i] != From::Neighbours) letter = from_[i];
        continue;
      }
      size_t end = i;
      while (end < size() && from_[end] == From::Number) ++end;
      if (letter == From::Right && around_ == From::Left && is(i - 1, Char::Blank | Char::Paired)) {
        next = std::find_if(std::max(next, from_.begin() + end), from_.end(),
                            [](From from) { return from == From::Left || from == From::Right; });
        if (next == from_.end() || *next == From::Left) letter = From::Left;
      }
      if (letter == From::Left) {
        while (isAmong(kUnits, end)) ++end;
        keep(i, end, From::Left);
      }
      i = end - 1;
    }
  }

  // Both halves of a pair go together.
  void joinPairs() {
    const From across = around_ == From::Left ? From::Right : From::Left;
    const auto side = [](From from) { return from == From::Number ? From::Right : from; };
    From before = around_;
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] == From::Neighbours && opens(i)) {
        bool own = false, other = false;  // whether letters of either side stand in it
        for (size_t at = i; at < partner_[i]; ++at) {
          own = own || side(from_[at]) == around_;
          other = other || side(from_[at]) == across;
        }
        const bool crosses = !own && (before == across || (across == From::Left && beginsLatin(i)));
        if (own || other) from_[i] = from_[partner_[i]] = crosses ? across : around_;
      }
      if (from_[i] != From::Neighbours) before = side(from_[i]);
    }
  }

  // A Latin word in brackets or quotes, with another one behind them: [ABC]omar, "Tom" and "Jerry".
  bool beginsLatin(size_t open) const { return is(behindBlanks(partner_[open] + 1), Char::Latin); }

  void followNeighbours() {
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] != From::Neighbours) continue;
      size_t end = i;
      while (end < size() && from_[end] == From::Neighbours) ++end;
      const bool left = (i > 0 ? from_[i - 1] : around_) == From::Left,
                 leftBehind = (end < size() ? from_[end] : around_) == From::Left;
      keep(i, end, left == leftBehind ? (left ? From::Left : From::Right) : around_);
      i = end;
    }
  }

  static constexpr size_t kNone = -1;
  static constexpr size_t kDeepest = 63;  // of pairs in pairs, as in the standard: others aren't looked at
  From around_ = From::Right;             // what the paragraph as a whole is read from
  const std::array<Char, 0x10000>& characters_ = arabicCharacters();
  std::u16string letters_;
  std::vector<From> from_;
  std::vector<size_t> partner_;  // of brackets and quotes, the other half; empty without any
};

}  // namespace

std::vector<DirectedLetter> MarkDirections(std::u16string_view shaped, bool fromTheLeft) {
  return Paragraph(shaped, fromTheLeft).directed();
}

}  // namespace velmora::ArabicLetterShaper
