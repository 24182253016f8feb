/*
 * Shows a marketing event as a card and reports it seen. SetValues ties the card to a shared
 * event; from then on update checks each frame whether the card is in view and sends one report at
 * a time, with growing pauses after failures.
 */
#include "features/events/marketing_cell_view.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "core/clock.h"
#include "engine/controls/scroll_view.h"
#include "engine/describe.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<MarketingCellView> type("MarketingCellView");

constexpr double kFirstPause = 5, kLongestPause = 600;

}  // namespace

void MarketingCellView::SetValues(std::shared_ptr<MarketingEventModel> event) {
  event_ = event;
  title->setText(event->title);
  description->setText(event->text);
  description->node().setActive(!event->text.empty());
  picture->setActive(!event->imageURL.empty());
  // Without an address the frame is hidden and nothing is loaded.
  if (picture->active()) {
    Utils::UpdateCachedUrl(event->imageURL, "MarketingEvent", false);
    LoadPicture();
  }
  button->node().setActive(!event->buttonTitle.empty());
  buttonText->setText(event->buttonTitle);
  button->click = {event, &MarketingEventModel::OnEventClicked};
}

// One that couldn't be had is asked for again whenever the card comes into view.
void MarketingCellView::enabled() {
  if (event_ && !image->texture()) LoadPicture();
}

void MarketingCellView::LoadPicture() {
  AssetUpdateManager::Instance().LoadAndSetTexture(event_->imageURL, image.get());
}

void MarketingCellView::update() {
  if (!event_ || event_->isEventSeen || reportPending_ || Clock::sinceStart() < nextReport_ ||
      !CheckVisibilty())
    return;
  // Set before the request, so that the next frames don't send it again. The model doesn't call
  // back for an event already seen, which would leave this set for good; the test above keeps
  // those out.
  reportPending_ = true;
  event_->OnMarketingEventSeenAsync({this, &MarketingCellView::OnSeenReported});
}

bool MarketingCellView::CheckVisibilty() const {
  const auto* list = node().inParents<ScrollView>();
  if (!list || UiAnimations::IsPopupScaling()) return false;
  const Rect view = list->node().screenRect(), cell = node().screenRect();
  const bool fits = cell.height <= view.height;  // otherwise it has been read to its end
  // A card of 200 in a list of 400 must have both edges inside. One of 600 can't, so its lower
  // edge alone decides.
  return cell.bottom() <= view.bottom() && (cell.y >= view.y || !fits);
}

// Without a connection every frame would ask again.
void MarketingCellView::OnSeenReported(bool success) {
  reportPending_ = false;
  if (success) return;
  // The pauses run 5, 10, 20, 40, 80, 160, 320 and then 600, where they stay.
  pause_ = std::clamp(pause_ * 2, kFirstPause, kLongestPause);
  nextReport_ = Clock::sinceStart() + pause_;
}

void MarketingCellView::describe(Describe& t) {
  using M = MarketingCellView;
  t.members<&M::title, &M::description, &M::buttonText, &M::image, &M::picture, &M::button>();
}

}  // namespace velmora
