#pragma once
#include <string>

#include "engine/component.h"
#include "ui/popup_view.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// The way out of a page, with a second button for its rules where there are any.
class BackButton : public Component {
 public:
  std::string infoTitleLocalisedKey;  // "Game_Rules" when empty
  Ref<Node> infoButton;
  Ref<Node> infoPopUpContent;  // template of what they say
  Ref<TutorialManager> tutorialManager;

  void goBack();
  void showInfoButton();
  void showInfoPopUp();
  void OfferRulesTutorial();

  void enabled() override;
  static void describe(Describe& t);
};

}  // namespace velmora
