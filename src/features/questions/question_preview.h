#pragma once
#include <array>
#include <string>

#include "features/questions/choices.h"
#include "features/questions/question_card.h"
#include "features/tournament/tournament_question.h"
#include "model/abstract_player.h"
#include "model/games/round_question.h"

namespace velmora {

// A question of a round that is over, to look at again: what was right, and who chose what. The template
// "question_preview" holds it.
//
//   if (auto* popup = SceneNavigator::OpenClonedPopup<PreviewPopupView>(questionPreview, parent))
//     popup->Setup(question, true, opponent.username, true);
class PreviewPopupView : public Component {
 public:
  Ref<Node> popupBox;
  Ref<QuestionCard> questionCard;
  std::array<Ref<Choice>, 4> answers;
  Ref<Node> leftAnswerBoxesContainer, rightAnswerBoxesContainer;
  Ref<FadeGroup> leftAnswerBoxesCanvasGroup, rightAnswerBoxesCanvasGroup;
  Ref<Node> ownUsername, opponentUsername;  // labels that go to the chosen answers
  Ref<Label> ownUsernameText, opponentUsernameText;
  Ref<Node> reportButton, shareButton;
  Color correctAnswerColor;

  std::string GameTag;  // names pictures that are shared: "ClanGameID[31]". Empty: the match on screen

  // `showMarks`: the right choice and the picks of both players. `showActions`: report and share.
  void Setup(const RoundQuestion& question, bool showMarks, const std::string& opponentName,
             bool showActions);
  // A question of a game between clans, with what both sides chose; the other one may be missing. Choices are
  // counted from `choiceOffset`.
  void Setup(const AbstractQuestion& question, const Answer* otherAnswer, const Answer* ownAnswer,
             const AbstractPlayer* otherPlayer, const AbstractPlayer& ownPlayer, int choiceOffset);
  // A question of a tournament. The player's choice is counted from 1; with 0 there was none.
  void SetupTournamentQuestionView(const tournament::Question& question);
  void ClosePopup(Action then = {});  // with the whole slider, when it is one of its pages
  void ConfirmBtn_OnClick() { ClosePopup(); }
  void ShowReasonPopup();
  void OnClickShareButton();

  static void describe(Describe& t);

 private:
  void FillQuestion(const AbstractQuestion& question, int rightAnswer);  // from 0; -1: not to be marked
  void AttachUsernameLabel(Node& label, Label& text, const std::string& name, int answer);
  void askForReason();

  RoundQuestion question_;
  std::string tournamentQuestionId_;
};

}  // namespace velmora
