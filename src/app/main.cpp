/*
 * Turns the command line into one mode of the program and that mode's result into the exit code.
 * main passes the words to run, which compares their number and spelling and calls the mode that
 * fits. An exception that gets out of a mode ends in main as a line on stderr and exit code 1.
 */
#include <cstdio>
#include <string_view>

#include "app/start.h"
#include "app/tour.h"
#include "config/app_constants.h"
#include "core/files.h"
#include "core/settings.h"
#include "engine/game_loop.h"
#include "engine/preview.h"
#include "platform/link_activation.h"
#include "platform/web_view.h"

namespace {

using namespace velmora;

constexpr auto kHelp = R"(velmora                            the game
velmora LINK                       the game, or the one that runs already, where a link such as xeldp://go?ui!shop leads
velmora --hand-over LINK           leads the game that runs there; fails when none does
velmora --display                  fails when there is no display to play on
velmora --tour FOLDER              plays a little by itself, without a display, and leaves pictures there
velmora --preview FILE             one scene or template alone, in the language of the settings
velmora --preview FILE --png OUT   the same as a picture
)";

int play(const std::string& link = "") {
  LinkActivation::begin(link);
  GameLoop loop(std::make_unique<Window>("Velmora"));
  startGame();
  loop.run();
  return 0;
}

// Without a settings file nothing is loaded and the language isn't set here. An empty png means
// that no picture was asked for.
int show(const char* file, const char* png) {
  if (Files::exists(Settings::defaultPath())) {
    Settings::load();
    Localization::currentLanguage = AppConstants::editionLanguage();
  }
  return preview(file, png);
}

// The count includes the program's own name, so "velmora --tour out" has 3. A place past the end
// reads as an empty word, which matches no option.
int run(int count, char** words) {
  const auto word = [&](int i) { return i < count ? std::string_view(words[i]) : std::string_view(); };
  if (count == 1) return play();
  // The game that runs already gets the link first; only when the hand-over fails does this
  // process become the game.
  if (count == 2 && word(1).starts_with(NativeWebView::linkScheme))
    return LinkActivation::handOver(words[1]) ? 0 : play(words[1]);
  if (count == 3 && word(1) == "--hand-over") return LinkActivation::handOver(words[2]) ? 0 : 1;
  if (count == 2 && word(1) == "--display") return Window::hasDisplay() ? 0 : 1;
  if (count == 3 && word(1) == "--tour") return takeTour(words[2]) ? 0 : 1;
  if (count == 3 && word(1) == "--preview") return show(words[2], "");
  if (count == 5 && word(1) == "--preview" && word(3) == "--png") return show(words[2], words[4]);
  // Help that was asked for ends with 0, and a line that fits nothing with 2, apart from the 1 of
  // a mode that failed.
  const bool asked = word(1) == "--help";
  std::fputs(kHelp, asked ? stdout : stderr);
  return asked ? 0 : 2;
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
