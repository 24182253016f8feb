/*
 * Prepares a signed-in player and a local server for the tests of ranking pages, with helpers to
 * open a page and find its rows. The constructor directs requests to that server before a page is
 * opened, and the destructor checks for errors and resets the shared state.
 */
#pragma once
#include "engine/player.h"
#include "engine/scene_file.h"
#include "model/local_player.h"
#include "net/https_server.h"
#include "net/signed_in_player.h"
#include "ui/scene_navigator.h"

namespace velmora {

// The page of a ranking, over a server that answers what the test says.
struct RankingPage : SignedInPlayer {
  static HttpsServer& server() {
    // Started at the first call and shared by the tests after it, so the last answer given stays
    // until it is replaced.
    static HttpsServer& server = *new HttpsServer(Keys::get().authority);
    return server;
  }
  Player player{0.5f};

  RankingPage() {
    LocalPlayer::GetInstance().id = playerId;
    AppConstants::baseUrl = "https://localhost:" + std::to_string(server().port());
  }
  ~RankingPage() override {
    // Checked for every test built on this fixture, before the cleaning up.
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    LocalPlayer::ResetInstance();
  }

  template <class Page>
  Page& openPage(const char* name) {
    // Pages opened earlier are cleared away first, so one test can open several in turn.
    SceneNavigator::navigationStack = {{.sceneName = SceneNavigator::MainSceneName}};
    stage.destroyEverything();
    player.step();
    return *SceneNavigator::OpenClonedState<Page>(SceneFile::shared(name), stage.root(), {.bars = NoBars});
  }
  // The visible row of that rank.
  template <class Row>
  Row* rowOf(int rank) const {
    // Finds the row by the text it shows.
    for (auto* row : stage.root().allInChildren<Row>(false))
      if (row->rank->text() == std::to_string(rank)) return row;
    return nullptr;
  }
  static HttpsServer::Reply success(const Json& data) {
    return {200, Json::object({{"status", true}, {"data", data}}).dump()};
  }
  // A face that differs from those beside it.
  static Json avatar(int rank) {
    // Faces repeat after 6 ranks and hair after 74, as 7 and 74 share no factor.
    return Json::object({{"face_id", 61 + rank % 6},
                         {"eye_id", 1 + rank % 60},
                         {"mouth_id", 67 + rank % 32},
                         {"hair_id", 100 + rank * 7 % 74},
                         {"special_id", 1}});
  }
  void picture(const std::string& name) { player.picture(BUILD_DIR "/pictures/ranking/" + name + ".png"); }
  void tap(const char* what) {
    player.tap(what);
    player.settle();
  }
};

}  // namespace velmora
