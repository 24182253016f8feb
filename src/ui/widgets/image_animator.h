#pragma once
#include <vector>

#include "engine/event.h"
#include "engine/image.h"

namespace velmora {

// Shows pictures one after the other on its own node's image. It starts with the node.
class ImageAnimator : public Component {
 public:
  std::vector<Picture> frameArray;
  float framerate = 0.1f;  // seconds for each frame
  bool loop = false;       // otherwise the last frame stays

  Event<> OnAnimationLooped;           // at each end of the row
  Event<> OnAnimationLoopedFirstTime;  // at the first one, before the other event

  void PlayAnimation(std::vector<Picture> frames, float secondsPerFrame);
  void StopPlaying() { isPlaying_ = false; }

  void enabled() override { PlayAnimation(frameArray, framerate); }
  void update() override;
  static void describe(Describe& t);

 private:
  void show(size_t frame);

  bool isPlaying_ = false;
  size_t currentFrame_ = 0;
  float frameTimer_ = 0;
  int loopCount_ = 0;
};

}  // namespace velmora
