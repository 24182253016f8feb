/*
 * Puts rows of premultiplied pixels on a target, in groups where SSE2 is there and one by one for
 * the rest, or for the whole row without it. Each loop goes on from the index at which the one
 * before stopped, so a row of 23 pixels is done as 16, 4 and 3 single ones. A source pixel's
 * colours must already be multiplied by its alpha, since they are added as they are and only what
 * lies below is scaled down.
 */
#include "engine/drawing/rows.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

namespace velmora {
namespace {

#ifdef __SSE2__
// Four pixels, each times its own factor of 256 (given as a 32-bit number).
__m128i timesEach(__m128i pixels, __m128i factors) {
  const __m128i zero = _mm_setzero_si128();
  // The factor goes into all four 16-bit lanes of its pixel, one for each channel. A product is at
  // most 255 * 256 = 65280, which still fits in a lane.
  const __m128i pairs = _mm_or_si128(factors, _mm_slli_epi32(factors, 16));
  const __m128i low = _mm_mullo_epi16(_mm_unpacklo_epi8(pixels, zero), _mm_unpacklo_epi32(pairs, pairs));
  const __m128i high = _mm_mullo_epi16(_mm_unpackhi_epi8(pixels, zero), _mm_unpackhi_epi32(pairs, pairs));
  return _mm_packus_epi16(_mm_srli_epi16(low, 8), _mm_srli_epi16(high, 8));
}

__m128i mixed(__m128i below, __m128i above) {
  const __m128i alpha = _mm_srli_epi32(above, 24);
  // An alpha of 255 counts as 256, so that nothing shines through an opaque pixel: 256 - (255 + 1)
  // = 0. For 128 the rest is 256 - 129 = 127.
  const __m128i rest = _mm_sub_epi32(_mm_set1_epi32(256), _mm_add_epi32(alpha, _mm_srli_epi32(alpha, 7)));
  return _mm_adds_epu8(above, timesEach(below, rest));
}

bool all(__m128i equal) { return _mm_movemask_epi8(equal) == 0xffff; }
#endif

}  // namespace

void mixRow(uint32_t* target, const uint32_t* source, int count) {
  int i = 0;
#ifdef __SSE2__
  const __m128i full = _mm_set1_epi32(static_cast<int>(0xff000000));
  const auto opaque = [&](__m128i pixels) { return all(_mm_cmpeq_epi32(_mm_and_si128(pixels, full), full)); };
  const auto empty = [](__m128i pixels) { return all(_mm_cmpeq_epi32(pixels, _mm_setzero_si128())); };
  const auto mix = [&](__m128i* place, __m128i above) {
    if (opaque(above))
      _mm_storeu_si128(place, above);
    else if (!empty(above))
      _mm_storeu_si128(place, mixed(_mm_loadu_si128(place), above));
  };
  for (; i + 16 <= count; i += 16) {  // most of a picture is opaque or empty
    const auto* from = reinterpret_cast<const __m128i*>(source + i);
    auto* to = reinterpret_cast<__m128i*>(target + i);
    const __m128i a = _mm_loadu_si128(from), b = _mm_loadu_si128(from + 1), c = _mm_loadu_si128(from + 2),
                  d = _mm_loadu_si128(from + 3);
    // The AND has full alpha only if all sixteen pixels do, and the OR below is zero only if all
    // of them are, so one test each decides for the whole group.
    if (opaque(_mm_and_si128(_mm_and_si128(a, b), _mm_and_si128(c, d)))) {
      _mm_storeu_si128(to, a);
      _mm_storeu_si128(to + 1, b);
      _mm_storeu_si128(to + 2, c);
      _mm_storeu_si128(to + 3, d);
    } else if (!empty(_mm_or_si128(_mm_or_si128(a, b), _mm_or_si128(c, d)))) {
      mix(to, a);
      mix(to + 1, b);
      mix(to + 2, c);
      mix(to + 3, d);
    }
  }
  for (; i + 4 <= count; i += 4)
    mix(reinterpret_cast<__m128i*>(target + i),
        _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + i)));
#endif
  for (; i < count; ++i) target[i] = mixed(target[i], source[i]);
}

// Fades the source first, colours and alpha by the same factor, so that it stays premultiplied for
// the mixing that follows.
void mixRow(uint32_t* target, const uint32_t* source, int count, uint32_t alpha) {
  int i = 0;
#ifdef __SSE2__
  const __m128i alphas = _mm_set1_epi32(static_cast<int>(alpha));
  for (; i + 4 <= count; i += 4) {
    const __m128i above = _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + i));
    if (all(_mm_cmpeq_epi32(above, _mm_setzero_si128()))) continue;
    auto* place = reinterpret_cast<__m128i*>(target + i);
    _mm_storeu_si128(place, mixed(_mm_loadu_si128(place), timesEach(above, alphas)));
  }
#endif
  for (; i < count; ++i) target[i] = mixed(target[i], times(source[i], alpha));
}

void fillRow(uint32_t* target, uint32_t pixel, int count) {
  // Zero adds nothing and would leave 256 of 256 parts of what is there.
  if (!pixel) return;
  const bool opaque = pixel >> 24 == 255;
  int i = 0;
#ifdef __SSE2__
  const __m128i above = _mm_set1_epi32(static_cast<int>(pixel));
  for (; i + 4 <= count; i += 4) {
    auto* place = reinterpret_cast<__m128i*>(target + i);
    _mm_storeu_si128(place, opaque ? above : mixed(_mm_loadu_si128(place), above));
  }
#endif
  for (; i < count; ++i) target[i] = opaque ? pixel : mixed(target[i], pixel);
}

}  // namespace velmora
