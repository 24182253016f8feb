/*
 * Drives the share sheet and the review window by taps and checks what they hand to the outside:
 * the addresses given to Links::opener, the text on the clipboard and the calls of the review's
 * callback. The fixture puts a recorder in the opener's place that reports success, so a test
 * compares addresses and no other program has to start.
 */
#include <SDL.h>

#include "core/localization.h"
#include "engine/image.h"
#include "platform/links.h"
#include "platform/review.h"
#include "platform/share_sheet.h"
#include "services_fixture.h"

namespace velmora {
namespace {

// The small windows of the phone's services.
struct ServiceWindows : GameParts {
  std::vector<std::string> opened;

  ServiceWindows() {
    // SDL reads the variable when its video part starts, so it has to be set first. The dummy
    // driver needs no display, and the clipboard works only once the video part is running.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Links::opener = [this](const std::string& address) {
      opened.push_back(address);
      return true;
    };
  }
  ~ServiceWindows() override {
    // The recorder holds a pointer to this fixture and must not outlive it.
    Links::opener = nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

TEST_F(ServiceWindows, SharesATextWithItsPicture) {
  const std::string picture = folder / "shared.png";
  player.picture(picture);
  ShareSheet::share("جربها: $(id) & \"x\"\nhttps://velmora.example", picture);
  player.settle();
  player.picture(BUILD_DIR "/pictures/share.png");
  player.tap("Mail");
  player.tap("Picture");
  // In the mail address the Arabic letters, the quotes, the ampersand and the line break are
  // percent-encoded, so none of them can end the body early; the clipboard below gets the same
  // text unchanged.
  EXPECT_EQ(opened, (std::vector<std::string>{
                        "mailto:?body=%D8%AC%D8%B1%D8%A8%D9%87%D8%A7%3A%20%24%28id%29%20%26%20%22x%22"
                        "%0Ahttps%3A%2F%2Fvelmora.example",
                        picture}));
  player.tap("Copy");
  char* copied = SDL_GetClipboardText();
  EXPECT_STREQ(copied, "جربها: $(id) & \"x\"\nhttps://velmora.example");
  // SDL hands out a copy that the caller has to free.
  SDL_free(copied);
  EXPECT_TRUE(player.sees("Copied"));
  player.back();
  EXPECT_FALSE(player.sees("ShareSheet"));
}

TEST_F(ServiceWindows, SharesTheTextAloneWhenThePictureIsMissing) {
  ShareSheet::share("text", folder / "nothing.png");
  player.settle();
  EXPECT_TRUE(player.sees("text"));
  EXPECT_FALSE(player.sees("Picture"));
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

TEST_F(ServiceWindows, AReviewEndsWithStarsOrWithout) {
  std::string told;
  auto done = [&told](const std::string& error) { told += "(" + error + ")"; };
  ReviewService::request(done);
  player.step();
  // Every call adds one pair of brackets around its error, so "()" means called once, without an
  // error.
  EXPECT_EQ(told, "()");
  ReviewService::launch(done);
  player.settle();
  player.tap("Rate");  // no stars yet
  EXPECT_EQ(opened.size(), 0u);
  player.tap("Star4");
  player.step(0.2);
  player.picture(BUILD_DIR "/pictures/review.png");
  player.tap("Rate");
  EXPECT_EQ(opened, std::vector<std::string>{AppConstants::storeLink});
  EXPECT_EQ(told, "()()");
  ReviewService::launch(done);
  player.settle();
  player.back();
  EXPECT_EQ(told, "()()()");
  // Leaving without stars calls back too, but opens nothing more.
  EXPECT_EQ(opened.size(), 1u);
}

}  // namespace
}  // namespace velmora
