#include <cstdio>
#include <cstring>

#include "app/start.h"
#include "engine/game_loop.h"
#include "engine/preview.h"

int main(int count, char** words) {
  if (count >= 3 && std::strcmp(words[1], "--preview") == 0)
    return velmora::preview(words[2], count >= 5 && std::strcmp(words[3], "--png") == 0 ? words[4] : "");
  if (count > 1) {
    std::fprintf(stderr, "velmora                          the game\nvelmora --preview FILE [--png OUT]  one screen alone\n");
    return 2;
  }
  try {
    velmora::GameLoop loop(std::make_unique<velmora::Window>("Velmora"));
    velmora::startGame();
    loop.run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
