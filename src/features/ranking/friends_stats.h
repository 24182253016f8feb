#pragma once
#include <vector>

#include "engine/controls/input_field.h"
#include "features/profile/player_popup.h"
#include "model/request.h"
#include "ui/avatar_controller.h"
#include "ui/bars/tab_controller.h"

namespace velmora::FriendsStats {

// How the player's games against one friend ended.
struct FriendsStatsDeserializeModel {
  int64_t user_id = 0;
  int win = 0, loss = 0, tie = 0;
  std::string name;
  AvatarModel avatar;
};

// Against all of them, in the server's order.
struct FriendsStatsDataModel {
  std::vector<FriendsStatsDeserializeModel> data;

  FriendsStatsDataModel() = default;
  explicit FriendsStatsDataModel(const Json& reply);  // what it lacks stays 0 or empty
};

// Asks for them.
class FriendsStatsService {
 public:
  static void FetchFriendsStats(Reply onSuccess, Reply onFailure);
};

class FriendsStatsCell : public Component {
 public:
  Ref<AvatarController> avatar;
  Ref<Label> nameTxt, equalTxt, winTxt, lostTxt;

  void Setup(const FriendsStatsDeserializeModel& entry, Callback<int64_t> onClick);
  void OnClick() { onClick_(userId_); }
  const std::string& userName() const { return nameTxt->text(); }
  static void describe(Describe& t);

 private:
  int64_t userId_ = 0;
  Callback<int64_t> onClick_;
};

// A page with the player's results against each friend, anew each time that it is seen. Friends can be looked
// for by name, and tapped.
class FriendsStatsPresenter : public Component {
 public:
  Ref<Node> cellSample;  // template
  Ref<Node> friendListContainer;
  Ref<InputField> searchInput;
  Ref<Node> placeholderIcon;                 // while nobody is looked for
  std::vector<Ref<Node>> listTitlesContent;  // what only a list needs
  Ref<Node> noFriendsText;
  Ref<UserPopup> userPopup;
  Ref<TabButton> tab;  // leads here, and asks again for what couldn't be loaded

  void created() override;
  void enabled() override;
  static void describe(Describe& t);

 private:
  void LoadStats();
  void LoadWhatIsMissing();
  void OnStatsLoaded(const Json& reply);
  void Search(const std::string& query);
  void ShowUserPopup(int64_t userId);

  bool loaded_ = false;
  std::vector<Ref<FriendsStatsCell>> cells_;
};

}  // namespace velmora::FriendsStats
