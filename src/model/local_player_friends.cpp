/*
 * Keeps the friend list and sends the requests about other players. The list changes in the step
 * that runs on a successful reply, before the caller's callback, so a refused request leaves it
 * alone. Loads and FetchFriends share ParseFriends but differ in what an empty list means.
 */
#include <algorithm>

#include "config/request_names.h"
#include "config/server_paths.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"

namespace velmora {

// Points into the vector, so it must not be kept across anything that adds, removes or reloads
// friends.
const Friend* LocalPlayer::GetFriendWithId(int64_t friendId) const {
  auto found =
      std::find_if(friends.begin(), friends.end(), [&](const auto& one) { return one.id == friendId; });
  return found == friends.end() ? nullptr : &*found;
}

void LocalPlayer::AddToFriendList(const AbstractPlayer& player) {
  if (!IsFriend(player.id)) friends.emplace_back(player);
}

void LocalPlayer::ParseFriends(const Json& json) {
  // In a load, a missing or empty list leaves the friends as they are.
  if (json["friends"].empty()) return;
  // Read into a list of its own first: if one element throws, the old friends are still complete.
  std::vector<Friend> read;
  for (const auto& element : json["friends"].items()) read.emplace_back(element);
  friends = std::move(read);
}

void LocalPlayer::FetchFriends(Reply onSuccess, Reply onFailure) {
  request(ServerPaths::playerFriends, {}, "fetch_friend", onSuccess, onFailure,
          [me = shared_from_this()](const Json& reply) {
            me->ParseFriends(reply);
            // Unlike in a load, an empty list says here that the last friend has left.
            if (reply["friends"].isArray() && reply["friends"].empty()) me->friends.clear();
          });
}

void LocalPlayer::AddFriend(const AbstractPlayer& player, Reply onSuccess, Reply onFailure) {
  // The player is copied because the reference may be gone when the reply comes.
  auto done = [added = player, onSuccess = onSuccess.pinned()](const Json& reply) {
    onSuccess(reply);
    GameAnalytics::LogAddFriend(added);
  };
  request(ServerPaths::playerNewfriend, {{"player_id", player.id}}, "add_friend", done, onFailure,
          [me = shared_from_this(), added = player](const Json&) { me->AddToFriendList(added); });
}

void LocalPlayer::DeleteFriends(const std::vector<int64_t>& ids, Reply onSuccess, Reply onFailure) {
  std::string list;
  // Friends 4 and 9 are sent as "[4,9]", and no ids at all as "[]".
  for (auto friendId : ids) list += (list.empty() ? "" : ",") + std::to_string(friendId);
  request(ServerPaths::playerUnfriendBatch, {{"player_ids", "[" + list + "]"}}, "delete_friend", onSuccess,
          onFailure, [me = shared_from_this(), ids](const Json&) { me->RemoveFriends(ids); });
}

void LocalPlayer::RemoveFriends(const std::vector<int64_t>& ids) {
  for (auto friendId : ids) {
    // Searched anew for each id, since erasing moves the later friends. Ids that aren't in the
    // list, or come twice, are skipped.
    auto found =
        std::find_if(friends.begin(), friends.end(), [&](const auto& one) { return one.id == friendId; });
    if (found == friends.end()) continue;
    // Must come before erase, which ends the friend that `found` points to.
    GameAnalytics::LogUnfriend(*found);
    friends.erase(found);
  }
}

void LocalPlayer::InviteToClan(const AbstractPlayer& player, Reply onSuccess, Reply onFailure) {
  auto read = [me = shared_from_this(), invited = player.id](const Json&) {
    // Adds the id without looking for it, so inviting somebody twice lists them twice until a load
    // or leaving the clan clears the list.
    GameAnalytics::LogClanInvite(invited);
    me->clanInvitedPlayerIds.push_back(invited);
  };
  request(ServerPaths::clanInvitation, {{"invitee_ids", "[" + std::to_string(player.id) + "]"}}, "SendInvite",
          onSuccess, onFailure, read);
}

void LocalPlayer::ReportUser(int64_t userId, Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::usersReport, {{"reported_user_id", userId}}, RequestNames::reportUsername, onSuccess,
          onFailure);
}

}  // namespace velmora
