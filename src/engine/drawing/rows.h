#pragma once
#include <cstdint>

#include "engine/drawing/bitmap.h"

// Rows of pixels put on what is there: the loops in which most of a frame's time goes.
namespace velmora {

inline uint32_t mixed(uint32_t below, uint32_t above) {
  return above + times(below, 256 - factor(above >> 24));
}

void mixRow(uint32_t* target, const uint32_t* source, int count);
void mixRow(uint32_t* target, const uint32_t* source, int count, uint32_t alpha);  // a factor of 256
void fillRow(uint32_t* target, uint32_t pixel, int count);

}  // namespace velmora
