// What a frame of a round costs while the player thinks and the clock runs.
#include <unistd.h>

#include <filesystem>

#include "core/files.h"
#include "core/settings.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "engine/window.h"
#include "features/match/round_screen.h"
#include "full_copy.h"
#include "measure.h"
#include "model/games/current_game_holder.h"
#include "ui/tutorial_progress_file.h"

using namespace velmora;

namespace {

// Makes a match with one round of three equal questions, opens the round screen on it and runs it
// until the timer of the choices has begun. Then it measures the same frame twice against one copy
// of a whole screen: first with the painter left to draw what it finds necessary, then with
// everything drawn anew. The match must be in CurrentGameHolder before the screen is set up.
Json question(int number) {
  Json choices = Json::array({"القاهرة", "الرياض", "الدار البيضاء", "بغداد"});
  return Json::object({{"id", number},
                       {"question", "ما أكبر مدينة في العالم العربي من حيث عدد السكان؟"},
                       {"choices", choices},
                       {"answer", 1},
                       {"time", 600},
                       {"category_id", 162},
                       {"type", "text"}});
}

Json game() {
  const Json round = Json::object({{"id", 1},
                                   {"number", 1},
                                   {"category", Json::object({{"id", 162}, {"title", "جغرافيا"}})},
                                   {"questions", Json::array({question(1), question(2), question(3)})}});
  return Json::object({{"id", 1},
                       {"state", 2},
                       {"my_score", 0},
                       {"opponent_score", 0},
                       {"current_round_number", 1},
                       {"updated_at", 1},
                       {"rounds", Json::array({round})}});
}

}  // namespace

int main() {
  const auto home = std::filesystem::temp_directory_path() / ("velmora-bench-" + std::to_string(getpid()));
  Files::setHome(home);
  Settings::use(Settings::fresh());
  TutorialProgressFile::SetAll(true);
  auto& stage = Stage::get();  // a game's texts come from it
  CurrentGameHolder::Game = std::make_shared<PvpGame>(game());

  auto window = Window::offScreen(1);
  bench::FullCopy copy;
  auto& round = instantiate("round", stage.root()).need<RoundController>();
  bool whole = false;
  auto frame = [&] {
    stage.frame(1.0f / 60);
    Painter& painter = window->beginFrame();
    if (whole) painter.drawAnew();
    Scenery::paint(painter);
    window->present();
    stage.endFrame();
  };
  round.Setup();
  // One second of the stage's time before the tap on the card, and three after it, for what the
  // screen does before the clock runs.
  for (int i = 0; i < 60; ++i) frame();
  round.OnCardTap();
  for (int i = 0; i < 180; ++i) frame();
  // Without a running timer the figures would be those of another screen, so none is printed and
  // the program fails.
  if (!round.choicesPanel->timer->isTimerBegan()) return 1;
  for (const char* figure : {"frame.clock", "frame.round"}) {
    bench::print(figure, bench::ratio(120, frame, [&] { copy.draw(); }), "ratio");
    // The first pass, frame.clock, ran with this false; from here on each frame calls drawAnew,
    // for frame.round.
    whole = true;
  }
  std::filesystem::remove_all(home);
}
