/*
 * Fills the clan's main page and handles the buttons on it. Setup loads the clan only if none is
 * held yet and otherwise turns to the tutorial. ShowClan does all the drawing and passes the clan
 * on to the game buttons and the chat. What can change the clan from here, such as its profile
 * page or the switch for taking part, gets refresh as its callback rather than touching the labels
 * itself.
 */
#include "features/clan/clan_main_page.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/clan/clan_profile.h"
#include "model/clan/clan_badges.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanMainPageController> type("ClanMainPageController");

constexpr const char* kFirstStep = "21";

}  // namespace

void ClanMainPageController::Setup() {
  if (CurrentGameHolder::CurrentClan)
    tutorialManager->SelectTutorial({{kFirstStep, {}}});
  else
    LoadClan();
}

void ClanMainPageController::LoadClan() {
  const auto& me = LocalPlayer::GetInstance();
  if (!me.HasClan()) return;  // removed a moment ago: the tab is about to show another page
  const Waiting wait(*this);
  // Only a failure has a follow-up of its own here.
  me.clan->ClanLoad(wait.then(), wait.then(&ClanMainPageController::FetchUserClanFailure));
}

// There is nothing to be done here without the clan.
void ClanMainPageController::FetchUserClanFailure(const Json& reply) {
  const Action goBack{this, &ClanMainPageController::GoBack};
  LinkPopup::Setup(reply, goBack, true, false, goBack);
}

// A clan that was only to be refreshed stays, with what the player has written and nobody has got yet.
void ClanMainPageController::GoBack() { SceneNavigator::BackTo("MainScene"); }

void ClanMainPageController::ShowClan(ClanModel& clan) {
  ClanBadges::ClanMessageCount = 0;  // the chat below shows all of it
  content->setActive(true);
  clanNameText->setText(clan.title);
  clanPointsText->setText(std::to_string(clan.score));
  // The player may be missing from the clan's list, so each use below allows for null: the tickets
  // read 0, the advertise button is hidden and the toggle for staying out is set.
  const auto member = clan.Me();
  clanTicketsText->setText(std::to_string(member ? member->allowedPlayTimes : 0));
  clanAdvertiseButton->setActive(member && !member->IsMember());
  (member && member->isActive ? gameJoinToggle : gameLeftToggle)->set(true);
  // The buttons and the chat take shared ownership, while this method has only a reference. That
  // works because the clan already belongs to a shared_ptr; for one that doesn't, shared_from_this
  // would throw.
  clanMainPageButtons->Setup(clan.shared_from_this(), {this, &ClanMainPageController::refresh});
  clanChat->Setup(clan.shared_from_this(), TabBar::Find());
}

void ClanMainPageController::ShowInfoPopup() {
  using Localization::GetText;
  using std::to_string;
  // The order matters, for the labels below are matched by position alone.
  const std::string rules[] = {
      GetText("Group_Description2", {{"$$value", to_string(ServerFlags::clanGameLimit)}}),
      GetText("Group_Game_Description1", {{"$$value", to_string(ServerFlags::clanWarEntranceCoefficient)}}),
      GetText("Group_Game_Description2"),
      GetText("Group_Game_Description3",
              {{"$$value2", Utils::FormatRemainingTime(ServerFlags::clanWarPlayPeriod, 2)}}),
      GetText("Group_Game_Description4", {{"$$value3", to_string(ServerFlags::clanMinSizeForWar)}}),
      GetText("Group_Game_Description6", {{"$$value4", to_string(CategoryTable().GetAllData(true).size())}})};
  Node& list = HierarchyUtils::Duplicate(*popupInfoTransform);
  if (!PopupView::Open({.title = GetText("Clan"), .content = list})) return;
  // Labels get the rules in the order in which the list yields them: the first gets rules[0], the
  // second rules[1]. The template may therefore hold at most six labels, one for each rule.
  size_t next = 0;
  for (auto* line : list.allInChildren<Label>()) line->setText(rules[next++]);
}

void ClanMainPageController::ClanProfileButtonOnClick() {
  if (const auto& clan = CurrentGameHolder::CurrentClan)
    ClanProfileController::Open(clan, JoinRequestSource::NORMAL, node().root(),
                                {this, &ClanMainPageController::refresh});
}

// The server decides; until then both sides stay as they are.
void ClanMainPageController::GameJoinToggleGroupOnClick() {
  // Done before the checks, so the step counts as completed even if the click changes nothing.
  tutorialManager->TutorialCompleted(kFirstStep);
  const auto& clan = CurrentGameHolder::CurrentClan;
  const auto member = clan ? clan->Me() : nullptr;
  // The toggles still show the old state here. If joining is on and the player picks the other
  // toggle, takesPart is true and isTicked false, so false is sent as the new status. Picking the
  // joining toggle again makes isTicked true, and nothing is sent.
  const bool takesPart = gameJoinToggle->isOn();
  const bool isTicked = Input::selected() == &(takesPart ? gameJoinToggle : gameLeftToggle)->node();
  if (!member || isTicked) return;
  const Waiting wait(*this);
  member->ChangeActivityStatus(!takesPart, wait.then(&ClanMainPageController::refresh), wait.failed());
}

void ClanMainPageController::describe(Describe& t) {
  using C = ClanMainPageController;
  t.members<&C::content, &C::clanNameText, &C::clanPointsText, &C::clanTicketsText, &C::clanAdvertiseButton,
            &C::gameJoinToggle, &C::gameLeftToggle, &C::clanMainPageButtons, &C::clanChat,
            &C::popupInfoTransform, &C::tutorialManager>()
      .handlers<&C::LoadClan, &C::ShowInfoPopup, &C::ClanProfileButtonOnClick,
                &C::GameJoinToggleGroupOnClick>();
}

}  // namespace velmora
