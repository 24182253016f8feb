#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "server/edition.h"

namespace velmora::server {

// Ids of the catalogue's parts. 1 stands for no hair and for nothing special.
struct Avatar {
  int face = 62, eye = 1, mouth = 67, hair = 1, special = 1;
  bool operator==(const Avatar&) const = default;
};

constexpr int kOnlineSeconds = 300;  // after the last request

enum class ClanRole { Admin, Member, Owner };  // stored

struct Player {
  static constexpr const char* kTable = "players";

  int64_t id = 0;
  std::string name;
  Edition edition = Edition::Arabic;
  bool bot = false;    // one of the server's own opponents
  int skill = 0;       // of such a one: right answers in a hundred
  int64_t seenAt = 0;  // when the last request came; 0 once the client has gone

  // The account. A guest has neither password nor a name of their own choice.
  bool guest = true;
  std::string password;  // hashed, as is the passing one that a recovery mail brings
  std::string passingPassword;
  int64_t passingPasswordUntil = 0;
  // Sessions know it, and are over when it has changed. It counts on from a number of the player's own: after
  // a backup was restored, another player gets the same id.
  int passwordChanges = 0;
  std::string changedBy;  // the session that did it last, which goes on
  bool nameChanged = false;
  std::string email, phone, invitationCode;
  bool emailConfirmed = false;  // by the link that was sent there; a phone number always is
  int64_t invitedBy = 0;        // whose code this player has entered
  int64_t invitedAt = 0;        // and when

  Avatar avatar;
  int coins = 500;
  int level = 1;
  int xp = 0;        // since the level began
  int formerXp = 0;  // before the last reward, of which the client may not have heard
  int score = 0;
  int lastRecord = 0;  // score of the latest game in record mode with all categories
  int hearts = 5;
  int64_t heartsAt = 0;  // the moment from which the next heart grows
  int64_t unlimitedUntil = 0;
  int booster = 0, boosterPower = 0;  // multiplies experience
  int64_t boosterUntil = 0;
  int64_t nextAdAt = 0;
  int64_t nextTurnAt = 0;        // of the lucky wheel, for free
  int videoTurns = 0;            // for videos since the last free one
  bool videoSeen = false;        // and its turn is still to come
  int entryVideos = 0;           // seen for tournaments, since
  int64_t entryVideosUntil = 0;  // they were counted anew

  int64_t clan = 0;
  ClanRole clanRole = ClanRole::Member;
  int tickets = 0;           // bought by giving the clan coins: its games that the player may still join
  bool playsForClan = true;  // in its next games
  int64_t clanSeen = 0;      // the latest entry of its feed that the player knows

  int played = 0, won = 0, tied = 0, lost = 0, perfect = 0;  // finished games; perfect: every answer right
  int correct = 0;                                           // right answers in them
  int trophies = 0;                                          // of tournaments
  std::array<int, 3> medals{};                               // gold, silver and bronze of them
  int writingScore = 0;                                      // accepted questions

  bool operator==(const Player&) const = default;
};

template <class Visit>
void fields(Player& p, Visit visit) {
  visit("name", p.name);
  visit("edition", p.edition);
  visit("bot", p.bot);
  visit("skill", p.skill);
  visit("seen_at", p.seenAt);
  visit("guest", p.guest);
  visit("password", p.password);
  visit("passing_password", p.passingPassword);
  visit("passing_password_until", p.passingPasswordUntil);
  visit("password_changes", p.passwordChanges);
  visit("changed_by", p.changedBy);
  visit("name_changed", p.nameChanged);
  visit("email", p.email);
  visit("email_confirmed", p.emailConfirmed);
  visit("phone", p.phone);
  visit("invitation_code", p.invitationCode);
  visit("invited_by", p.invitedBy);
  visit("invited_at", p.invitedAt);
  visit("face", p.avatar.face);
  visit("eye", p.avatar.eye);
  visit("mouth", p.avatar.mouth);
  visit("hair", p.avatar.hair);
  visit("special", p.avatar.special);
  visit("coins", p.coins);
  visit("level", p.level);
  visit("xp", p.xp);
  visit("former_xp", p.formerXp);
  visit("score", p.score);
  visit("last_record", p.lastRecord);
  visit("hearts", p.hearts);
  visit("hearts_at", p.heartsAt);
  visit("unlimited_until", p.unlimitedUntil);
  visit("booster", p.booster);
  visit("booster_power", p.boosterPower);
  visit("booster_until", p.boosterUntil);
  visit("next_ad_at", p.nextAdAt);
  visit("next_turn_at", p.nextTurnAt);
  visit("video_turns", p.videoTurns);
  visit("video_seen", p.videoSeen);
  visit("entry_videos", p.entryVideos);
  visit("entry_videos_until", p.entryVideosUntil);
  visit("clan", p.clan);
  visit("clan_role", p.clanRole);
  visit("tickets", p.tickets);
  visit("plays_for_clan", p.playsForClan);
  visit("clan_seen", p.clanSeen);
  visit("played", p.played);
  visit("won", p.won);
  visit("tied", p.tied);
  visit("lost", p.lost);
  visit("perfect", p.perfect);
  visit("correct", p.correct);
  visit("trophies", p.trophies);
  visit("gold", p.medals[0]);
  visit("silver", p.medals[1]);
  visit("bronze", p.medals[2]);
  visit("writing_score", p.writingScore);
}

}  // namespace velmora::server
