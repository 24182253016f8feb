/*
 * Lets a player enter a friend's invitation code a single time and gives coins to both.
 * rewardBoth() makes all its checks before it changes anything, so a Refusal leaves both players
 * as they were. acceptInvitation() runs it through once() and adds the new balance to the answer.
 */
#include "core/text/text.h"
#include "server/accounts/phone_codes.h"
#include "server/call.h"
#include "server/client_config.h"
#include "server/inbox.h"
#include "server/repetition.h"
#include "server/scores.h"

// A new player names who has brought them by that player's invitation code, and both get coins.
namespace velmora::server {

namespace {

constexpr Phrase kNoSuchCode{"لا يوجد لاعب بهذا الرمز. تأكد منه وحاول مرة أخرى.",
                             "بازیکنی با این کد پیدا نشد. کد را دوباره نگاه کنید.",
                             "No player has this code. Please check it and try again."};
constexpr Phrase kOwnCode{"هذا رمزك أنت! أدخل رمز صديقك.", "این کد خودتان است! کد دوستتان را وارد کنید.",
                          "That's your own code! Enter a friend's."};
constexpr Phrase kInvited{"لقد أدخلت رمز صديق من قبل.",
                          "قبلا کد یک دوست را وارد کرده‌اید.",
                          "You've already entered a friend's code."};

constexpr Phrase kEnoughToday{"دعا صديقك لاعبين كثيرين اليوم. أدخل رمزه غدا.",
                              "دوستتان امروز بازیکنان زیادی را دعوت کرده است. کدش را فردا وارد کنید.",
                              "Your friend has invited many players today. Enter the code tomorrow."};

// Both of these go to the inviter, in the language of the inviter's edition and not of whoever
// entered the code.
constexpr Phrase kThanks{"شكرا على الدعوة!", "ممنون از دعوتتان!", "Thanks for inviting!"};
constexpr Phrase kCame{"أدخل أحد أصدقائك رمز دعوتك.", "یکی از دوستانتان کد دعوت شما را وارد کرد.",
                       "A friend of yours entered your invitation code."};

// Nobody has more new friends a day, but anybody can be as many new guests as they like.
void mustBeFew(World& world, const Player& inviter) {
  constexpr int kADay = 5;
  constexpr const char* kToday =
      "SELECT COUNT(*) AS players FROM players WHERE invited_by AND invited_by = ? AND invited_at >= ?";
  // Counts the players who have named this inviter since midnight. With four the next one still
  // passes, with five they are refused until the day is over.
  if (world.row(kToday, {inviter.id, midnight()})["players"].toInt() >= kADay) throw Refusal(kEnoughToday);
}

Json rewardBoth(Call& call) {
  auto& me = call.me();
  if (me.invitedBy) throw Refusal(kInvited);
  // The code may be typed with blanks around it or with Persian or Arabic digits, so it is made
  // plain before the search.
  auto* friend_ =
      call.world.findPlayer("invitation_code", plainDigits(trimmed(call.text("invitation_code"))));
  if (!friend_) throw Refusal(kNoSuchCode);
  if (friend_->id == me.id) throw Refusal(kOwnCode);
  // The limit belongs to the inviter, so it can only be checked once the code has led to somebody.
  mustBeFew(call.world, *friend_);
  // This is what the first check looks at: from now on no other code is accepted from this player.
  me.invitedBy = friend_->id;
  me.invitedAt = now();
  me.coins += kInviteReward;
  friend_->coins += kInviteReward;
  tellOfCoins(call.world, *friend_, kThanks, kCame.in(friend_->edition), kInviteReward);
  return Json::object({{"added_coin", kInviteReward}});
}

Json acceptInvitation(Call& call) {
  // The balance is read after once() has returned, so it already includes the reward.
  return once(call, tap(call), rewardBoth).set("new_coin", call.me().coins);
}

}  // namespace

std::vector<Route> invitationRoutes() { return {{"/player/invitation/accept", acceptInvitation}}; }

}  // namespace velmora::server
