/*
 * Plays the store's rating window on a desktop. request only reports, while launch opens a window
 * whose stars unlock the rate button. That button opens the store's page and closes the window,
 * and it is the closing that reports to the caller.
 */
#include "platform/review.h"

#include <array>

#include "config/app_constants.h"
#include "core/main_thread.h"
#include "engine/controls/button.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "platform/links.h"
#include "platform/system_window.h"

namespace velmora {

// The stars are given here; the words that go with them at the store's page.
class ReviewWindow : public SystemWindow {
 public:
  std::vector<Ref<Image>> stars;
  Ref<Button> rateButton;
  ReviewService::Done done;

  void created() override { rateButton->setInteractable(false); }
  // Choose(3) fills the stars 0, 1 and 2 and empties the rest. The count isn't kept; any choice
  // unlocks the button.
  void Choose(int count) {
    for (int i = 0; i < static_cast<int>(stars.size()); ++i)
      stars[i]->setPicture(i < count ? "icons/star" : "icons/starEmpty");
    rateButton->setInteractable(true);
  }
  void Rate() {
    Links::open(AppConstants::storeLink);
    Close();
  }
  // Rate and the back key end here as well, so done hears of each way out, with an empty text for
  // no error.
  void Close() override {
    SystemWindow::Close();
    std::exchange(done, {})("");
  }

  static void describe(Describe& t) {
    t.members<&ReviewWindow::stars, &ReviewWindow::rateButton>()
        .handlers<&ReviewWindow::Choose, &ReviewWindow::Rate, &ReviewWindow::Close>();
  }
};

static const Registered<ReviewWindow> type("ReviewWindow");

void ReviewService::request(Done done) {
  MainThread::post([done = done.pinned()] { done(requestError); });
}

void ReviewService::launch(Done done) {
  if (!launchError.empty()) return MainThread::post([done = done.pinned()] { done(launchError); });
  SystemWindow::open<ReviewWindow>("review_window").done = done.pinned();
}

}  // namespace velmora
