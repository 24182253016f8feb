#include <malloc.h>

#include "engine/drawing/textures.h"
#include "engine/resources.h"
#include "support/main_fixture.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes();  // of the address sanitizer

namespace velmora {
namespace {

size_t heapInUse() {
#if defined(__SANITIZE_ADDRESS__)
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

// Whatever is opened goes for good when it is closed. Memory that something still refers to is no leak for
// the tools that look for leaks, so it is counted here.
struct Lasting : MainScreen {
  Lasting() {  // what is seen by chance, such as a face, may not count
    for (const auto& name : Resources::names(Resources::Kind::Picture)) Textures::find(name);
  }
  void visitOften(const std::string& name, const std::function<void()>& visit) {
    auto visits = [&](int count) {
      for (int i = 0; i < count; ++i) visit();
      player.settle();
      return heapInUse();
    };
    const size_t before = visits(10);  // pictures, texts and fonts stay
    const size_t after = visits(90);
    EXPECT_LT(after, before + 90 * 1000) << name;
  }
};

TEST_F(Lasting, AHundredVisitsLeaveNothingBehind) {
  for (const auto& name : Resources::names(Resources::Kind::Scene))
    visitOften(name, [&] {
      SceneNavigator::OpenScene(name);
      player.step(0.1);
      Stage::get().destroyEverything();
      player.step();
    });
  for (const auto& name : Resources::names(Resources::Kind::Template))
    visitOften(name, [&] {
      Node& made = instantiate(name, Stage::get().root());
      player.step(0.1);
      made.destroy();
      player.step();
    });
}

}  // namespace
}  // namespace velmora
