#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "model/booster.h"
#include "model/clan/clan_role.h"
#include "model/friend.h"
#include "model/games/abstract_game.h"
#include "model/special_event_model.h"
#include "model/tournament_records.h"
#include "model/unlimited_game_request.h"
#include "model/vori_pass_model.h"

namespace velmora {

enum class PushEventType : int;

class ClanModel;

// The signed-in player, with everything that belongs to them and the requests that they make. Main thread
// only.
//
// Requests return at once; one of the two callbacks runs later. A reply has changed the player when
// `onSuccess` gets it. `onFailure` gets the server's refusal, and nothing has changed.
class LocalPlayer : public AbstractPlayer, public std::enable_shared_from_this<LocalPlayer> {
 public:
  static LocalPlayer& GetInstance();
  static void ResetInstance();  // signed out: nothing of the player stays

  // The account.
  std::string invitationCode;
  std::string email, phoneNumber;
  std::string pendingPhoneNumber;  // waits for the code that was sent to it, also after a new start
  bool usernameChanged = false, isEmailVerified = false;
  bool guest = false;       // has not chosen a name yet
  std::string chatToken;    // password of the real-time channel
  bool isOutdated = false;  // the server knows more: the main screen loads the player anew

  // Score and experience. Write the latter through SetCurrentXp.
  int weeklyScore = 0, weeklyRank = 0, rank = 0;
  int currentXp = 0, maxXp = 0;
  int dailyRecord = 0, weeklyRecord = 0, allTimeRecord = 0, lastScoreRecord = 0;  // of record mode

  // People.
  std::vector<Friend> friends;
  std::vector<int64_t> blocking, blockers;  // whom the player blocks, and who blocks the player
  std::optional<ClanRole> clanRole;
  std::vector<int64_t> clanInvitedPlayerIds;  // since the last load

  // What the main screen lists.
  std::vector<std::shared_ptr<AbstractGame>> games;
  std::vector<TournamentGameCellData> tournaments;

  // Hearts, offers and events. All times are the server's.
  HeartsCounter hearts;
  int computedHearts = 0;           // with those that have grown back since the server last counted
  int64_t heartsRegeneratedAt = 0;  // from here the next one grows
  Booster booster;
  UnlimitedGameRequest unlimitedGames;
  std::optional<SpecialEventModel> specialEvent;
  std::optional<VoriPassModel> voriPass;
  int64_t nextFreeCoinAdAt = 0, nextFreeLuckySpinAt = 0;
  bool isSale = false, avatarSales = false;
  int64_t avatarSalesStartTime = 0, specialOfferEnds = 0;

  // The data of a player load, a login or a registration. Throws JsonError, having changed nothing, when
  // something is missing that every player has.
  void ParseUser(const Json& data);
  // Takes the events that came with the player; those that came before it registers are handed over at once.
  void SetPendingEventsHandler(Callback<const Json&> handler);
  void SetCurrentXp(int xp);
  // Lets hearts grow back as time goes by; the server confirms them unless it leaves that to the client.
  void CalculateUserHearts();

  bool IsRecordModeUnlocked() const;
  bool AreHeartsUnlocked() const;
  bool ShouldShowCategoryInterstitial(bool userSelectedCategory, int roundNumber) const;
  bool AwaitsEmailConfirmation() const { return !email.empty() && !isEmailVerified; }
  bool IsClanAdmin() const { return clanRole == ClanRole::ADMIN; }
  bool IsClanOwner() const { return clanRole == ClanRole::OWNER; }

  // Friends.
  bool IsFriend(int64_t friendId) const { return GetFriendWithId(friendId) != nullptr; }
  const Friend* GetFriendWithId(int64_t friendId) const;
  void AddToFriendList(const AbstractPlayer& player);
  void FetchFriends(Reply onSuccess, Reply onFailure);
  void AddFriend(const AbstractPlayer& player, Reply onSuccess, Reply onFailure);
  void DeleteFriends(const std::vector<int64_t>& ids, Reply onSuccess, Reply onFailure);

  // What a real-time event changes in these records. It is done once, before any screen hears of it.
  void TakeEvent(PushEventType type, const Json& event);

