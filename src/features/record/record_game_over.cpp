/*
 * Fills the page that closes a record game and turns it into a picture to share. Setup must come
 * first, as it stores the action that TryAgain runs. Sharing goes in steps: the controls give way
 * to the logo, the screenshot is taken after a short delay, and its callback brings the controls
 * back and opens the share sheet with the text and the file.
 */
#include "features/record/record_game_over.h"

#include "config/market_links.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"
#include "storage/category_table.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<RecordGameOver> type("RecordGameOver");

constexpr float kScreenshotDelay = 0.1f;

}  // namespace

// What depends on the category or on a new record is switched both on and off here, so a second
// Setup leaves no frame or badge from the game before.
void RecordGameOver::Setup(const RecordGameplayDeserialization& game, bool isNewRecord, Action onTryAgain) {
  onTryAgain_ = std::move(onTryAgain);
  categoryFrame->setActive(game.categoryId != kGeneralRecord);
  if (categoryFrame->active()) ShowCategory(game.categoryId);
  score->setText(std::to_string(game.userData.score));
  coin->setText(std::to_string(game.addedCoins));
  newScore->setActive(isNewRecord);
  shareButtonImage->setColor(isNewRecord ? ThemeColors::GetOrange(2) : ThemeColors::GetBlue(4));
  const auto& me = LocalPlayer::GetInstance();
  username->setText(me.username);
  avatar->CreateAvatar(*me.avatar);
  UiAnimations::Pop(score->node());
  if (!isNewRecord) return;
  confetti->Play();
  SoundManager::Instance().PlayAudioOnce(SoundManager::LEVEL_UP_SOUND);
}

// A category that is not in the table gets an empty title and the default image instead of
// stopping the page.
void RecordGameOver::ShowCategory(int id) {
  const auto category = CategoryTable().GetDataById(id);
  categoryName->setText(category ? category->title : "");
  AssetUpdateManager::Instance().LoadAndSetTexture(category ? category->imgUrl : CategoryModel::defaultImage,
                                                   categoryImage.get());
}

void RecordGameOver::ShareResult() {
  showControls(false);
  const std::string picture = Screenshot::NewFile();
  // The lambda holds its own copy of the path, because the local string is gone by the time the
  // delayed capture calls back.
  Screenshot::CaptureScreenshot(*this, kScreenshotDelay, picture,
                                {this, [picture](RecordGameOver& view) { view.ShareScreen(picture); }});
}

// Buttons and logo are always opposite: true shows the buttons with kBars, false the logo with
// NoBars.
void RecordGameOver::showControls(bool shown) {
  buttons->setActive(shown);
  logo->setActive(!shown);
  SceneNavigator::ChangeBars(*this, shown ? kBars : NoBars);
}

void RecordGameOver::ShareScreen(const std::string& picture) {
  // Only now may the controls return, since the picture has been taken without them.
  showControls(true);
  const auto& me = LocalPlayer::GetInstance();
  // The record is read back from the label, so the message names the same score as the picture.
  ShareSheet::share(
      Localization::GetText(
          "Sharing_Message_For_Record",
          {{"$$username", me.username}, {"$$record", score->text()}, {"$$invitedCode", me.invitationCode}}) +
          "\n" + MarketLinks::ShareLink,
      picture);
}

void RecordGameOver::describe(Describe& t) {
  using R = RecordGameOver;
  t.members<&R::categoryFrame, &R::categoryName, &R::categoryImage, &R::score, &R::coin, &R::username,
            &R::avatar, &R::newScore, &R::confetti, &R::shareButtonImage, &R::buttons, &R::logo>()
      .handlers<&R::TryAgain, &R::ShareResult>();
}

}  // namespace velmora
