// Where each character of a line in Arabic script is read from. Letters know it. Pairs, sums and numbers are
// settled next, and what is left takes it from its neighbours.
#include <unicode/uchar.h>

#include <algorithm>
#include <array>

#include "core/text/arabic_characters.h"
#include "core/text/arabic_letter_shaper.h"

namespace velmora::ArabicLetterShaper {
namespace {

using Char = ArabicCharacter;

enum class From : uint8_t { Neighbours, Left, Right, Number };

constexpr char16_t kLeftToRightMark = 0x200E, kRightToLeftMark = 0x200F;
constexpr std::u16string_view kDashes = u"-–—";
constexpr std::u16string_view kOperators = u"+−±×÷*^/<>≤≥≈≠√";
// What may stand inside a number, a date or a clock.
constexpr std::u16string_view kInsideNumbers = u".,:/'٫٬";

bool among(std::u16string_view set, char16_t c) { return set.find(c) != set.npos; }

class Line {
 public:
  explicit Line(std::u16string_view letters) {
    letters_.reserve(letters.size());
    from_.reserve(letters.size());
    for (char16_t c : letters) {
      if (c == kAbsorbed || c == 0 || U16_IS_SURROGATE(c)) continue;
      letters_ += c;
      from_.push_back(ofLetter(c));
    }
    const auto holds = [&](From from) { return std::find(from_.begin(), from_.end(), from) != from_.end(); };
    if (!holds(From::Right) && (holds(From::Left) || !holds(From::Number))) around_ = From::Left;
    keepNamesWhole();
    joinPairs();
    for (const bool equation : {true, false})
      for (size_t i = 1; i + 1 < size(); ++i)
        if (from_[i] == From::Neighbours && letters_[i] != ' ' &&
            (equation ? letters_[i] == '=' : isOperation(i)))
          keepSumWhole(i);
    followLetters();
    followNeighbours();
  }

  std::vector<DirectedLetter> directed() const {
    std::vector<DirectedLetter> line;
    line.reserve(size());
    for (size_t i = 0; i < size(); ++i) {
      if (letters_[i] != kLeftToRightMark && letters_[i] != kRightToLeftMark)
        line.push_back({letters_[i], from_[i] == From::Right});
    }
    return line;
  }

 private:
  size_t size() const { return letters_.size(); }
  bool is(size_t at, int anyOf) const { return characters_[letters_[at]].is(anyOf); }

  From ofLetter(char16_t c) const {
    const Char character = characters_[c];
    if (character.is(Char::Number)) return From::Number;
    if (character.is(Char::Cased) || c == kLeftToRightMark) return From::Left;
    const bool right = character.is(Char::Script | Char::RightToLeft) || c == kRightToLeftMark;
    return right ? From::Right : From::Neighbours;
  }

  // What people write around Latin words without a gap, as in omar_ and *Hello*.
  void keepNamesWhole() {
    for (size_t i = 0, end; i < size(); i = end + 1) {
      for (end = i; end < size() && (letters_[end] == '_' || letters_[end] == '*');) ++end;
      const bool before = i > 0 && from_[i - 1] == From::Left,
                 after = end < size() && from_[end] == From::Left;
      if (before || after) std::fill(from_.begin() + i, from_.begin() + end, From::Left);
    }
  }

  // Between two numbers. A slash or a dash says nothing: it may part those of a date, or two of them.
  bool isOperation(size_t at) const {
    if (letters_[at] == '/' || !among(kOperators, letters_[at])) return false;
    const size_t before = letters_.find_last_not_of(u' ', at - 1),
                 after = letters_.find_first_not_of(u' ', at + 1);
    return before != letters_.npos && after != letters_.npos && from_[before] == From::Number &&
           from_[after] == From::Number;
  }

  // Both halves of a pair go together: from the right when an Arabic letter stands between them.
  void joinPairs() {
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
        const size_t start = *first;
        open.erase(first.base() - 1, open.end());
        partner_[start] = i;
        partner_[i] = start;
        if (std::find(from_.begin() + start, from_.begin() + i, From::Right) != from_.begin() + i)
          from_[start] = from_[i] = From::Right;
      } else if (mark % 2 == 0) {
        open.push_back(i);
      }
    }
  }

  // What stands around an equals sign, or another of a sum, is read from the left up to the next Arabic
  // letter.
  void keepSumWhole(size_t equals) {
    const auto belongs = [&](size_t at) {
      if (partner_[at] != kNone) return from_[at] != From::Right && (partner_[at] < equals) == (at < equals);
      return from_[at] == From::Number || from_[at] == From::Left || letters_[at] == ' ' ||
             letters_[at] == '=' || among(kOperators, letters_[at]) || among(kDashes, letters_[at]) ||
             among(kInsideNumbers, letters_[at]);
    };
    const auto edge = [&](size_t at) { return letters_[at] == ' ' || among(kInsideNumbers, letters_[at]); };
    size_t begin = equals, end = equals + 1;
    while (begin > 0 && belongs(begin - 1)) --begin;
    while (begin < equals && edge(begin)) ++begin;
    while (end < size() && belongs(end)) ++end;
    const bool asked = end < size() && (letters_[end] == u'؟' || letters_[end] == '?') &&
                       letters_.find_first_not_of(u' ', equals + 1) == end;
    if (asked) ++end;
    while (end > equals + 1 && edge(end - 1)) --end;
    const auto sign = [&](size_t at) {
      return among(kOperators, letters_[at]) || among(kDashes, letters_[at]);
    };
    // With an Arabic letter in it, all of the sum is read from the right.
    const bool partOfOne = (sign(begin) && letters_[begin + 1] == ' ') || (sign(end - 1) && end < size());
    if (begin < equals && end > equals + 1 && !partOfOne)
      std::fill(from_.begin() + begin, from_.begin() + end, From::Left);
  }

