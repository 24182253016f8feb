/*
 * Fills the list entries for clans and for their adverts. An advert card contains a clan cell and
 * reuses its tap, but answers with the advert instead of the clan.
 */
#include "features/clan/clan_cell.h"

#include "content/asset_update_manager.h"
#include "engine/controls/button.h"
#include "engine/describe.h"

namespace velmora {
namespace {

const Registered<ClanCell> cellType("ClanCell");
const Registered<ClanAdCardController> cardType("ClanAdCardController");

}  // namespace

void ClanCell::Setup(const AbstractClanModel& clan, Callback<const AbstractClanModel&> onClick) {
  // Kept as a copy, so that a later tap does not depend on the caller's list.
  clan_ = clan;
  onClick_ = std::move(onClick);
  title->setText(clan.title);
  score->setText(std::to_string(clan.score));
  size->setText(std::to_string(clan.size));
}

void ClanCell::describe(Describe& t) {
  using C = ClanCell;
  t.members<&C::title, &C::score, &C::size>().handlers<&C::ClanOnClick>();
}

void ClanAdCardController::SetupAdCard(const ClanAdvertModel& advert,
                                       Callback<const ClanAdvertModel&> onClick) {
  // The advert and the callback are captured by value for the same reason.
  clanCell->Setup(advert.clan, [advert, onClick] { onClick(advert); });
  // Without a callback the button is off, so a tap on it does not reach the empty onClick.
  node().need<Button>().setOn(static_cast<bool>(onClick));
  clanCategory->setText(advert.category.title());
  AssetUpdateManager::Instance().LoadAndSetTexture(advert.category.imagePath(), clanCategoryIcon.get());
}

void ClanAdCardController::describe(Describe& t) {
  using C = ClanAdCardController;
  t.members<&C::clanCell, &C::clanCategory, &C::clanCategoryIcon>();
}

}  // namespace velmora