  // Games. The first seven take real-time events.
  void SetGameWaitingForOpponent(const Json& event);
  void ApplyOpponentFinishedFirst(const Json& event);
  void ApplyGameFinished(const Json& event);
  void ApplyGameExpired(const Json& event);
  std::shared_ptr<AbstractGame> ApplyOpponentGaveUp(const Json& event);
  std::shared_ptr<AbstractGame> RemoveGame(const Json& event);
  void UpdateGameOpponent(const Json& event);
  std::shared_ptr<AbstractGame> GetGameById(int64_t gameId) const;
  void AddGame(std::shared_ptr<AbstractGame> game);
  void CountUnseenMessage(int64_t senderId);  // in every game against them, also in one that is yet to come
  void ClearUnseenMessages(const AbstractGame& game);
  // The player's turn first, the game that has waited longest on top; then the others, newest first.
  void SortGameList();
  void DropCompleted();
  int CountActiveGames() const;
  int CountMyTurnGames() const;
  int CountActiveGamesWithOpponent(int64_t opponentId) const;
  bool HasRoomForTurnGame() const { return CountMyTurnGames() < 6; }
  bool CanStartNewGame() const;
  const char* ExtraGame() const;  // "1" with a game beyond the limit that the player has paid for
  void StartRandomGame(Reply onSuccess, Reply onFailure, bool watchedAd);
  void GameInvite(int64_t opponentId, Reply onSuccess, Reply onFailure, bool isPlayAgain);
  void FindOpponent(const std::string& query, Callback<const std::vector<Opponent>&> onSuccess,
                    Reply onFailure);
  void DeleteCompletedGames(Reply onSuccess, Reply onFailure);

  // Tournaments: the list of a load, real-time events, and the reply about one of them.
  void ParseTournaments(const Json& json);
  void ApplyTournamentPush(const Json& event, bool allAttended);
  void UpdateTournamentGameState(const Json& event, bool finished, bool started);
  void UpdateTournamentGameState(const Json& reply);
  void DeleteFinishedTournamentFiles() const;  // the player's stored progress in them

  // The clan: its summary in `clan`, the role in `clanRole`, and all of it in CurrentGameHolder::CurrentClan
  // once a page has loaded it; from then on `clan` is that one. These three change together, and with them
  // what is heard of the clan's topic.
  void EnterClan(std::shared_ptr<AbstractClanModel> joined, ClanRole role);
  void ForgetClan();  // left, or removed
  // What is heard from here on, for as long as the caller keeps it: a clan that is being loaded doesn't know
  // of it yet.
  using HeardEvents = std::vector<std::pair<PushEventType, Json>>;
  std::shared_ptr<const HeardEvents> ListenToClan();
  void TakeClan(std::shared_ptr<ClanModel> loaded, const HeardEvents& meanwhile);

  // Other players.
  void InviteToClan(const AbstractPlayer& player, Reply onSuccess, Reply onFailure);
  void ReportUser(int64_t userId, Reply onSuccess, Reply onFailure) const;

  // Rank lists of record mode, for one category or with -1 for all.
  enum class RecordRank { Users, Friends, Clans };
  enum class RecordPeriod { Daily, Weekly, AllTime };
  void FetchRecordRank(RecordRank who, RecordPeriod period, int categoryId, Reply onSuccess,
                       Reply onFailure) const;

  // Hearts, wheel, shop and adverts.
  void ReloadHearts(Action onSuccess, Reply onFailure);
  void GetNextLuckySpinTime();
  void GetShopFlags();
  // `video` names the one that was watched, which is paid for once however often it is asked.
  void GetAdReward(Reply onSuccess, Reply onFailure, int amount, const std::string& video);

  // The account. A value that isn't given stays as it is.
  struct ProfileChange {
    std::optional<std::string> username;
    std::string email;
    std::string currentPassword, newPassword, confirmNewPassword;
  };
  void EditUserProfile(const ProfileChange& change, Reply onSuccess, Reply onFailure);
  void InsertPhoneNumber(const std::string& number, Reply onSuccess, Reply onFailure);
  void VerifyPhoneNumber(const std::string& code, const std::string& number, Reply onSuccess,
                         Reply onFailure);
  void ForgetPassword(const std::string& usernameOrEmail, Reply onSuccess, Reply onFailure) const;

 private:
  std::string PendingPhoneNumberKey() const;  // of the preferences
  void readPlayer(const Json& data);
  void readAccount(const Json& player);
  void readLists(const Json& data);
  void ParseFriends(const Json& json);
  void RemoveFriends(const std::vector<int64_t>& ids);
  std::shared_ptr<AbstractGame> updateGame(const Json& event, std::optional<GameState> state);
  void takeTotals(const Json& event);
  void takeKnownTotals(const Json& event);
  void setUnseenMessages(int64_t sender, int count);

  void TakeClanEvent(PushEventType type, const Json& event);

  Callback<const Json&> pendingEventsHandler_;
  Json pendingEvents_;
  std::map<int64_t, int> unseenMessages_;  // by their senders, also without a game against them
  std::vector<std::weak_ptr<HeardEvents>> clanListeners_;
};

}  // namespace velmora
