/*
 * Covers the life of a clan through the requests that players send: founding, search, joining,
 * roles, donations, adverts and the end when the last member leaves. A test usually founds a clan,
 * lets others join, and checks the reply, the events on the clan and player topics, and what the
 * next load shows. Many requests are sent twice, because a client repeats them when an answer gets
 * lost and must not pay or act twice. Players are changed directly wherever a level, a score or
 * coins matter.
 */
#include "clan_fixture.h"
#include "server/client_config.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(ClanTest, AFoundedClanIsPaidForOnce) {
  auto wish = form("Night Owls", true).set("request_id", "tap");
  // Both requests carry the id "tap", so the second returns the clan already founded and the price
  // is taken once.
  const auto first = post("/clan/new", wish, amal)["data"], again = post("/clan/new", wish, amal)["data"];
  EXPECT_EQ(first["player_coins"], 3000 - kClanCost);
  EXPECT_EQ(again["player_coins"], 3000 - kClanCost);
  EXPECT_EQ(first["clan"]["id"], again["clan"]["id"]);
  EXPECT_EQ(first["clan"]["members"][0]["role"], "OWNER");
  EXPECT_FALSE(post("/clan/new", form("A second one", true), amal)["status"].toBool());
  post("/clan/leave", Json::object(), amal);
  // The id is still "tap", but the clan it founded is no longer hers. The request counts as a new
  // one and is paid for again.
  const auto another = post("/clan/new", wish, amal)["data"];
  EXPECT_NE(another["clan"]["id"], first["clan"]["id"]) << "she has left the first one";
  EXPECT_EQ(another["player_coins"], 3000 - 2 * kClanCost);
}

TEST_F(ClanTest, AFormThatDoesntFitFoundsNothing) {
  const std::string longest(16, 'x'), story(150, 'x');
  struct Case {
    const char* field;
    Json value;
    bool fits;
  };
  // Each case changes one field of a form that otherwise fits. A title may have 16 characters and
  // a description 150. Titles made only of spaces and invisible characters, such as U+200C or the
  // Hangul filler U+3164, are refused. A line break is allowed in a description but not in a
  // title, and an empty line in neither.
  for (const auto& [field, value, fits] :
       {Case{"title", longest, true}, Case{"title", longest + "x", false}, Case{"title", " ", false},
        Case{"title", "\u200C", false}, Case{"title", "\u200B\u202E", false},
        Case{"title", "\u3164 \u200D\u200D", false}, Case{"title", "two\nlines", false},
        Case{"description", story, true}, Case{"description", story + "x", false},
        Case{"description", "", false}, Case{"description", "two\nlines", true},
        Case{"description", "three\n\nlines", false}, Case{"min_level", 5, false},
        Case{"min_level", 300, true}, Case{"min_level", 301, false}}) {
    // Each case needs a player of its own, since whoever has founded a clan can't found another.
    const auto who = newcomer(std::string(field) + value.toText());
    EXPECT_EQ(post("/clan/new", form("Owls", true).set(field, value), who)["status"].toBool(), fits)
        << field << ": " << value.toText();
    // A refused form must cost nothing.
    EXPECT_EQ(playerOf(who).coins, fits ? 3000 - kClanCost : 3000);
  }
  change(amal, [](Player& player) { player.level = 5; });
  change(badr, [](Player& player) { player.coins = kClanCost - 1; });
  for (const auto& who : {amal, badr})
    EXPECT_FALSE(post("/clan/new", form("Owls", true), who)["status"].toBool());
}

TEST_F(ClanTest, IsFoundByAnyPartOfItsNameFromAnyKeyboard) {
  // The name holds a zero-width non-joiner and Arabic-Indic digits. It is still found with a
  // space, in small letters, and with Latin or Persian digits, so name and query have to be
  // brought to the same form before they are compared.
  post("/clan/new", form("Night\u200COwls \u0662\u0664", true), amal);
  for (const auto& [query, found] : {std::pair("owls 24", 1u), std::pair("\u06F2\u06F4", 1u),
                                     std::pair("night owls", 1u), std::pair("25", 0u)})
    EXPECT_EQ(post("/clan/search", Json::object({{"query", query}}), badr)["data"]["clans"].size(), found)
        << query;
}

