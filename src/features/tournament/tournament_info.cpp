/*
 * Fills the guide text once at the start, with the size and length of tournaments taken from
 * ServerFlags.
 */
#include "features/tournament/tournament_info.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<TournamentInfo> type("TournamentInfo");

void TournamentInfo::started() {
  using Localization::GetText;
  // Whole hours, rounded down: 5400 seconds give "1".
  std::string hours = std::to_string(ServerFlags::tournamentTotalTime / 3600);
  // The number itself is the key, "2" for 7200 seconds.
  if (Localization::currentLanguage == Language::Ar) hours = GetText(hours);  // says "two hours" in one word
  const std::string players = std::to_string(ServerFlags::tournamentSize);
  firstGuideText->setText(GetText("Tournament_Guide", {{"$$attendants", players}, {"$$time", hours}}));
}

void TournamentInfo::describe(Describe& t) { t.members<&TournamentInfo::firstGuideText>(); }

}  // namespace velmora
