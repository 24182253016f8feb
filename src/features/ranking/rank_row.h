#pragma once
#include <optional>

#include "engine/controls/button.h"
#include "engine/controls/recycling_list.h"
#include "engine/label.h"
#include "features/ranking/ranked_rows.h"
#include "ui/avatar_controller.h"

namespace velmora {

// Who has which place in a ranking: a player or a clan. Who derives from it says where that is shown.
class RankedFace : public Component {
 public:
  Ref<Label> rank, username, score;
  Ref<Image> rankHolderImage;  // the medal, under the rank
  Ref<AvatarController> avatar;
  Ref<Node> clanIcon;  // in place of a face

  static void describe(Describe& t);

 protected:
  void ShowPlayer(const AbstractPlayer& player, int64_t place, int value);
  void ShowClan(const AbstractClanModel& clan);
  void ShowMedal(std::optional<Medal> medal);

 private:
  void show(const std::string& name, int64_t place, int value, bool isClan);
};

// A row of a ranking of any kind: the template "rank_row".
class RankRow : public RankedFace, public ListCell {
 public:
  Ref<Image> indicatePanel;  // the row's ground, which marks the own one
  Ref<Button> rowButton;
  Ref<Image> scoreSign;

  static void describe(Describe& t);

 protected:
  void ShowOwn(bool own);  // the own row stands out, and there is nothing to be tapped for
};

}  // namespace velmora
