/*
 * Steps through a list of pictures by adding up frame times, and tells listeners when the end is
 * reached.
 */
#include "ui/widgets/image_animator.h"

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/node.h"

namespace velmora {

static const Registered<ImageAnimator> type("ImageAnimator");

void ImageAnimator::PlayAnimation(std::vector<Picture> frames, float secondsPerFrame) {
  frameArray = std::move(frames);
  framerate = secondsPerFrame;
  frameTimer_ = 0;
  loopCount_ = 0;
  // An empty list plays nothing, so show and update can index the frames without a check.
  isPlaying_ = !frameArray.empty();
  if (isPlaying_) show(0);
}

void ImageAnimator::show(size_t frame) {
  currentFrame_ = frame;
  node().need<Image>().setPicture(frameArray[frame]);
}

// One frame further at most, even after a long pause; what is left over counts for the next.
void ImageAnimator::update() {
  if (!isPlaying_) return;
  frameTimer_ += static_cast<float>(Clock::frame());
  if (frameTimer_ < framerate) return;
  // With 0.1 seconds a frame and 0.25 gathered, one frame is shown and 0.15 stays, enough for
  // another at the next update.
  frameTimer_ -= framerate;
  if (currentFrame_ + 1 < frameArray.size()) return show(currentFrame_ + 1);
  isPlaying_ = loop;
  if (loop) show(0);
  // The state is settled before the events. PlayAnimation resets the count, so each new start has
  // a first time again.
  if (++loopCount_ == 1) OnAnimationLoopedFirstTime();
  OnAnimationLooped();
}

void ImageAnimator::describe(Describe& t) {
  using I = ImageAnimator;
  t.members<&I::frameArray, &I::framerate, &I::loop>()
      .events<&I::OnAnimationLooped, &I::OnAnimationLoopedFirstTime>();
}

}  // namespace velmora
