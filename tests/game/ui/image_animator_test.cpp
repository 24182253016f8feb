/*
 * Plays short lists of pictures on an Image and writes down, step by step, which one is shown and
 * which loop events are raised.
 */
#include "ui/widgets/image_animator.h"
#include "support/services_fixture.h"

namespace velmora {
namespace {

struct FrameAnimation : GameParts {
  Node& node = stage.root().add("picture");
  Image& image = node.add<Image>();
  ImageAnimator& animator = node.add<ImageAnimator>();
  std::string told;

  FrameAnimation() {
    animator.OnAnimationLooped.add([this] { told += "looped "; });
    animator.OnAnimationLoopedFirstTime.add([this] { told += "first "; });
  }
  std::string frames(int count) {
    std::string shown;
    // Each step is 0.1 s, and the last character of a picture's name stands for it. The picture at
    // the start isn't recorded, so a list of three begins with 2.
    for (int i = 0; i < count; ++i) {
      player.step(0.1);
      shown += image.picture().name.back();
    }
    return shown;
  }
};

TEST_F(FrameAnimation, StopsAtTheLastFrameOrBeginsAgain) {
  const std::vector<Picture> pictures = {{"Images/eyes/1"}, {"Images/eyes/2"}, {"Images/eyes/3"}};
  // A little less than a step, so that rounding can't hold a frame back until the next one.
  animator.PlayAnimation(pictures, 0.1f - 1e-4f);
  EXPECT_EQ(frames(5), "23333");
  EXPECT_EQ(told, "first looped ");

  told.clear();
  animator.loop = true;
  // Activating the node again starts over from the first picture, and the first-time event is
  // raised once more.
  node.setActive(false);
  node.setActive(true);
  EXPECT_EQ(frames(6), "231231");
  EXPECT_EQ(told, "first looped looped ");
}

TEST_F(FrameAnimation, GoesOneFrameFurtherAfterALongFrame) {
  animator.PlayAnimation({{"Images/eyes/1"}, {"Images/eyes/2"}, {"Images/eyes/3"}}, 0.1f);
  // Five frame lengths pass at once, yet the animation moves on by one picture only.
  stage.frame(0.5f);
  EXPECT_EQ(image.picture().name, "Images/eyes/2");
  animator.PlayAnimation({}, 0.1f);
  player.step(1);
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

}  // namespace
}  // namespace velmora
