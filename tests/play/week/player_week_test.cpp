/*
 * Plays one story per language on a single fixture, chapter after chapter, so that a later chapter
 * starts from what the earlier ones and the nights between them left.
 */
#include "player_week.h"

using namespace velmora;

TEST_P(PlayerWeek, IsTheSameStoryOnEveryScreen) {
  playFirstMatches();  // on Monday
  chooseName();
  findFriend();
  sleep(Night::Closed);
  takeWhatIsFree();
  sleep(Night::PutAway);
  reachRecordMode();
  shop();
  sleep(Night::Closed);
  foundClan();
  playForClan();
  winTournament();
  sleep(Night::Closed);
  writeQuestion();
  sleep(Night::PutAway);
  seeWeekEnd();
  changePhone();
}

INSTANTIATE_TEST_SUITE_P(Languages, PlayerWeek, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return std::string(language.param); });
