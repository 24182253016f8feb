// What a frame costs while a ranking of 10,000 players is scrolled, with all their faces.
#include <unistd.h>

#include <filesystem>

#include "app/floors.h"
#include "config/market_links.h"
#include "core/files.h"
#include "core/main_thread.h"
#include "core/settings.h"
#include "draw_all.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "features/ranking/rank_list.h"
#include "full_copy.h"
#include "measure.h"
#include "server/net/web_server.h"

using namespace velmora;

namespace {

// Serves a made-up ranking of 10,000 players from a local server in this process, opens the
// ranking page on it and scrolls the list. Each scrolled frame, with a full redraw, is set against
// one copy of a whole screen. The server has to run before its port can go into baseUrl, and both
// come before Setup. The figure counts the time of the main thread alone, so work on other threads
// stays out of it.
constexpr int kPlayers = 10000;

// Each with parts of their own choice, out of all that there are.
Json ranking() {
  // The factors spread the parts of the faces: player 10 gets face 65, eye 11, mouth 85, hair 136
  // and special 1. Scores fall by 2 with each rank, from 20,000 down to 2.
  Json near = Json::array();
  for (int i = 0; i < kPlayers; ++i)
    near.add(Json::object({{"id", 1000 + i},
                           {"name", "لاعب " + std::to_string(i)},
                           {"level", i % 40},
                           {"score", 2 * (kPlayers - i)},
                           {"rank", i + 1},
                           {"weekly_score", 0},
                           {"writing_score", 0},
                           {"trophies", 0},
                           {"avatar", Json::object({{"face_id", 61 + i % 6},
                                                    {"eye_id", 1 + i * 7 % 60},
                                                    {"mouth_id", 67 + i * 5 % 32},
                                                    {"hair_id", 100 + i * 11 % 74},
                                                    {"special_id", i % 3 ? 1 : 194 + i % 40}})}}));
  return Json::object({{"status", true}, {"data", Json::object({{"near", near}, {"top", Json::array()}})}});
}

}  // namespace

int main() {
  const auto home = std::filesystem::temp_directory_path() / ("velmora-bench-" + std::to_string(getpid()));
  std::filesystem::create_directories(home);
  Files::setHome(home);
  const server::Authority authority(home.string());
  // The ranking is built once and held by the handler, which gives it for any path.
  const server::WebServer server(authority, 0, "/", [reply = ranking()](const auto&) {
    return server::Reply{200, reply};
  });
  Settings::use(Settings::fresh().set("tls.authorityFile", authority.authorityFile));
  connectFloors();
  MarketLinks::DetectDevice();
  AppConstants::baseUrl = "https://localhost:" + std::to_string(server.port());

  auto& stage = Stage::get();
  auto window = Window::offScreen(1);
  auto frame = [&] {
    stage.frame(1.0f / 60);
    bench::drawAll(*window);
    stage.endFrame();
  };
  auto& page = instantiate("rank_list", stage.root()).need<RankListController>();
  page.Setup(RankListType::SCORE);
  // The list is empty until the reply has come, and scrolling it before would measure nothing. A
  // ranking without players would never end this loop.
  while (!page.list->totalCount) {
    MainThread::wait(0.02);
    frame();
  }
  bench::FullCopy copy;
  float at = 0;
  auto scrolled = [&] {
    page.list->setOffset(at += 37);
    frame();
  };
  bench::print("frame.ranks", bench::ratio(600, scrolled, [&] { copy.draw(); }), "ratio");
  std::filesystem::remove_all(home);
  std::fflush(stdout);
  std::_Exit(0);  // the threads of requests need not end first
}
