/*
 * Drives the player's clan model with server replies and pushed events and checks the member list,
 * the chat and the player's own role. A clan arrives by load(), single changes by happens(); both
 * act on the one current clan that the player and CurrentGameHolder share. The same event may come
 * by push, in the history of a reply and from the list heard while loading, so most tests repeat
 * events and expect a single effect.
 */
#include "model/clan/clan_model.h"

#include <limits>

#include "config/server_flags.h"
#include "core/push_event_type.h"
#include "support/clan_data.h"
#include "support/model_fixture.h"

namespace velmora {
namespace {

struct Clan : ModelTest {
  static constexpr int64_t kClan = 12, kMe = 1, kOwner = 2, kOther = 3, kStranger = 9;

  Clan() {
    // The id has to be set first, since the clan finds the player among its members by it. The
    // player also has to belong to the clan before the full version is taken, as one for a
    // different clan is dropped.
    me().id = kMe;
    me().EnterClan(std::make_shared<AbstractClanModel>(Json::object({{"id", kClan}})), ClanRole::MEMBER);
    load();
  }
  // The current clan is static and would otherwise live on into the next test.
  ~Clan() override { CurrentGameHolder::CurrentClan = nullptr; }

  static Json player(int64_t id) {
    // The score follows the id, so that the order of the members can be foretold: 3 has 30 points,
    // 2 has 20 and 1 has 10.
    return ClanData::player(id, "p" + std::to_string(id)).set("score", id * 10);
  }
  static Json member(int64_t id, const char* role) {
    return ClanData::member(id, "", role).set("player", player(id));
  }
  static Json reply(const Json& history = {}) {
    ClanData data;
    data.id = kClan;
    data.members = Json::array({member(kMe, "MEMBER"), member(kOwner, "OWNER"), member(kOther, "ADMIN")});
    auto reply = data.reply().set("new_messages", history);
    // The line break must come out as a space in the title.
    reply.at("clan").set("title", "Night\nowls");
    return reply;
  }
  // The history is what the server had stored; meanwhile holds the events heard while the reply
  // was on its way.
  void load(const Json& history = {}, const LocalPlayer::HeardEvents& meanwhile = {}) {
    me().TakeClan(std::make_shared<ClanModel>(reply(history)), meanwhile);
  }
  static ClanModel& clan() { return *CurrentGameHolder::CurrentClan; }
  // As the real-time channel brings it.
  static void happens(PushEventType type, const Json& event) { me().TakeEvent(type, event); }
  static Json said(int64_t sender, const char* text, int64_t at = now, int64_t id = 0) {
    auto message = Json::object({{"type", 103},
                                 {"recipient", kClan},
                                 {"sender", sender},
                                 {"timestamp", at},
                                 {"message", Json::object({{"text", text}})}});
    // Live messages carry no id here, stored ones do, so the two can't be matched by id alone.
    return id ? message.set("id", id) : message;
  }
  // The ids in list order as one string, which is unambiguous while they have one digit.
  static std::string order() {
    std::string ids;
    for (const auto& each : clan().members) ids += std::to_string(each->id);
    return ids;
  }
  static std::string texts() {
    std::string all;
    // Entries other than chat messages, such as join requests, are skipped.
    for (const auto& entry : clan().clanEvents.entries())
      if (const auto* message = dynamic_cast<const ClanChatMessageEvent*>(entry.get())) all += message->text;
    return all;
  }
};

TEST_F(Clan, IsTheSameWhereverItIsMentioned) {
  EXPECT_EQ(me().clan->title, "Night owls");
  EXPECT_EQ(me().clan, CurrentGameHolder::CurrentClan);
  // Members stand by falling score, not by role: the admin with 30 points comes before the owner
  // with 20.
  EXPECT_EQ(order(), "321");
}

TEST_F(Clan, EventsChangeTheMembersOnce) {
  // The acceptance names the request it settles, 40, and so replaces that entry instead of adding
  // a second one.
  const auto accepted =
      Json::object({{"id", 50}, {"pending_event_id", 40}, {"clan_member", member(5, "MEMBER")}});
  happens(PushEventType::PENDING_JOIN_REQUEST,
          Json::object({{"type", 18}, {"id", 40}, {"data", Json::object({{"player", player(5)}})}}));
  EXPECT_EQ(clan().clanEvents.entries().size(), 1u);
  for (int twice : {1, 2}) {
    happens(PushEventType::CLAN_USER_ACCEPTED, accepted);
    EXPECT_EQ(order(), "5321") << twice;
    EXPECT_EQ(clan().clanEvents.entries().size(), 1u) << "the answer in place of the request";
  }
  const auto donated =
      Json::object({{"event_id", 51}, {"clan_member", member(5, "MEMBER")}, {"amount", 120}});
  for (int twice : {1, 2}) {
    happens(PushEventType::CLAN_USER_DONATE, donated);
    // The repeated event has the same id, so the donation must not be counted again.
    EXPECT_EQ(clan().GetMemberByPlayerId(5)->allowedPlayTimes, 3) << twice;
  }
  happens(PushEventType::CLAN_LEAVE, Json::object({{"id", 52}, {"clan_member", member(kOwner, "OWNER")}}));
  happens(PushEventType::CLAN_USER_PROMOTE,
          Json::object({{"id", 53}, {"clan_member", member(kMe, "OWNER")}}));
  // The owner is gone, and the promotion must reach both the player's own role and the entry in
  // the member list.
  EXPECT_EQ(order(), "531");
  EXPECT_EQ(me().clanRole, ClanRole::OWNER);
  EXPECT_EQ(clan().Me()->role, ClanRole::OWNER);
}

TEST_F(Clan, ARemovedPlayerHasNoClanAndHearsNoMore) {
  const auto removed = Json::object({{"id", 60}, {"clan_member", member(kMe, "MEMBER")}});
  auto ofAnother = removed;
  // The same removal, but for clan 13 instead of 12, must not touch the player's membership.
  happens(PushEventType::CLAN_KICK, ofAnother.set("clan_id", kClan + 1));
  EXPECT_TRUE(me().HasClan());
  happens(PushEventType::CLAN_KICK, removed);
  EXPECT_FALSE(me().HasClan());
  EXPECT_FALSE(CurrentGameHolder::CurrentClan);
  EXPECT_FALSE(me().clanRole);
  // With no current clan a late message has to be ignored rather than looked up in it.
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "late"));

