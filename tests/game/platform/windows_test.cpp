/*
 * Operates the share sheet, the review window, screenshots and the update prompt through a
 * simulated player who taps, goes back and lets time pass. Addresses that would leave the game are
 * collected in `opened` by a replaced Links::opener. The opener and the review errors are static,
 * so they are put back after use.
 */
#include <SDL.h>

#include "app/new_update_controller.h"
#include "config/market_links.h"
#include "engine/drawing/bitmap.h"
#include "engine/image.h"
#include "features/settings/in_app_review.h"
#include "platform/links.h"
#include "platform/review.h"
#include "platform/share_sheet.h"
#include "support/services_fixture.h"
#include "ui/loading.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "variable.h"

namespace velmora {
namespace {

// The small windows of the phone's services.
struct ServiceWindows : GameParts {
  // Members are set up before the constructor's body runs. SDL therefore finds the dummy driver
  // when its video part starts, and the former opener is saved before it is replaced.
  const Variable driver{"SDL_VIDEODRIVER", "dummy"};
  const decltype(Links::opener) opener = Links::opener;
  std::vector<std::string> opened;

  ServiceWindows() {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Links::opener = [this](const std::string& address) {
      opened.push_back(address);
      return true;
    };
  }
  // The replaced opener points to this fixture and would outlive it, so the former one returns
  // here.
  ~ServiceWindows() override {
    Links::opener = opener;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

TEST_F(ServiceWindows, SharesATextWithItsPicture) {
  const std::string picture = folder / "shared.png";
  // Takes a picture of the screen merely to have a real file to share.
  player.picture(picture);
  ShareSheet::share("جربها: $(id) & \"x\"\nhttps://velmora.example", picture);
  player.settle();
  player.picture(BUILD_DIR "/pictures/share.png");
  // The place is remembered so that both taps land on the same spot in quick succession. The list
  // below holds a single mail, so the second tap must do nothing.
  const Rect mail = player.find("Mail").screenRect();
  for (int taps = 0; taps < 2; ++taps) player.tapAt({mail.x + mail.width / 2, mail.y + mail.height / 2});
  player.tap("Picture");
  // The text is encoded byte by byte in UTF-8: the first letter becomes %D8%AC, a space %20 and
  // the line break %0A.
  EXPECT_EQ(opened, (std::vector<std::string>{
                        "mailto:?body=%D8%AC%D8%B1%D8%A8%D9%87%D8%A7%3A%20%24%28id%29%20%26%20%22x%22"
                        "%0Ahttps%3A%2F%2Fvelmora.example",
                        picture}));
  player.tap("Copy");
  // SDL returns a copy that belongs to the caller, hence the SDL_free.
  char* copied = SDL_GetClipboardText();
  EXPECT_STREQ(copied, "جربها: $(id) & \"x\"\nhttps://velmora.example");
  SDL_free(copied);
  EXPECT_TRUE(player.sees("Copied"));
  player.back();
  EXPECT_FALSE(player.sees("ShareSheet"));
}

TEST_F(ServiceWindows, TheUpperOfTwoHasTheBackKey) {
  ShareSheet::share("text");
  ReviewService::launch([](const std::string&) {});
  player.settle();
  // A tap outside closes neither window. Each step back then closes just the upper one: first the
  // review, then the share sheet.
  player.tapAt({540, 5});  // beside them
  player.back();
  player.settle();
  EXPECT_TRUE(player.sees("ShareSheet"));
  EXPECT_FALSE(player.sees("Rate"));
  player.back();
  player.settle();
  EXPECT_FALSE(player.sees("ShareSheet"));
}

TEST_F(ServiceWindows, SharesTheTextAloneWhenThePictureIsMissing) {
  ShareSheet::share("text", folder / "nothing.png");
  player.settle();
  EXPECT_TRUE(player.sees("text"));
  EXPECT_FALSE(player.sees("Picture"));
  // When the mail cannot be opened, the sheet copies the text and says so, without logging an
  // error.
  Links::opener = [](const std::string&) { return false; };
  player.tap("Mail");
  EXPECT_TRUE(player.sees("Copied")) << "where no program writes mails";
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

TEST_F(ServiceWindows, AReviewEndsWithStarsOrWithout) {
  std::string told;
  auto done = [&told](const std::string& error) { told += "(" + error + ")"; };
  ReviewService::request(done);
  player.step();
  // Every end of a review adds its error in brackets, so "()" stands for one end without an error.
  // The request, the rating and leaving by the back key each add exactly one.
  EXPECT_EQ(told, "()");
  ReviewService::launch(done);
  player.settle();
  // Rating without stars neither opens the store nor ends the review.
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
  EXPECT_EQ(opened.size(), 1u);
}

TEST_F(ServiceWindows, TheStoresReviewKeepsTheGameCoveredUntilItEnds) {
  InAppReview::GetAndLunchGoogleReview();
  EXPECT_TRUE(Loading::IsActive());
  player.settle();
  player.tap("Close");  // it lies above the overlay
  EXPECT_FALSE(Loading::IsActive());
  EXPECT_FALSE(player.sees("Error"));

  // The review can fail when it is requested or when it is launched. In both cases the overlay
  // must go and a message appear, or the game would stay covered.
  for (std::string* error : {&ReviewService::requestError, &ReviewService::launchError}) {
    *error = "no network";
    InAppReview::GetAndLunchGoogleReview();
    player.settle();
    EXPECT_FALSE(Loading::IsActive());
    EXPECT_FALSE(player.sees("ReviewWindow"));
    player.tap("OK");
    player.settle();
    // The error is static and would also fail the reviews that follow.
    error->clear();
  }
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

TEST_F(ServiceWindows, OnlyTheLatestScreenshotStays) {
  Node& page = stage.root().add("page");
  page.setSizeDelta({400, 400});
  page.add<Image>().setColor(Color::fromBytes(255, 0, 0));
  auto& host = page.add<Image>();
  std::string told;
  // The picture is taken after a delay of 0.1 seconds, so the file must not exist right after the
  // call; 0.3 seconds are enough for it to be written.
  auto capture = [&](const char* name) {
    const std::string path = Files::dataFolder() + "/" + name;
    Screenshot::CaptureScreenshot(host, 0.1f, path, [&told](bool saved) { told += saved ? "y" : "n"; });
    EXPECT_FALSE(Files::exists(path));
    player.step(0.3);
    return path;
  };
  const std::string first = capture("velmora 1.png"), second = capture("velmora 2.png");
  // Taking the second picture has removed the first.
  EXPECT_FALSE(Files::exists(first));
  EXPECT_EQ(told, "yy");
  const auto picture = Textures::load(second);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width(), 1080);
  EXPECT_EQ(picture->height(), 1920);
  // The middle of the 1080 by 1920 picture is opaque red, the colour given to the page.
  EXPECT_EQ(picture->pixels()->row(960)[540], 0xFFFF0000u);

  // Saving fails because the folder does not exist, and the callback is told so. The previous
  // picture is gone all the same.
  capture("no folder/velmora.png");
  EXPECT_EQ(told, "yyn");
  EXPECT_FALSE(Files::exists(second));
}

struct UpdatePrompt : ServiceWindows {
  NewUpdateController& prompt = stage.root().add("page").add("prompt").add<NewUpdateController>();
  UpdatePrompt() { MarketLinks::SetMarket(AppConstants::market); }
  void hear(const char* reply) {
    prompt.Setup(*Json::parse(reply));
    player.settle();
  }
};

TEST_F(UpdatePrompt, ComesWhenTheServerSaysSo) {
  // A missing, null or false new_update shows nothing, even when force_update is true.
  for (auto reply : {"{}", R"({"new_update": null, "force_update": true})",
                     R"({"new_update": false, "force_update": true})"}) {
    hear(reply);
    EXPECT_FALSE(prompt.HasNewUpdate());
    EXPECT_FALSE(player.sees("New_Version"));
  }
  hear(R"({"new_update": true})");
  EXPECT_TRUE(prompt.HasNewUpdate());
  player.tap("Not_Now");
  player.settle();
  EXPECT_FALSE(prompt.HasNewUpdate());
  EXPECT_EQ(opened, std::vector<std::string>{});

  hear(R"({"new_update": true, "force_update": false})");
  player.tap("Download");
  player.settle();
  EXPECT_FALSE(prompt.HasNewUpdate());
  // Not_Now closes the prompt without opening anything, so the list holds just the link from
  // Download.
  EXPECT_EQ(opened, std::vector<std::string>{MarketLinks::ShareLink});
}

TEST_F(UpdatePrompt, AForcedOneStaysUntilTheGameIsNew) {
  hear(R"({"new_update": true, "force_update": true})");
  // A forced prompt offers no way to decline. After Download it disappears for a moment and then
  // returns, as the update is still due.
  EXPECT_FALSE(player.sees("Not_Now"));
  player.tap("Download");
  EXPECT_EQ(opened.size(), 1u);
  player.step(0.3);
  EXPECT_FALSE(player.sees("New_Version"));
  player.see("New_Version");
  // Going back counts like a tap on Download here: the link opens a second time and the prompt
  // returns again.
  SceneNavigator::Back();
  EXPECT_EQ(opened.size(), 2u);
  player.see("New_Version");
  EXPECT_TRUE(prompt.HasNewUpdate());
}

}  // namespace
}  // namespace velmora
