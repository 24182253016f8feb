#pragma once
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// What the main screen needs of its way into tournaments.
class IStarLeagueButton {
 public:
  virtual ~IStarLeagueButton() = default;
  virtual void CheckStartLeagueButtonState() = 0;  // each time that the main screen is shown
  virtual void HandleShake() = 0;                  // as a tap
};

// The main screen's way into tournaments, which open at a certain level.
class StarLeagueButtonController : public Component, public IStarLeagueButton {
 public:
  Ref<Image> _buttonImage, _starImage;
  Ref<Label> _buttonText;
  Ref<Node> pages;    // where the way into one lies
  Ref<Node> content;  // template of what explains tournaments

  void CheckStartLeagueButtonState() override;
  void HandleShake() override { OnClick(); }
  void OnClick();

  void started() override;
  static void describe(Describe& t);

 private:
  void EnableButton();
  void DisableButton();
  void explain();
};

}  // namespace velmora