  // Numbers after a Latin word belong to it, as do pairs around what isn't Arabic.
  void followLetters() {
    From letter = around_;
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] == From::Neighbours && partner_[i] != kNone)
        from_[i] = from_[partner_[i]] = beginsLatin(i) ? From::Left : letter;
      if (from_[i] == From::Number && letter == From::Left) from_[i] = From::Left;
      if (from_[i] == From::Left || from_[i] == From::Right) letter = from_[i];
    }
  }

  // A pair around a Latin word, with another one behind it: "Tom" and "Jerry".
  bool beginsLatin(size_t open) const {
    const size_t close = partner_[open], next = letters_.find_first_not_of(u' ', close + 1);
    return close > open && next != letters_.npos && from_[next] == From::Left &&
           std::find(from_.begin() + open, from_.begin() + close, From::Left) != from_.begin() + close;
  }

  void followNeighbours() {
    for (size_t i = 0; i < size(); ++i) {
      if (from_[i] != From::Neighbours) continue;
      size_t end = i;
      while (end < size() && from_[end] == From::Neighbours) ++end;
      const From before = i > 0 ? from_[i - 1] : around_, after = end < size() ? from_[end] : around_;
      if (before != From::Right && after != From::Right && together(i, end)) {
        std::fill(from_.begin() + i, from_.begin() + end, From::Left);
      } else {
        std::fill(from_.begin() + i, from_.begin() + end, From::Right);
        keepSigns(i, end, before, after);
      }
      i = end - 1;
    }
  }

  // Whether what stands between two numbers or Latin words is read with them from the left.
  bool together(size_t begin, size_t end) const {
    if (begin == 0 || end == size() || (from_[begin - 1] == From::Left && from_[end] == From::Left))
      return true;
    const std::u16string_view between = std::u16string_view(letters_).substr(begin, end - begin);
    const bool unit = from_[end] == From::Left && between.find(u' ') == between.npos;  // 25°C
    if (unit) return true;
    if (between == u" ")
      return from_[begin - 1] != From::Number || from_[end] != From::Number || isOneNumber(begin);
    const size_t first = between.find_first_not_of(u' ');
    if (first == between.npos || between.find_first_not_of(u' ', first + 1) != between.npos) return false;
    const char16_t sign = between[first];
    if (among(kDashes, sign)) return from_[end] == From::Number && !isRange(begin, end);
    return among(kOperators, sign) || (between.size() == 1 && among(kInsideNumbers, sign));
  }

  // Whether the numbers around that blank are parts of one, as in 050 123 4567 or 1 000 000. Others are a
  // row.
  bool isOneNumber(size_t blank) const {
    const auto digit = [&](size_t at) { return at < size() && is(at, Char::Number); };
    size_t first = blank;
    while (first > 0 && (digit(first - 1) || (letters_[first - 1] == ' ' && first > 1 && digit(first - 2))))
      --first;
    if (u_charDigitValue(letters_[first]) == 0 || (first > 0 && letters_[first - 1] == '+'))
      return digit(first + 1);
    for (size_t at = first, length = 0;; ++at) {
      if (digit(at)) {
        ++length;
        continue;
      }
      const bool isFirst = at - length == first;
      if (isFirst ? length > 3 : length != 3) return false;
      if (at >= size() || letters_[at] != ' ' || !digit(at + 1)) return true;
      length = 0;
    }
  }

  // A range or a score, such as 1939-1945 or 2-1. Dates have a second dash, phone numbers begin with a zero.
  bool isRange(size_t begin, size_t end) const {
    const auto dash = [&](size_t at) { return at < size() && among(kDashes, letters_[at]); };
    const auto digit = [&](size_t at) { return at < size() && is(at, Char::Number); };
    size_t first = begin;
    while (first > 0 && digit(first - 1)) --first;
    size_t last = end;
    while (digit(last)) ++last;
    const bool phone = begin - first > 2 && u_charDigitValue(letters_[first]) == 0;
    const bool longer = (first > 1 && dash(first - 1) && digit(first - 2)) || (dash(last) && digit(last + 1));
    return !phone && !longer && !(first > 0 && letters_[first - 1] == '+');
  }

  // The sign before a number, the @ of a name, the plus signs of C++.
  void keepSigns(size_t begin, size_t end, From before, From after) {
    const char16_t last = letters_[end - 1];
    const bool alone = end - begin > 1 || before == From::Right;
    if (alone &&
        ((after == From::Number && among(u"+-−×√#$€£", last)) || (after == From::Left && among(u"@#", last))))
      from_[end - 1] = From::Left;
    if (before != From::Left || !is(begin - 1, Char::Cased)) return;
    size_t at = begin;
    while (at < end && among(u"+#", letters_[at])) ++at;
    if (at < end || end == size()) std::fill(from_.begin() + begin, from_.begin() + at, From::Left);
  }

  static constexpr size_t kNone = -1;
  From around_ = From::Right;  // what the line as a whole is read from
  const std::array<Char, 0x10000>& characters_ = arabicCharacters();
  std::u16string letters_;
  std::vector<From> from_;
  std::vector<size_t> partner_;  // of brackets and quotes, the other half
};

}  // namespace

std::vector<DirectedLetter> MarkDirections(std::u16string_view shaped) { return Line(shaped).directed(); }

}  // namespace velmora::ArabicLetterShaper
