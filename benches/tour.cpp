// What the game holds at most when every one of its screens has been opened once and closed again.
#include "draw_all.h"
#include "measure.h"
#include "support/every_screen/every_screen.h"

using namespace velmora;

namespace {

struct Tour : EveryScreen {
  Tour() : EveryScreen("ar") {}
  void TestBody() override {}
};

}  // namespace

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  Tour tour;
  const auto window = Window::offScreen(1);
  tour.walk([&](const std::string& name) {
    bench::drawAll(*window);
    if (count > 1) std::fprintf(stderr, "%6.1f MB  %s\n", bench::peakMegabytes(), name.c_str());
  });
  bench::print("memory.tour", bench::peakMegabytes(), "MB");
  return testing::UnitTest::GetInstance()->Failed();  // stuck somewhere, which says nothing about memory
}