TEST_F(ClanTest, LeadersOfAClosedClanAnswerWhoeverAsks) {
  const auto clan = found(amal, false);
  // A closed clan accepts the request, but its reply is empty because nobody has let him in yet.
  // Asking again adds no second entry.
  EXPECT_TRUE(join(badr, clan)["data"].empty());
  join(badr, clan);
  join(dana, clan);
  const auto asked = told(topic("clan", clan), Event::PENDING_JOIN_REQUEST);
  EXPECT_EQ(asked["join_type"], "SEARCH");
  EXPECT_EQ(asked["data"]["player"]["id"], dana);
  EXPECT_EQ(clanOf(amal)["new_events"].size(), 2u) << "one for each who asks";

  for (int repeated = 0; repeated < 2; ++repeated)
    EXPECT_TRUE(about(amal, "/clan/join/accept", badr)["status"].toBool());
  const auto accepted = told(topic("clan", clan), Event::CLAN_USER_ACCEPTED)["data"];
  EXPECT_EQ(accepted["clan_leader"]["player"]["id"], amal);
  EXPECT_EQ(accepted["clan_member"]["role"], "MEMBER");
  EXPECT_EQ(told(topic("player", badr), Event::ACCEPTED_TO_CLAN)["data"]["clan"]["id"], clan);
  EXPECT_FALSE(about(badr, "/clan/join/reject", dana)["status"].toBool()) << "a member decides nothing";

  about(amal, "/clan/join/reject", dana);
  const auto refused = told(topic("clan", clan), Event::CLAN_USER_REJECTED)["data"];
  // The refusal names the request it answers, so that the other leaders' clients can tell which
  // one is settled.
  EXPECT_EQ(refused["pending_event_id"], asked["id"]);
  EXPECT_FALSE(about(amal, "/clan/join/accept", dana)["status"].toBool()) << "she isn't waiting any more";
  const auto events = clanOf(badr)["new_events"];
  for (const auto& event : events.items()) EXPECT_NE(event["type"], 18) << "answered";
  // An unknown way of joining isn't refused; it is passed on to the leaders as NORMAL.
  join(eyad, clan, "a way that no client knows");
  EXPECT_EQ(told(topic("clan", clan), Event::PENDING_JOIN_REQUEST)["join_type"], "NORMAL");
}

TEST_F(ClanTest, JoiningAsksForLevelPlaceAndNoOtherClan) {
  const auto clan = found(amal), other = found(badr);
  EXPECT_FALSE(join(badr, clan)["status"].toBool()) << "in another one";
  change(dana, [](Player& player) { player.level = 5; });
  EXPECT_FALSE(join(dana, clan)["status"].toBool());
  EXPECT_TRUE(join(eyad, clan)["data"]["clan"].has("members"));
  EXPECT_TRUE(join(eyad, clan)["data"]["clan"].has("members")) << "the first answer may have got lost";
  // Nobody had to decide on an open clan, so the event names no leader.
  EXPECT_FALSE(told(topic("clan", clan), Event::CLAN_USER_ACCEPTED)["data"].has("clan_leader"));
  // The size is set directly instead of letting that many players join. The level is raised next,
  // so that only the missing place is left as a reason to refuse.
  world.work([&] { world.clan(other).size = kClanPlaces; });
  change(dana, [](Player& player) { player.level = 6; });
  EXPECT_FALSE(join(dana, other)["status"].toBool()) << "full";
}

TEST_F(ClanTest, AnInvitationOpensAClosedClan) {
  const auto clan = found(amal, false);
  EXPECT_FALSE(join(badr, clan, "INVITATION")["status"].toBool()) << "nobody has invited him";
  auto invite = [&](int64_t whom) {
    // The ids travel as text that holds a list, for example "[7]" for player 7.
    return post("/clan/invitation", Json::object({{"invitee_ids", "[" + std::to_string(whom) + "]"}}), amal);
  };
  // Two invitations to badr leave a single event in his inbox.
  invite(badr);
  invite(badr);
  invite(dana);
  const auto inbox = post("/player/load", Json::object(), badr)["data"]["events"];
  ASSERT_EQ(inbox.size(), 1u);
  EXPECT_EQ(inbox[0]["type"], static_cast<int>(Event::PLAYER_CLAN_GOT_INVITED));
  EXPECT_EQ(inbox[0]["data"]["clan"]["title"], "Owls");
  EXPECT_EQ(inbox[0]["data"]["player"]["id"], amal);
  EXPECT_EQ(join(badr, clan, "INVITATION")["data"]["clan"]["size"], 2);
  EXPECT_FALSE(invite(badr)["status"].toBool()) << "he has a clan";

  // Declining removes both the event and the right to enter, so the closed clan refuses her like
  // anyone uninvited.
  post("/clan/reject", Json::object({{"clan_id", clan}}), dana);
  EXPECT_EQ(post("/player/load", Json::object(), dana)["data"]["events"].size(), 0u);
  EXPECT_FALSE(join(dana, clan, "INVITATION")["status"].toBool());
}

