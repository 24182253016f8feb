#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "model/clan/clan_game.h"
#include "ui/avatar_controller.h"

namespace velmora {

// One clan's part in a round: who plays it, and how well.
class ClanGameRoundSide : public Component {
 public:
  Ref<AvatarController> avatar;
  Ref<Label> title;
  Ref<Node> bars;  // or in their place what is going on
  Ref<Label> statusText;
  Ref<Image> greenProgressBar, redProgressBar;  // right answers before all of them
  Ref<Label> percentage;

  void ShowPlayer(const std::optional<AbstractPlayer>& player);
  void ShowStatus(const char* key);
  void ShowProgress(float correctRate);
  void ShowHalfDone();
  void ShowUnplayed();

  static void describe(Describe& t);

 private:
  void showBars(float green, float red, const std::string& text);
};

// A round in the list of a clan game, with what the player can do about it.
class ClanGameRoundController : public Component {
 public:
  Ref<ClanGameRoundSide> user, opponent;
  Ref<Node> opponentHiddenBadge;  // in place of a result that the player may not know yet
  Ref<Label> categoryTitle;
  Ref<Image> categoryIcon;
  Ref<Button> playButton;
  Ref<Label> playButtonText;
  Ref<Node> playButtonIcon;        // of answers that still have to be sent
  Ref<Node> finishButtonText;      // where there is nothing to be done any more
  Ref<Node> inProgressButtonIcon;  // or nothing yet

  Callback<ClanRoundModel&> onPlay, onSync, onReview;  // what a tap asks for

  void Setup(std::shared_ptr<ClanRoundModel> round, bool canPlay);
  void ShowReviewQuestionPopup();

  static void describe(Describe& t);

 private:
  void ShowCategory();
  void ShowOurSide();
  void ShowOpponentSide();
  void ShowActionButton(bool canPlay);
  void offer(const char* key, Callback<ClanRoundModel&> action);
  void wait(bool over);

  std::shared_ptr<ClanRoundModel> round_;
};

}  // namespace velmora
