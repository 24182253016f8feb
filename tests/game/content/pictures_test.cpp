/*
 * Checks how pictures get from a server through the cache folder into images, with a local
 * PictureServer that can hold, spoil or break off its answers. A load goes to the cached file
 * first and otherwise starts a download, which player.settle lets finish; requests for the same
 * address share it. The callback runs once the picture is shown, and it is dropped when its image
 * has gone or shows something else by then. Other tests cover repeated attempts, and which files
 * an address may reach or delete.
 */
#include "content/picture_files.h"
#include "engine/preferences.h"
#include "engine/resources.h"
#include "support/content_fixture.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

// The name has to exist among the resources, since the result is dereferenced unchecked.
std::string builtIn(const std::string& name) {
  return *Files::read(Resources::find(Resources::Kind::Picture, name));
}

struct Pictures : ContentTest {
  PictureServer server{keys().authority};
  std::string coin = builtIn("Images/currency/bankCoin");  // 256 × 256
  int done = 0;

  // The callback refers to the fixture, so done adds up over all the loads in a test.
  Action count() {
    return [this] { ++done; };
  }
  bool cached(const std::string& path) { return Files::exists(Utils::GetCachePath(server.address(path))); }
};

TEST_F(Pictures, AreDownloadedOnceForAllWhoAsk) {
  server.put("/a/coin.png", {coin});
  Image &first = image(), &second = image();
  manager().LoadAndSetTexture(server.address("/a/coin.png"), &first, count());
  // The slash at the end makes no difference: both loads count as the same picture and share a
  // request.
  manager().LoadAndSetTexture(server.address("/a/coin.png/"), &second, count());
  EXPECT_EQ(done, 0);
  player.settle();
  EXPECT_EQ(done, 2);
  ASSERT_TRUE(first.texture() && second.texture());
  EXPECT_EQ(second.texture()->width(), 256);

  Image& later = image();
  manager().LoadAndSetTexture(server.address("/a/coin.png"), &later, count());
  EXPECT_EQ(done, 3) << "from the file, inside the call";
  // Without an image this merely asks for the file to be there. It is cached, so the server hears
  // nothing of it, nor of the download below.
  manager().LoadAndSetTexture(server.address("/a/coin.png"), nullptr);
  Utils::DownloadFile(server.address("/a/coin.png"), false);
  player.settle();
  EXPECT_EQ(server.asked().size(), 1u);
}

TEST_F(Pictures, OfASlowServerDisturbNobody) {
  for (const char* path : {"/1.png", "/2.png"}) server.put(path, {coin});
  server.hold(true);
  Image &closed = image(), &reused = image();
  manager().LoadAndSetTexture(server.address("/1.png"), &closed, count());
  manager().LoadAndSetTexture(server.address("/2.png"), &reused, count());
  closed.node().destroy();
  // A built-in picture is set within the call, so the image has moved on before the server's
  // answer arrives.
  manager().LoadAndSetTexture("Images/currency/heart", &reused);  // the row shows another player by now
  const TextureRef heart = reused.texture();
  player.step();
  server.hold(false);
  player.settle();
  // Neither callback runs, because one image is gone and the other was given a new picture. The
  // downloads still finish and fill the cache.
  EXPECT_EQ(done, 0);
  EXPECT_EQ(reused.texture(), heart);
  EXPECT_TRUE(cached("/1.png") && cached("/2.png")) << "for the next time";
}

TEST_F(Pictures, ThatAreNoneAreAskedForAgainLaterAndHoldNobodyUp) {
  // An error status, a page instead of a picture, an empty body and a file cut short. None of them
  // may be cached, or later loads would find the bad file.
  const std::pair<const char*, PictureServer::Answer> faults[] = {
      {"/missing.png", {"<html>not here</html>", 404}},
      {"/page.png", {"<html>please sign in</html>"}},
      {"/empty.png", {""}},
      {"/torn.png", {coin.substr(0, 200)}},
  };
  Image& good = image();
  std::vector<Image*> waiting;
  for (const auto& [path, answer] : faults) {
    server.put(path, answer);
    manager().LoadAndSetTexture(server.address(path), waiting.emplace_back(&image()), count());
  }
  server.put("/good.png", {coin});
  manager().LoadAndSetTexture(server.address("/good.png"), &good);
  player.settle();
  EXPECT_TRUE(good.texture());
  // Four faulty pictures and the good one, each asked for once.
  EXPECT_EQ(server.asked().size(), 5u) << "no second try at once";
  for (const auto& [path, answer] : faults) EXPECT_FALSE(cached(path)) << path;

  for (const auto& [path, answer] : faults) server.put(path, {coin});
  // The repeated attempts must not depend on tweens, which this call ends.
  UiAnimations::KillAllTweens();  // as some screens do
  // Six seconds go beyond the first wait of five. The callbacks of the four waiting images run
  // only after this second attempt.
  player.step(6);
  player.settle();
  EXPECT_EQ(done, 4);
  for (Image* shown : waiting) EXPECT_TRUE(shown->texture());
}