TEST_F(ClanTest, RolesDecideWhoMayDoWhat) {
  const auto clan = found(amal);
  for (const auto& who : {badr, dana, eyad}) join(who, clan);
  EXPECT_EQ(about(amal, "/clan/membership/upgrade", badr)["data"]["new_role"], "ADMIN");
  EXPECT_EQ(told(topic("clan", clan), Event::CLAN_USER_PROMOTE)["data"]["clan_member"]["role"], "ADMIN");
  struct Case {
    int64_t who;
    const char* path;
    int64_t whom;
  };
  // A plain member can't kick, an admin can neither kick the owner nor change roles, not even his
  // own, and the owner can neither kick nor demote himself. That way a clan keeps its owner until
  // he leaves.
  for (const auto& [who, path, whom] :
       {Case{dana, "/clan/kick", eyad}, Case{badr, "/clan/kick", amal}, Case{amal, "/clan/kick", amal},
        Case{badr, "/clan/membership/upgrade", dana}, Case{badr, "/clan/membership/downgrade", badr},
        Case{amal, "/clan/membership/downgrade", amal}})
    EXPECT_FALSE(about(who, path, whom)["status"].toBool()) << path;
  EXPECT_FALSE(post("/clan/edit", form("Mine", true), badr)["status"].toBool());
  const auto stranger = Json::object({{"invitee_ids", "[" + std::to_string(newcomer("f")) + "]"}});
  EXPECT_FALSE(post("/clan/invitation", stranger, dana)["status"].toBool());
  EXPECT_TRUE(post("/clan/invitation", stranger, badr)["status"].toBool());
  EXPECT_FALSE(post("/clan/create_advertise", Json::object({{"category_id", 1}}), dana)["status"].toBool());

  // Kicking someone who is already gone still succeeds, so a leader may send it again.
  for (int repeated = 0; repeated < 2; ++repeated)
    EXPECT_TRUE(about(badr, "/clan/kick", dana)["status"].toBool());
  EXPECT_EQ(told(topic("player", dana), Event::CLAN_KICK)["data"]["clan_member"]["player"]["id"], dana);
  // Even if dana missed the live event, her next load shows that she has no clan and who removed
  // her.
  const auto load = post("/player/load", Json::object(), dana)["data"];
  EXPECT_TRUE(load["player"]["clan"].empty());
  EXPECT_EQ(load["events"][0]["data"]["kicker"]["id"], badr);
  about(amal, "/clan/membership/downgrade", badr);
  EXPECT_EQ(post("/player/load", Json::object(), badr)["data"]["clan_member"]["role"], "MEMBER");
  EXPECT_EQ(clanOf(amal)["clan"]["members"].size(), 3u);
}

TEST_F(ClanTest, TheBestTakesOverFromAnOwnerWhoLeavesAndTheLastOneEndsTheClan) {
  const auto clan = found(amal);
  for (const auto& who : {badr, dana, eyad}) join(who, clan);
  about(amal, "/clan/membership/upgrade", badr);
  change(dana, [](Player& player) { player.score = 900; });
  change(eyad, [](Player& player) { player.score = 400; });
  // As the only admin, badr comes first. Among the plain members left after him the score decides:
  // dana with 900 before eyad with 400. Each one who leaves is the owner that the round before has
  // made.
  for (const auto& [who, heir] : {std::pair(amal, badr), std::pair(badr, dana), std::pair(dana, eyad)}) {
    EXPECT_TRUE(post("/clan/leave", Json::object(), who)["status"].toBool());
    const auto event = told(topic("clan", clan), Event::CLAN_USER_PROMOTE)["data"]["clan_member"];
    EXPECT_EQ(event["player"]["id"], heir);
    EXPECT_EQ(event["role"], "OWNER");
    EXPECT_EQ(clanOf(heir)["clan"]["owner_id"], heir);
  }
  post("/clan/leave", Json::object(), eyad);
  EXPECT_FALSE(join(amal, clan)["status"].toBool());
  EXPECT_FALSE(post("/clan/fetch", Json::object({{"clan_id", clan}}), amal)["status"].toBool());
  EXPECT_EQ(post("/clan/search", Json::object({{"query", ""}}), amal)["data"]["clans"].size(), 0u);
}

