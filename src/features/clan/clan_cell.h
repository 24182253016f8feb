#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "model/clan/clan_model.h"

namespace velmora {

// A clan in a list of clans to join: the template "clan_cell".
class ClanCell : public Component {
 public:
  Ref<Label> title, score, size;

  void Setup(const AbstractClanModel& clan, Callback<const AbstractClanModel&> onClick);
  void ClanOnClick() { onClick_(clan_); }
  static void describe(Describe& t);

 private:
  AbstractClanModel clan_;
  Callback<const AbstractClanModel&> onClick_;
};

// An advert: the clan and the category that its members like.
class ClanAdCardController : public Component {
 public:
  Ref<ClanCell> clanCell;
  Ref<Label> clanCategory;
  Ref<Image> clanCategoryIcon;

  // Without `onClick` a tap does nothing.
  void SetupAdCard(const ClanAdvertModel& advert, Callback<const ClanAdvertModel&> onClick = {});
  static void describe(Describe& t);
};

}  // namespace velmora