  const auto taken = Json::object({{"clan", Json::object({{"id", 77}, {"title", "Larks"}})}});
  happens(PushEventType::ACCEPTED_TO_CLAN, taken);
  EXPECT_EQ(me().clan->title, "Larks");
  // The late reply is for clan 12 while the player is in 77 by now, so it must not become the
  // current clan.
  load();  // of the former clan, asked for before
  EXPECT_FALSE(CurrentGameHolder::CurrentClan);
}

TEST_F(Clan, TellsAMessageOnceHoweverOftenItComes) {
  const auto own = std::make_shared<ClanChatMessageEvent>(std::string("a"));
  // The player's own message is shown at once, before the server has confirmed it.
  clan().clanEvents.Add(own);
  happens(PushEventType::CLAN_MESSAGE, said(kMe, "a"));  // the channel's echo
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "b"));
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "c"));  // within the same second
  // The same sender, text and second as before, so it is a repetition; "c" differs in its text and
  // stays.
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "b"));
  auto elsewhere = said(kOther, "?");
  happens(PushEventType::CLAN_MESSAGE, elsewhere.set("recipient", kClan + 1));
  EXPECT_EQ(texts(), "abc");

  // Said while the clan was on its way, of which the server had stored one in time.
  const auto heard = me().ListenToClan();
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "d", now + 1));
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "e", now + 2));
  // The reply holds "a" to "d" and the heard list "d" and "e". Joined, "d" must appear once and
  // "e" must not be lost.
  load(Json::array({said(kMe, "a", now, 1), said(kOther, "b", now, 2), said(kOther, "c", now, 3),
                    said(kOther, "d", now + 1, 4)}),
       *heard);
  EXPECT_EQ(texts(), "abcde");
}

TEST_F(Clan, ForgedMessagesHarmNothing) {
  // The largest possible time would keep this message at the bottom for good if the order followed
  // the timestamps blindly.
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "a", std::numeric_limits<int64_t>::max()));
  happens(PushEventType::CLAN_MESSAGE, said(kOther, "b", now + 1));
  EXPECT_EQ(texts(), "ab") << "what comes later stands below";

  auto unreadable = said(kOther, "c");
  // One event without its content must be skipped without losing the readable one after it or the
  // clan itself.
  unreadable.erase("message");
  load({}, {{PushEventType::CLAN_MESSAGE, unreadable}, {PushEventType::CLAN_MESSAGE, said(kOther, "d")}});
  EXPECT_EQ(texts(), "d") << "the clan is there with all that can be read";
}

