/*
 * Takes pictures of a clan's chat with messages, events and requests, once for every language.
 * ClanData gathers what a server would send; open() hands it to the player's model and sets up the
 * chat from there. Time is held still, so the ages and hours in the pictures do not change from
 * run to run.
 */
#include "features/chat/clan_chat.h"

#include "app/floors.h"
#include "core/clock.h"
#include "core/settings.h"
#include "core/utils.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "support/clan_data.h"
#include "support/template_pictures.h"

namespace velmora {
namespace {

// The chat of a clan that has been loaded, without a server.
struct ClanChat : TemplatePictures {
  static constexpr int64_t now = 1'700'000'000;
  // kGone is never added to the members, so its message comes from somebody the clan no longer
  // knows.
  static constexpr int64_t kMe = 1, kLayla = 2, kOmar = 3, kGone = 9;
  ClanData data;
  LocalPlayer& me = LocalPlayer::GetInstance();
  ClanChatController& chat = instantiate("clan_chat", page).need<ClanChatController>();

  ClanChat() {
    Settings::use(Settings::fresh());
    // The clock is held in milliseconds, while the server's time is given in seconds.
    Clock::hold(now * 1000, "UTC");
    Utils::SetServerTime(now);
    chat.node().setSizeDelta({0, -560});
    me.id = kMe;
    data.members.add(ClanData::member(kMe, "سلمى", "ADMIN"));
    data.members.add(ClanData::member(kLayla, "Layla Al-Baghdadi", "OWNER"));
    data.members.add(ClanData::member(kOmar, "نیک‌آیین", "MEMBER"));
  }
  // The clan, the pipe, the stage and the player are global and outlive the fixture, so they are
  // cleared by hand.
  ~ClanChat() override {
    CurrentGameHolder::CurrentClan = nullptr;
    MessagePipe::DestroyMessagePipe();
    Stage::get().destroyEverything();
    LocalPlayer::ResetInstance();
  }
  // Enters the clan with nothing but its id and then takes the full reply, after which the chat
  // reads the current clan. May be called again once more has been said, as the reply is made anew
  // each time.
  void open() {
    me.EnterClan(std::make_shared<AbstractClanModel>(Json::object({{"id", data.id}})), ClanRole::ADMIN);
    me.TakeClan(std::make_shared<ClanModel>(data.reply()), {});
    chat.Setup(CurrentGameHolder::CurrentClan, nullptr);
    player.step(0.1);
  }
};

TEST_P(ClanChat, ShowsMessagesEventsAndRequests) {
  auto about = [](const char* who, Json whom, bool byLeader = true) {
    auto event = Json::object({{who, std::move(whom)}});
    return byLeader ? event.set("clan_leader", ClanData::member(kLayla, "Layla Al-Baghdadi", "OWNER"))
                    : event;
  };
  const auto omar = ClanData::member(kOmar, "نیک‌آیین", "MEMBER");
  // Each entry moves this on by a minute. The first is at now - 3540 and the ninth at now - 3060,
  // so all lie in the past and in order.
  int64_t at = now - 3600;
  data.happen(19, about("clan_member", omar), at += 60);
  data.happen(20, about("player", ClanData::player(8, "WWWWWWWWWWWWWWWWWWWW")), at += 60);
  data.happen(25, Json::object({{"clan_member", omar}, {"amount", 1500}}), at += 60);
  data.say(kLayla, "مرحبا بك! 😀", at += 60);
  data.say(kOmar, "سلام، می‌خواهم همین الان (بازی) کنم <b>Hello</b> 123",
           at += 60);
  data.say(kMe, "OK", at += 60);
  open();
  picture("clan-chat-1");

  data.say(kGone, "This one is in English only, but it is long enough to need two lines or even three!",
           at += 60);
  data.say(kMe, "هذه رسالة طويلة جدا لأرى كيف تنكسر الأسطر في الفقاعة عندما لا يكفيها سطر واحد ولا حتى سطران",
           at += 60);
  data.happen(18, Json::object({{"player", ClanData::player(7, "Abdulrahman the Great")}}), at += 60,
              "SEARCH");
  open();
  player.step(1);  // it glides there
  picture("clan-chat-2");
}

IN_EVERY_LANGUAGE(ClanChat);

}  // namespace
}  // namespace velmora
