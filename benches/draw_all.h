#pragma once
#include "engine/graphic.h"
#include "engine/window.h"

namespace bench {

// The whole screen, also what is there already.
inline void drawAll(velmora::Window& window) {
  velmora::Painter& painter = window.beginFrame();
  painter.drawAnew();
  velmora::Scenery::paint(painter);
  window.present();
}

}  // namespace bench