TEST_F(Clan, AMessageThatNobodyHasGotStaysAndIsKnownForIt) {
  const auto last = [] {
    return std::dynamic_pointer_cast<const ClanChatMessageEvent>(clan().clanEvents.entries().back());
  };
  clan().clanEvents.Add(std::make_shared<ClanChatMessageEvent>(std::string("a")));
  load(Json::array({said(kOther, "b", now - 5, 1)}));
  // The unsent message survives a reload although the history lacks it, and the older one from the
  // server goes above.
  EXPECT_EQ(texts(), "ba");
  EXPECT_FALSE(last()->arrived);
  happens(PushEventType::CLAN_MESSAGE, said(kMe, "a"));
  // The echo confirms the existing entry instead of adding another.
  EXPECT_TRUE(last()->arrived);
  load(Json::array({said(kMe, "a", now, 2), said(kMe, "a", now, 3)}));  // it was sent twice
  // Two stored copies with different ids and the entry already shown fall together into one line.
  EXPECT_EQ(texts(), "a");
}

TEST_F(Clan, ALoadOfThePlayerWithAnotherClanDropsTheHeldOne) {
  auto data = Json::object({{"player", player(kMe)}});
  // These loops only fill in fields of the player with plain values; the tests below depend on the
  // clan and the role alone.
  for (const char* number :
       {"hearts", "last_heart_revived_at", "current_xp", "max_xp", "weekly_score", "weekly_rank",
        "daily_record", "weekly_record", "all_time_record", "last_score_record"})
    data.at("player").set(number, 1);
  for (const char* flag : {"is_email_verified", "username_changed", "guest", "has_unlimited_games"})
    data.at("player").set(flag, false);
  data.at("player").set("invitation_code", "x").set("clan", Json::object({{"id", kClan}, {"title", "New"}}));
  data.set("clan_member", Json::object({{"role", "ADMIN"}}));

  me().ParseUser(data);
  // With the same id the held clan stays and takes over the new title and role.
  EXPECT_EQ(clan().title, "New");
  EXPECT_EQ(me().clan, CurrentGameHolder::CurrentClan);
  EXPECT_EQ(me().clanRole, ClanRole::ADMIN);
  data.at("player").at("clan").set("id", 77);
  me().ParseUser(data);
  // Another id means another clan: the held one is dropped, and the player keeps just the short
  // form with id 77.
  EXPECT_FALSE(CurrentGameHolder::CurrentClan);
  EXPECT_EQ(me().clan->id, 77);
}

TEST_F(Clan, AClanThatLacksSomethingIsNone) {
  for (const char* key : {"id", "owner_id", "max_size", "min_level", "coins", "waiting_for_opponent"}) {
    // A fresh reply for each key, so that exactly one is lacking at a time.
    auto incomplete = reply();
    incomplete.at("clan").erase(key);
    // The constructor must throw instead of leaving a half-filled clan.
    EXPECT_THROW(ClanModel{incomplete}, JsonError) << key;
  }
}

struct GameResult {
  int mine, theirs;
  const char* state;
  ClanGameResult result;
};

TEST(ClanGame, ResultFollowsTheScores) {
  using enum ClanGameResult;
  // Equal scores alone don't make a tie: 5 to 5 is one, but 190 to 190 and 380 to 380 are wins.
  // EXPIRED is decided like FINISHED, while a game in PLAYING stays unfinished even at 9 to 2.
  for (const auto& [mine, theirs, state, result] :
       {GameResult{5, 5, "FINISHED", Tie}, GameResult{190, 190, "EXPIRED", Win},
        GameResult{380, 380, "FINISHED", Win}, GameResult{190, 380, "FINISHED", Lose},
        GameResult{9, 2, "PLAYING", UNFINISHED}}) {
    AbstractClanGame game;
    game.myClanScore = mine;
    game.opponentClanScore = theirs;
    game.state = state;
    game.UpdateResult();
    EXPECT_EQ(game.result, result) << mine << " " << theirs << " " << state;
  }
}

}  // namespace
}  // namespace velmora
