#pragma once
#include <optional>

#include "engine/button.h"
#include "engine/label.h"
#include "engine/recycling_list.h"
#include "features/ranking/ranked_rows.h"
#include "ui/avatar_controller.h"

namespace velmora {

// A place in a ranking of any kind: the template "rank_row". Who derives from it says what stands there.
class RankRow : public Component, public ListCell {
 public:
  Ref<Image> indicatePanel;  // the row's ground, which marks the own one
  Ref<Button> rowButton;
  Ref<Label> rank, username, score;
  Ref<Image> scoreSign;
  Ref<Image> rankHolderImage;  // the medal, under the rank
  Ref<AvatarController> avatar;
  Ref<Node> clanIcon;  // in place of a face

  static void describe(Describe& t);

 protected:
  void ShowPlayer(const AbstractPlayer& player, int64_t place, int value);
  void ShowClan(const AbstractClanModel& clan);
  void ShowMedal(std::optional<Medal> medal);
  void ShowOwn(bool own);  // the own row stands out, and there is nothing to be tapped for

 private:
  void show(const std::string& name, int64_t place, int value, bool isClan);
};

}  // namespace velmora
