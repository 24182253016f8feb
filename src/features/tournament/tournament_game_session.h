#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "features/tournament/tournament_game_model.h"

namespace velmora {

// One tournament as its page shows it: the server's last word about it, and the player's own game, which may
// wait in its file to be continued or to be sent. Main thread only.
//
//   gameSession = std::make_shared<TournamentGameSession>(reply);  // to a fetch or an attendance
//   gameSession->LoadSavedGame();
//   const Waiting wait(*this);
//   gameSession->PlayOrContinue(wait.then(&TournamentController::StartGameplay), wait.failed());
class TournamentGameSession : public std::enable_shared_from_this<TournamentGameSession> {
 public:
  using Player = tournament::Player;
  using Question = tournament::Question;
  using Game = std::shared_ptr<TournamentGameModel>;

  TournamentResponse response;
  Game gameModel;          // none until it is loaded or played
  bool NeedsSync = false;  // it is over, and the server hasn't taken it yet

  explicit TournamentGameSession(const Json& reply) : response(reply) {}

  static void PostFetchTournament(int64_t id, Reply onSuccess, Reply onFailure);
  // A new one. `withAd`: a video has been watched in place of a heart.
  static void PostAttendTournament(Reply onSuccess, Reply onFailure, bool withAd);

  // True when there is a game to go on with or to send.
  bool LoadSavedGame();
  void TakeReply(const Json& reply);  // to a later fetch
  bool CanContinue() const { return hasSavedGame_ && !NeedsSync; }

  void PlayOrContinue(Callback<Game> onSuccess, Reply onFailure);
  // Sends the game that still has to be sent.
  void Synchronize(Reply onSuccess, Reply onFailure);
  void GiveUp(Reply onSuccess, Reply onFailure);  // and forgets the saved game
  // For PreviewPopupView::SetupTournamentQuestionView: with the player's choices counted from 1.
  void GetQuestionsForReview(Callback<const std::vector<Question>&> onSuccess, Reply onFailure);

  std::string_view Status() const { return tournament().status; }
  bool IsThisTournament(int64_t id) const { return tournament().id == id; }
  int PlayersCount() const { return static_cast<int>(tournament().players.size()); }
  int HighestScore() const;
  int64_t SecondsSinceStart() const;
  const Player* GetPlayerData(int64_t playerId) const;

  void SetStatus(std::string_view status);  // these two also on the main screen's list
  void SetTournamentGaveUp();
  void SetPlayerGaveUp();
  void SetUserGameResult(bool played);  // as the game stands here

 private:
  tournament::Tournament& tournament() { return response.data.tournament; }
  const tournament::Tournament& tournament() const { return response.data.tournament; }
  bool isOver() const;  // for the player
  const TournamentGameModel::File& file();
  void ask(const char* path, const char* name, Reply onSuccess, Reply onFailure,
           std::function<void(const Json&)> read) const;
  void startGame(const Json& reply);
  void forgetGame();
  Player* ownEntry();
  TournamentGameCellData* listed() const;

  TournamentGameModel::File file_;
  bool hasSavedGame_ = false;
};

}  // namespace velmora
