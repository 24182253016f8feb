// What the chat of a clan costs: a frame while its feed is scrolled, and opening a long feed against a short
// one.
#include <unistd.h>

#include <filesystem>

#include "app/floors.h"
#include "core/files.h"
#include "core/settings.h"
#include "draw_all.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "features/chat/clan_chat.h"
#include "full_copy.h"
#include "measure.h"
#include "model/local_player.h"
#include "support/clan_data.h"

using namespace velmora;

namespace {

// Builds two made-up clans, one with 1000 feed entries and one with 100, and times the chat on
// them in two ways. Opening the long feed is set against opening the short one in processor time,
// and a scrolled frame against one copy of a whole screen. The opening runs come first, because
// the chat that the last of them leaves on the stage, with the long feed, is the one then
// scrolled.
constexpr int kMembers = 30;

std::shared_ptr<ClanModel> clanWith(int entries) {
  ClanData data;
  data.id = entries;
  for (int id = 1; id <= kMembers; ++id)
    data.members.add(ClanData::member(id, "لاعب " + std::to_string(id), "MEMBER"));
  for (int i = 0; i < entries; ++i) {
    const int who = 1 + i * 7 % kMembers;
    std::string text = std::to_string(i);
    // Gives 1 to 23 words: entry 5 has 25 % 23 = 2 and so gets three, which makes the rows differ
    // in height.
    for (int words = i * 5 % 23; words >= 0; --words) text += " كلمة";
    if (i % 10)
      data.say(who, text, 1'700'000'000 + i);
    else
      data.happen(25,
                  Json::object({{"clan_member", data.members[static_cast<size_t>(who - 1)]}, {"amount", i}}),
                  1'700'000'000 + i);
  }
  return std::make_shared<ClanModel>(data.reply());
}

}  // namespace

int main() {
  const auto home = std::filesystem::temp_directory_path() / ("velmora-bench-" + std::to_string(getpid()));
  std::filesystem::create_directories(home);
  Files::setHome(home);
  Settings::use(Settings::fresh());
  connectFloors();
  LocalPlayer::GetInstance().id = 1;

  auto& stage = Stage::get();
  auto window = Window::offScreen(1);
  auto frame = [&] {
    stage.frame(1.0f / 60);
    bench::drawAll(*window);
    stage.endFrame();
  };
  const auto longFeed = clanWith(1000), shortFeed = clanWith(100);
  auto opened = [&](const std::shared_ptr<ClanModel>& clan) {
    stage.destroyEverything();
    // Taking down the previous chat is finished here, before the clock starts, so that it isn't
    // charged to the next opening.
    frame();
    auto& chat = instantiate("clan_chat", stage.root()).need<ClanChatController>();
    const double start = bench::cpuSeconds();
    chat.Setup(clan, nullptr);
    frame();
    return bench::cpuSeconds() - start;
  };
  std::vector<double> longTimes, shortTimes;
  for (int i = 0; i < 40; ++i) {
    shortTimes.push_back(opened(shortFeed));
    longTimes.push_back(opened(longFeed));
  }

  auto& list = *stage.find<ClanChatController>()->chatScrollView;
  bench::FullCopy copy;
  auto scrolled = [&] {
    list.setOffset(list.offset() - 37);
    frame();
  };
  bench::print("frame.chat", bench::ratio(600, scrolled, [&] { copy.draw(); }), "ratio");
  bench::print("chat.open", bench::median(longTimes) / bench::median(shortTimes), "ratio");
  std::filesystem::remove_all(home);
  // _Exit flushes no streams, so the figures would be lost in a pipe without this.
  std::fflush(stdout);
  std::_Exit(0);
}
