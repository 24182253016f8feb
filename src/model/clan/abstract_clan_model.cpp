#include "model/clan/abstract_clan_model.h"

#include <algorithm>
#include <array>

#include "config/request_names.h"
#include "config/server_paths.h"
#include "model/clan/clan_analytics.h"
#include "model/local_player.h"

namespace velmora {

namespace {

constexpr std::array kSources{"NORMAL", "ADVERTISE", "SEARCH", "INVITATION"};

}  // namespace

std::string nameOf(JoinRequestSource source) { return kSources.at(static_cast<size_t>(source)); }

JoinRequestSource joinRequestSource(const std::string& name) {
  auto found = std::ranges::find(kSources, name);
  return found == kSources.end() ? JoinRequestSource::NORMAL
                                 : static_cast<JoinRequestSource>(found - kSources.begin());
}

void AbstractClanModel::ParseClanData(const Json& json) {
  id = json["id"].toInt64();
  score = json["score"].toInt(0);
  title = json["title"].toText("");
  std::replace(title.begin(), title.end(), '\n', ' ');
  if (title.empty()) title = json["name"].toText("");
  size = json["size"].toInt(0);
  rank = json["rank"].toInt64(0);
}

void AbstractClanModel::Join(JoinRequestSource source, const std::string& privacyType, Reply onSuccess,
                             Reply onFailure) const {
  auto read = [asked = *this, source, privacyType](const Json& reply) {
    const Json& clan = reply["data"]["clan"];
    if (!clan.empty())
      LocalPlayer::GetInstance().EnterClan(std::make_shared<AbstractClanModel>(clan), ClanRole::MEMBER);
    if (source != JoinRequestSource::INVITATION) ClanAnalytics::LogJoinRequest(asked, source, privacyType);
  };
  request(ServerPaths::clanJoinRequest, {{"clan_id", id}, {"join_type", nameOf(source)}}, "JOIN", onSuccess,
          onFailure, read);
}

void AbstractClanModel::ClanLoad(Reply onSuccess, Reply onFailure) const {
  auto read = [meanwhile = LocalPlayer::GetInstance().ListenToClan()](const Json& reply) {
    LocalPlayer::GetInstance().TakeClan(std::make_shared<ClanModel>(reply["data"]), *meanwhile);
  };
  request(ServerPaths::clanLoad, {{"clan_id", id}, {"last_message_id", 1}}, RequestNames::fetchClan,
          onSuccess, onFailure, read);
}

void AbstractClanModel::ClanFetch(Callback<const std::shared_ptr<ClanModel>&> onSuccess,
                                  Reply onFailure) const {
  auto read = [](const Json& reply) { return std::make_shared<ClanModel>(reply["data"]); };
  request(ServerPaths::clanFetch, {{"clan_id", id}}, RequestNames::fetchClan, onSuccess, onFailure, read);
}

}  // namespace velmora
