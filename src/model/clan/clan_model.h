#pragma once
#include <memory>
#include <string>
#include <vector>

#include "model/clan/abstract_clan_game.h"
#include "model/clan/clan_feed.h"
#include "model/clan/clan_member_model.h"
#include "model/games/category_info.h"

namespace velmora {

struct ClanEditData {
  std::string title, description, type;  // "PUBLIC" or "PRIVATE"
  std::string minLevel;
};

// With an advert a clan looks for members who like a category.
class ClanAdvertModel {
 public:
  int64_t id = 0;
  int64_t createdAt = 0, expiresAt = 0;
  bool isActive = false;
  AbstractClanModel clan;
  CategoryInfo category;

  // `ownClan`: whose it is when the advert doesn't say.
  explicit ClanAdvertModel(const Json& json, const AbstractClanModel& ownClan = {});
};

// A clan with all that its pages show. The signed-in player's own is CurrentGameHolder::CurrentClan; every
// screen reads and changes that one, and real-time events reach it whatever screen is open.
class ClanModel : public AbstractClanModel, public std::enable_shared_from_this<ClanModel> {
 public:
  static constexpr const char* CLAN_PUBLIC_TYPE = "PUBLIC";
  static constexpr const char* CLAN_PRIVATE_TYPE = "PRIVATE";

  int64_t ownerId = 0;
  std::string desc, type;
  int maxSize = 0, minLevel = 0, coins = 0;
  std::vector<std::shared_ptr<ClanMemberModel>> members;  // the highest score first
  ClanFeed clanEvents;

  // Games against other clans.
  bool waitingForOpponent = false;
  bool canPlay = false;                           // a round of the current game is there for the player
  std::shared_ptr<AbstractClanGame> currentGame;  // none, or one that waits or runs
  std::vector<std::shared_ptr<AbstractClanGame>> finishedGames;

  // From the "data" of a reply. Throws JsonError when something is missing.
  explicit ClanModel(const Json& data);

  bool IsPublic() const;
  // Against another clan. After its time a game is still there for whoever has answers to send.
  bool IsPlaying() const;
  bool CanPlayNow() const;
  std::shared_ptr<ClanMemberModel> GetMemberByPlayerId(int64_t playerId) const;  // or none
  std::shared_ptr<ClanMemberModel> Me() const;                                   // the signed-in player
  int GetTotalAllowedPlayTimes() const;
  int CountActivePlayingMembers() const;  // who take part and have a ticket

  void AddMember(std::shared_ptr<ClanMemberModel> member);  // unless they are on the list
  void RemoveMember(int64_t playerId);
  void SetMemberRole(int64_t playerId, ClanRole role);  // the player's own as well
  void UpdateMe();  // what the player has won since the clan was loaded, a new name, another face
  void SetWaitingForOpponent();
  // Loads the player's own again, if it was loaded: some of what has happened in it wasn't heard.
  static void CatchUp();
  static void TellOfSeeing();  // the player has all of its feed before their eyes
  // What an event of the clan's topic changes. Once, however often it comes.
  void TakeEvent(PushEventType type, const Json& event);

  // Requests. Rights are the server's.
  static void CreateClan(const ClanEditData& clan, Reply onSuccess, Reply onFailure);
  void Edit(const ClanEditData& change, Reply onSuccess, Reply onFailure);
  void LeaveClan(Reply onSuccess, Reply onFailure);
  void KickOut(const ClanMemberModel& member, Reply onSuccess, Reply onFailure);
  void StartRandomGame(Reply onSuccess, Reply onFailure);  // onSuccess gets the reply's "data"
  void GetClanAds(Callback<const std::vector<ClanAdvertModel>&> onSuccess, Reply onFailure);  // active ones
  void CreateAd(int categoryId, Callback<const ClanAdvertModel&> onSuccess, Reply onFailure);
  static void ReportClanName(int64_t clanId, Reply onSuccess, Reply onFailure);

 private:
  void ParseClan(const Json& clan);
  void ParseWords(const Json& clan);  // what it says about itself
  void ParseHistory(const Json& entries);
  void ParseGames(const Json& data);
  void SortMembersByScore();
};

}  // namespace velmora
