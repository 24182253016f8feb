#pragma once
#include <memory>

#include "model/abstract_player.h"
#include "model/clan/clan_role.h"

namespace velmora {

// A player in a clan. The clan, its screens and its events share these, so that a change is seen by all.
class ClanMemberModel : public AbstractPlayer, public std::enable_shared_from_this<ClanMemberModel> {
 public:
  ClanRole role = ClanRole::MEMBER;
  int currentPlayedRoundsCount = 0;  // in the game that the clan plays now
  int playerTodayDonation = 0;       // coins, against the limit of the day
  int weeklyDonation = 0;
  int allowedPlayTimes = 0;  // tickets: clan games that the member may still join
  bool isActive = false;     // takes part in the next ones

  explicit ClanMemberModel(const Json& json);  // throws JsonError when something is missing
  explicit ClanMemberModel(const AbstractPlayer& player);

  bool IsLocalPlayer() const;
  bool IsAdmin() const { return role == ClanRole::ADMIN; }
  bool IsMember() const { return role == ClanRole::MEMBER; }

  // The server decides what the member is afterwards.
  void Promote(Reply onSuccess, Reply onFailure);
  void Demote(Reply onSuccess, Reply onFailure);
  // Of the signed-in player alone.
  void ChangeActivityStatus(bool takesPart, Reply onSuccess, Reply onFailure);
  void Donation(int amount, Reply onSuccess, Reply onFailure);

  // The same member in the clan as it is now: it may have been loaded anew while a popup was open or a
  // request on its way.
  std::shared_ptr<ClanMemberModel> listed();

 private:
  void changeRole(const char* path, const char* name, Reply onSuccess, Reply onFailure);
  void ApplyDonationResult(const Json& data);
};

}  // namespace velmora
