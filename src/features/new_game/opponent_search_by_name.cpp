/*
 * Sends the name typed by the player to LocalPlayer::FindOpponent and fills a panel with one row
 * for each player in the answer. A search starts either through the FindOpponent handler or when
 * the keyboard is closed with Done, and both ways pass the same checks. Setup empties the screen
 * before a new search.
 */
#include "features/new_game/opponent_search_by_name.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/text/utf16.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<FindOpponentScript> type("FindOpponentScript");

constexpr size_t kLeastLetters = 3;

}  // namespace

void FindOpponentScript::created() {
  usernameField->changed.add({this, &FindOpponentScript::SearchFieldOnValueChange});
  // Editing can end in other ways than Done, and those must not start a search.
  usernameField->ended.add({this, [](FindOpponentScript& search) {
                              if (search.usernameField->keyboard() == InputField::Keyboard::Done)
                                search.FindOpponent();
                            }});
}

void FindOpponentScript::Setup() {
  usernameField->setText("");
  // Rows and the notice of an earlier search would otherwise still stand under an empty field.
  HierarchyUtils::DestroyChildren(*contentPanel);
  noPlayers->setActive(false);
  // The action keeps only the pointer to the id, so it needs text that lives as long as the
  // program, like the literals below.
  auto completes = [this](const char* id) {
    return Action{this, [id](FindOpponentScript& search) { search.tutorialManager->TutorialCompleted(id); }};
  };
  tutorialManager->SelectTutorial({{"11", completes("12")}});
  tutorialManager->SelectTutorial({{"12", completes("11")}});
}

void FindOpponentScript::SearchFieldOnValueChange(const std::string& text) {
  // Digits are converted while typing, so the checks, the request and the log all read the
  // converted text. Writing back only what differs also ends the round if setText reports a change
  // itself.
  const std::string latin = Utils::ToLatinDigits(text);
  if (latin != text) usernameField->setText(latin);
}

void FindOpponentScript::FindOpponent() {
  // An empty field would fail the length check too, so it comes first to get its own message. Of
  // the rest, 2 letters are refused and 3 are enough.
  if (usernameField->text().empty())
    return tell("Error", Localization::GetText("Please_Write_Desired_Username"));
  if (usernameField->length() < kLeastLetters)
    return tell("Error",
                Localization::GetText("Character_Limit", {{"$$number", std::to_string(kLeastLetters)}}));
  const Waiting wait(*this);
  LocalPlayer::GetInstance().FindOpponent(
      usernameField->text(), wait.then(&FindOpponentScript::OnPlayersFound),
      wait.then([](const Json& reply) { tell("Error", LinkPopup::MessageOf(reply)); }));
}

void FindOpponentScript::OnPlayersFound(const std::vector<Opponent>& players) {
  // A search that finds nobody is logged as well, but a failed request is not.
  LogSearchEvent();
  noPlayers->setActive(players.empty());
  HierarchyUtils::FillList<PlayerCellScript>(*contentPanel, *cell, players, [this](auto& row, auto& player) {
    // The row's tap handler opens this popup. As Setup gets no container here, the popup lies over
    // the whole scene.
    row.userPopup = userPopup;
    row.Setup(player);
  });
}

void FindOpponentScript::LogSearchEvent() {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent("SearchOpponent", {{"PlayerId", me.id},
                                                       {"PlayerLvl", me.level},
                                                       {"PlayerCurrentCoin", me.coin->amount},
                                                       {"EnteredTextToSearch", usernameField->text()}});
  AnalyticsManager::LogMilestone("searchParty");
}

void FindOpponentScript::describe(Describe& t) {
  using F = FindOpponentScript;
  t.members<&F::usernameField, &F::contentPanel, &F::noPlayers, &F::cell, &F::tutorialManager,
            &F::userPopup>()
      .handlers<&F::FindOpponent>();
}

}  // namespace velmora
