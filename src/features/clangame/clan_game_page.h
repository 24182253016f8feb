#pragma once
#include <vector>

#include "engine/controls/pull_to_refresh.h"
#include "features/clangame/clan_game_header.h"
#include "features/clangame/clan_game_play.h"
#include "features/clangame/clan_game_round.h"
#include "model/until_reply.h"

namespace velmora {

enum class PushEventType : int;

// A game between the player's clan and another one, with its rounds. It follows the game while it is open.
class ClanGamePageController : public Component {
 public:
  Ref<ClanGameSceneHeader> header;
  Ref<Node> cellParent, roundCell;  // the list, and the template of its cells
  Ref<velmora::PullToRefresh> refreshControl;
  Ref<ClanGamePlayController> gamePlay;
  Ref<Node> questionPreviewPopupSlider;  // template

  std::shared_ptr<ClanGame> clanGame;

  // Brings the game before it shows it, among the pages below `parent`.
  static void Open(const AbstractClanGame& game, Ref<Node> parent);
  void Setup(std::shared_ptr<ClanGame> game);

  void PullToRefresh();
  void RequestToFetchClan();  // the other one's profile

  void enabled() override;
  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void Fetch();  // without a sign that it does
  void FetchOnce(const Reply& again);
  void OnGameFetched(const Json& reply);
  void RefreshPage();

  void StartRound(ClanRoundModel& round);
  void OpenRoundPlay(std::shared_ptr<ClanRoundModel> round, std::shared_ptr<ClanGame> game);
  void OnRoundDone();
  void SyncRound(ClanRoundModel& round);
  void OnRefused(const Json& reply);
  void GetQuestionForReview(ClanRoundModel& round);
  void ShowQuestionsForReview(const ClanRoundModel& round);

  void listen();
  void hear(PushEventType type, const Json& event);

  std::vector<Ref<ClanGameRoundController>> roundCells_;
  Asking fetching_;
  bool playsRound_ = false;
  int changes_ = 0;  // that a reply may not know yet
  int fetches_ = 0;  // of several replies only the one to the latest counts
};

}  // namespace velmora