TEST_F(Pictures, DoNotWaitForOneThatNeverComes) {
  Image& wanted = image();
  manager().LoadAndSetTexture(server.address("/missing.png"), &image());
  // The wait doubles after each failure, and the extra second steps past it. One first request and
  // four more make the five below.
  for (const float wait : {5, 10, 20, 40}) {
    player.settle();
    player.step(wait + 1);
  }
  player.settle();
  ASSERT_EQ(server.asked().size(), 5u);
  server.put("/busy.png", {"", 503});
  manager().LoadAndSetTexture(server.address("/busy.png"), &wanted);
  player.settle();
  server.put("/busy.png", {coin});
  // A different address starts with the short wait again, however long the other one's has become.
  player.step(6);
  player.settle();
  EXPECT_TRUE(wanted.texture());
}

TEST_F(Pictures, OfABrokenConnectionLeaveNothingBehind) {
  // The answer starts like a good one with status 200, but the connection breaks off before its
  // end.
  server.put("/half.png", {coin, 200, true});
  Image& target = image();
  for (size_t tries = 1; tries < 4; ++tries) {
    // After a broken connection the next load asks again at once, so the count of requests keeps
    // up with the calls: 1, 2, 3.
    manager().LoadAndSetTexture(server.address("/half.png"), &target, count());
    player.step(5);
    player.settle();
    EXPECT_EQ(server.asked().size(), tries) << "the line may be back";
  }
  EXPECT_FALSE(target.texture());
  EXPECT_FALSE(cached("/half.png"));
  EXPECT_EQ(done, 0);
}

TEST_F(Pictures, ForListsAreShownTheNextTime) {
  server.put("/hair.png", {coin});
  Image& row = image();
  // The first call returns false and starts the download, but the arriving picture isn't put into
  // the row. The second call finds the file and sets the texture before it returns.
  EXPECT_FALSE(manager().LoadAndSetRawTexture(server.address("/hair.png"), row));
  player.settle();
  EXPECT_FALSE(row.texture());
  EXPECT_TRUE(manager().LoadAndSetRawTexture(server.address("/hair.png"), row));
  EXPECT_TRUE(row.texture());
}

TEST_F(Pictures, WithADamagedFileAreFetchedAgain) {
  server.put("/coin.png", {coin});
  const std::string url = server.address("/coin.png");
  // A file that can't be decoded must not block the address: the load fetches the picture again
  // and overwrites the file.
  Files::write(Utils::GetCachePath(url), coin.substr(0, 100));
  Image& target = image();
  manager().LoadAndSetTexture(url, &target);
  player.settle();
  EXPECT_TRUE(target.texture());
  EXPECT_EQ(*Files::read(Utils::GetCachePath(url)), coin);
}

TEST_F(Pictures, OfQuestionsAreWaitedForWhileTheyAreOnTheirWay) {
  server.put("/question.png", {coin});
  server.put("/page.png", {"<html>"});
  std::vector<bool> told;
  const Callback<bool> tell = [&told](bool shown) { told.push_back(shown); };
  Image& card = image();
  const std::string url = server.address("/question.png");

  // With true the first argument is the path of a cached file. If that is absent and no download
  // is under way, the answer is false at once; during a download it waits for the outcome.
  Utils::LoadImage(Utils::GetCachePath(url), &card, true, tell);  // nobody has asked for it
  EXPECT_EQ(told, std::vector<bool>{false});
  Utils::DownloadFile(url, false);
  Utils::LoadImage(Utils::GetCachePath(url), &card, true, tell);
  player.settle();
  EXPECT_EQ(told, (std::vector<bool>{false, true}));
  // With false the first argument is an address. The page isn't a picture, so the callback gets
  // false and the card keeps its earlier texture.
  Utils::LoadImage(server.address("/page.png"), &card, false, tell);
  player.settle();
  EXPECT_EQ(told, (std::vector<bool>{false, true, false}));
  EXPECT_TRUE(card.texture());
}

