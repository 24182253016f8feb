#include "features/profile/player_popup.h"

#include "core/localization.h"
#include "core/text.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/scene_navigator.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<UserPopup> type("UserPopup");

constexpr int kTurnGames = 6;  // may wait for a player with unlimited games

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

std::string filled(const char* key, std::string_view place, const std::string& value) {
  std::string text = GetText(key);
  replaceAll(text, place, value);
  return text;
}

}  // namespace

bool UserPopup::isCurrentUser(int64_t playerId) { return playerId == me().id; }

void UserPopup::ShowPopup(const AbstractPlayer& player, Ref<Node> popupParent, bool, bool) {
  if (popupParent) popupParent_ = popupParent;
  player_ = player;
  if (!isCurrentUser(player.id)) ShowUserPopup();
}

void UserPopup::ShowUserPopup() {
  std::vector<std::string> labels;
  std::vector<Action> actions;
  auto offer = [&](const char* key, void (UserPopup::*action)()) {
    labels.push_back(GetText(key));
    actions.emplace_back(this, action);
  };
  if (!me().IsFriend(player_.id)) offer("+Friend", &UserPopup::AddFriend);
  offer("Game_Request", &UserPopup::GameInvite);

  auto* popup = SceneNavigator::OpenClonedPopup<PopupView>(generalPopup, popupParent_);
  if (!popup) return;
  for (auto& label : {popup->popupTitle, popup->popupMessage})
    label->changeStyle([](TextStyle& style) { style.preserveNumbers = true; });
  popup->Setup({.title = player_.username,
                .message = filled("Do_You_Want_To_See_Profile", "$$username", player_.username),
                .buttons = labels,
                .actions = actions,
                .greenButtons = true});
}

void UserPopup::AddFriend() {
  Loading::SetActive(true);
  me().AddFriend(player_, [] { Loading::SetActive(false); }, {this, &UserPopup::requestFailed});
}

void UserPopup::GameInvite() {
  if (me().CountActiveGamesWithOpponent(player_.id) > 0)
    return tell("Error", GetText("have_unfinished_game"));
  if (!me().HasRoomForTurnGame() && me().unlimitedGames.hasUnlimitedGames)
    return tell("Error", filled("Game_Limit", "$$gameLimit", std::to_string(kTurnGames)));
  StartGame();
}

void UserPopup::StartGame() {
  Loading::SetActive(true);
  auto invited = [] {
    Loading::SetActive(false);
    SceneNavigator::BackTo("MainScene");
  };
  me().GameInvite(player_.id, invited, {this, &UserPopup::requestFailed}, false);
}

void UserPopup::tell(const char* title, const std::string& message) {
  if (auto* popup = SceneNavigator::OpenClonedPopup<PopupView>(generalPopup, node().parent()))
    popup->Setup({.title = GetText(title), .message = message, .buttons = {GetText("OK")}});
}

void UserPopup::requestFailed(const Json& reply) {
  Loading::SetActive(false);
  LinkPopup::Setup(reply, node().parent());
}

void UserPopup::describe(Describe& t) { t.field<&UserPopup::generalPopup>("generalPopup"); }

}  // namespace velmora
