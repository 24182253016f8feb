#pragma once
#include "engine/stage.h"
#include "features/clangame/clan_game_page.h"
#include "support/question_play.h"

namespace velmora {

// Plays rounds of the game between clans whose page is on the screen, as a person would who knows the
// answers.
struct ClanGamePlay : QuestionPlay {
  static ClanGamePageController& page() { return *Stage::get().find<ClanGamePageController>(); }
  static ClanGameRoundController& cell(int number) {  // from 1
    return *page().node().allInChildren<ClanGameRoundController>().at(static_cast<size_t>(number - 1));
  }
  static ClanGamePlayController& screen() { return *Stage::get().find<ClanGamePlayController>(true); }
  static ClanRoundModel& round() { return *screen().round; }  // the latest one

  void begin(int number) {
    player.tap(cell(number).playButton->node());
    player.see("Tap_To_See_Question");
    player.settle();
  }
  void start(int number) {
    begin(number);
    player.tap("Question Card");
    seeQuestion();
  }
  void choose(bool correctly) { QuestionPlay::choose(round().GetCurrentQuestion().correctAnswer, correctly); }
  // What is left of the round, until it is sent.
  void playOn(int correct) {
    while (true) {
      const bool last = !round().HasNextQuestion();
      choose(correct-- > 0);
      goOn();
      if (last) break;
      seeQuestion();
    }
    player.stepUntil([] { return !screen().node().shown(); }, "the end of the round");
    player.settle();
  }
  void playRound(int number, int correct) {
    start(number);
    playOn(correct);
  }
};

}  // namespace velmora