TEST_F(ClanTest, DonationsBuyTicketsUpToADaysLimit) {
  const auto clan = found(amal);
  join(badr, clan);
  // Experience starts at nothing, so that the rise to level 7 comes from the donation alone.
  change(badr, [](Player& player) { player.xp = 0; });
  auto give = [&](int coins, const char* tap) {
    return post("/clan/donate", Json::object({{"amount", coins}, {"request_id", tap}}), badr);
  };
  for (int repeated = 0; repeated < 2; ++repeated) {
    const auto told = give(450, "first")["data"];
    // 450 of the 3000 coins are given away, which leaves 2550, and the new level adds 50. The
    // repeat with the same id changes none of it.
    EXPECT_EQ(told["player_coins"], 2550 + 50) << "with what the new level brings";
    EXPECT_EQ(told["allowed_play_times"], 9);
    EXPECT_EQ(told["clan_coins"], 450);
    EXPECT_EQ(told["player_daily_donation"], 450);
    EXPECT_EQ(told["level"], 7) << "ninety points of experience";
  }
  EXPECT_EQ(told(topic("clan", clan), Event::CLAN_USER_DONATE)["data"]["amount"], 450);
  // 450 coins are given already, so 100 more would make 550 and pass the day's limit of 500. The
  // 50 given next reach it exactly.
  for (int wrong : {100, 30, 0, -50, 2'000'000'000})
    EXPECT_FALSE(give(wrong, "wrong")["status"].toBool()) << wrong;
  EXPECT_TRUE(give(50, "second")["status"].toBool());
  // The limit starts afresh on the next day, so a full 500 fits again. Both days together make the
  // 1000 in the statistics.
  Clock::advance(86400);
  EXPECT_EQ(give(500, "next day")["data"]["player_daily_donation"], 500);
  const auto statistic =
      post("/clan/statistics", Json::object({{"clan_id", clan}}), dana)["data"]["statistic"];
  EXPECT_EQ(statistic["max_donation"], 1000);
  EXPECT_EQ(statistic["best_donator"]["id"], badr);
}

TEST_F(ClanTest, LeadersAdvertiseInWhateverLanguageTheyPlayByNow) {
  found(amal);
  // The language changes only after the clan was founded, and a category offered in Persian is
  // accepted all the same.
  language = "fa";
  const auto category = world.questions.offered(Edition::Persian)[0];
  const auto placed = post("/clan/create_advertise", Json::object({{"category_id", category}}), amal);
  EXPECT_EQ(placed["data"]["advertise"]["category_id"], category);
}

TEST_F(ClanTest, AdvertsRunForADayUnderOneCategoryEach) {
  found(amal);
  const auto offered = world.questions.offered(Edition::English);
  auto place = [&](size_t category, const std::string& tap) {
    return post("/clan/create_advertise",
                Json::object({{"category_id", offered[category]}, {"request_id", tap}}), amal);
  };
  auto board = [&] {
    return post("/clan/fetch_advertises_for_user", Json::object(), badr)["data"]["advertise"];
  };
  for (int repeated = 0; repeated < 2; ++repeated)
    EXPECT_EQ(place(0, "a")["data"]["advertise"]["category_id"], offered[0]);
  // A different id makes this a second advert under the same category, which is refused while the
  // first one runs.
  EXPECT_FALSE(place(0, "again")["status"].toBool());
  place(1, "b");
  place(2, "c");
  EXPECT_FALSE(place(3, "d")["status"].toBool()) << "enough at a time";
  ASSERT_EQ(board().size(), 3u);
  EXPECT_EQ(board()[0]["clan"]["title"], "Owls");
  Clock::advance(86400);
  EXPECT_EQ(board().size(), 0u);
  EXPECT_TRUE(place(3, "e")["status"].toBool());
  // The id "a" belongs to an advert that has run out, so it places a new one. Together with the
  // one just placed under "e" that makes two.
  place(0, "a");
  EXPECT_EQ(board().size(), 2u) << "the first one has run out";
}
