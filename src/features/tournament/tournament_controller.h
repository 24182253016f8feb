#pragma once
#include "features/tournament/tournament_game_session.h"
#include "features/tournament/tournament_gameplay.h"
#include "features/tournament/tournament_ranking.h"
#include "model/until_reply.h"

namespace velmora {

enum class PushEventType : int;

// The page of a tournament in which the player takes part: the others, how it goes, and the player's own
// game. It follows the tournament while it is open.
class TournamentController : public Component {
 public:
  Ref<TournamentRanking> ranking;
  Ref<TournamentGameplayController> gameplay;
  Ref<Node> questionPreviewPopupSlider;  // template

  std::shared_ptr<TournamentGameSession> gameSession;

  // The entry of the navigator to which a game returns.
  static constexpr auto JUMP_TO_TOURNAMENT_PAGE_STATE_KEY = "TournamentRanking";

  // Opens the page for the reply to a fetch or an attendance, among the pages below `parent`.
  static void Open(const Json& reply, Ref<Node> parent);
  void Setup(const Json& reply);

  void Play_OnClick();
  void Continue_OnClick();
  void Synchronize_OnClick();
  void GiveUp_OnClick();
  void GetQuestionForReview();
  void Share_OnClick();
  void PullToRefresh();

  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  using Game = TournamentGameSession::Game;

  void Refresh(const Json& reply);
  void Fetch();  // without a sign that it does
  void FetchOnce(const Reply& again);
  void OnTimeOver();
  void Show();
  std::string_view status() const;

  void play();
  void StartGameplay(const Game& game);
  void OnGameplayFinished(bool submitted);
  void OnSynchronized();
  void ShowRequestError(const Json& reply);
  void sendGiveUp();
  void OnGaveUp();
  void ShowReview(const std::vector<tournament::Question>& questions);

  // What the server tells meanwhile.
  Routine listenSoon(bool isNew);
  void hear(PushEventType type, const Json& event);
  void put(const tournament::Player& player, bool withResult);

  tournament::Tournament& tournament() const { return gameSession->response.data.tournament; }

  Asking fetching_;
  int news_ = 0;  // counts what a reply that is still on its way may not know
};

}  // namespace velmora
