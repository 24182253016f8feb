#include <cstdio>
#include <string_view>

#include "app/start.h"
#include "app/tour.h"
#include "engine/game_loop.h"
#include "engine/preview.h"

namespace {

constexpr auto kHelp = R"(velmora                            the game
velmora --tour FOLDER              plays a little by itself, without a display, and leaves pictures there
velmora --preview FILE             one scene or template alone
velmora --preview FILE --png OUT   the same as a picture
)";

int play() {
  velmora::GameLoop loop(std::make_unique<velmora::Window>("Velmora"));
  velmora::startGame();
  loop.run();
  return 0;
}

int run(int count, char** words) {
  const auto word = [&](int i) { return i < count ? std::string_view(words[i]) : std::string_view(); };
  if (count == 1) return play();
  if (count == 3 && word(1) == "--tour") return velmora::takeTour(words[2]) ? 0 : 1;
  if (count == 3 && word(1) == "--preview") return velmora::preview(words[2], "");
  if (count == 5 && word(1) == "--preview" && word(3) == "--png") return velmora::preview(words[2], words[4]);
  std::fputs(kHelp, stderr);
  return 2;
}

}  // namespace

int main(int count, char** words) {
  try {
    return run(count, words);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