TEST_F(Pictures, OfAQuestionNeverReplaceThoseOfTheNext) {
  server.put("/next.png", {builtIn("Images/currency/heart")});
  Utils::DownloadFile(server.address("/next.png"), false);
  player.settle();
  // The late answer is a picture in the first turn and a failure in the second; neither may touch
  // the card or run the callback.
  for (const bool found : {true, false}) {
    const std::string slow = found ? "/slow.png" : "/none.png";
    if (found) server.put(slow, {coin});
    server.hold(true);
    Image& card = image();
    Utils::LoadImage(server.address(slow), &card, false, count());
    // This picture is cached already, so the card has it before the server releases the slow one.
    Utils::LoadImage(server.address("/next.png"), &card, false, {});
    const TextureRef next = card.texture();
    server.hold(false);
    player.settle();
    EXPECT_EQ(card.texture(), next);
    EXPECT_EQ(done, 0) << "nobody waits for it any more";
  }
}

TEST_F(Pictures, NeverLeadOutOfTheirFolder) {
  const std::string data = Files::dataFolder();
  // The cache path is the host and the rest of the address below the data folder, query included.
  // A path that already lies there comes back unchanged.
  EXPECT_EQ(Utils::GetCachePath("https://host/a//b.png?v=2"), data + "/host/a//b.png?v=2");
  EXPECT_EQ(Utils::GetCachePath(data + "/host/b.png"), data + "/host/b.png");
  Files::write(data + "/ReasonDataModel", "precious");
  Files::write(folder / "outside.png", "precious");
  // These would name a file directly in the data folder, climb out of it or have no host. Their
  // cache path is empty, and loading, deleting, downloading or replacing them must leave the files
  // alone.
  for (const char* url :
       {"https://ReasonDataModel", "https://ReasonDataModel/", "https://host/../ReasonDataModel",
        "https://../outside.png", "https://host/./../../outside.png", "https:///etc/passwd",
        "https://.https:///./outside.png", ""}) {
    EXPECT_EQ(Utils::GetCachePath(url), "") << url;
    manager().LoadAndSetTexture(url, &image());
    Utils::DeleteCachedFile(url);
    Utils::DownloadFile(url, false);
    // UpdateCachedUrl deletes the file of the address stored under its key, so the odd address is
    // planted there as the former one.
    Preferences::setText("shown", url);
    Utils::UpdateCachedUrl("https://host/new.png", "shown", false);
  }
  Files::write(data + "/server/accounts", "precious");
  // Here the former value isn't a web address but an absolute path outside the data folder, or a
  // relative one.
  for (const std::string& name : {folder / "outside.png", std::string("server/accounts")})
    for (const char* next : {"new.png", "https://host/new.png"}) {
      Preferences::setText("shown", name);
      Utils::UpdateCachedUrl(next, "shown", false);
    }
  EXPECT_EQ(Files::read(data + "/server/accounts"), "precious");
  EXPECT_EQ(Files::read(data + "/ReasonDataModel"), "precious");
  EXPECT_EQ(Files::read(folder / "outside.png"), "precious");
}

TEST_F(Pictures, OfAnOldAddressGoWithIt) {
  const std::string before = "https://host/before.png", after = "https://host/after.png";
  const auto there = [](const std::string& url) { return Files::exists(Utils::GetCachePath(url)); };
  const auto keep = [](const std::string& url) { Files::write(Utils::GetCachePath(url), "picture"); };
  keep(before), keep(after);
  Utils::UpdateCachedUrl(before, "background", false);
  // The same address again keeps its file; a different one deletes the former file.
  Utils::UpdateCachedUrl(before, "background", false);
  EXPECT_TRUE(there(before));
  Utils::UpdateCachedUrl(after, "background", false);
  EXPECT_FALSE(there(before));
  // With true the former file goes even though the address hasn't changed.
  Utils::UpdateCachedUrl(after, "background", true);
  EXPECT_FALSE(there(after));

  const std::string shared = Files::dataFolder() + "/GameScreenShots7.png";
  Files::write(shared, "picture");
  // No former value is stored under this key yet, so nothing is deleted, not even the file just
  // named.
  Utils::UpdateCachedUrl(shared, "screenSharePath", true);
  EXPECT_TRUE(Files::exists(shared));
  Utils::UpdateCachedUrl(Files::dataFolder() + "/image.png", "screenSharePath", true);
  EXPECT_FALSE(Files::exists(shared));
}

}  // namespace
}  // namespace velmora
