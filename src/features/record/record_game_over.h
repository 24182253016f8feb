#pragma once
#include <memory>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "features/record/record_game_state.h"
#include "ui/avatar_controller.h"
#include "ui/bars/bars.h"

namespace velmora {

// How a game in record mode has ended, made to be shown to others.
class RecordGameOver : public Component {
 public:
  static constexpr Bars kBars{UpperBar::Main, {}};

  Ref<Node> categoryFrame;  // for games of one category
  Ref<Label> categoryName;
  Ref<Image> categoryImage;
  Ref<Label> score, coin, username;
  Ref<AvatarController> avatar;
  Ref<Node> newScore;  // what celebrates a new record
  Ref<Particles> confetti;
  Ref<Image> shareButtonImage;
  Ref<Node> buttons, logo;  // which take turns

  void Setup(const RecordGameplayDeserialization& game, bool isNewRecord, Action onTryAgain);
  void TryAgain() { onTryAgain_(); }
  void ShareResult();

  static void describe(Describe& t);

 private:
  void ShowCategory(int id);
  void ShareScreen(const std::string& picture);
  void showControls(bool shown);  // or the result alone, as a picture

  Action onTryAgain_;
};

}  // namespace velmora
