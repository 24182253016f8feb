/*
 * Proves that an address is the player's and pays for proved contacts. writeConfirmationLetter
 * puts a signed proof into a link, and confirmEmail makes the same proof again from the stored
 * address and compares them. A link therefore stops working once the player has another address.
 */
#include "server/accounts/contacts.h"

#include "server/net/signature.h"

namespace velmora::server {

int rewardContact(World& world, Player& player, const char* kind, const std::string& contact, int coins) {
  // The row decides about the coins: if it clashes with one that is there, nothing is inserted and
  // nothing paid.
  if (!world.run("INSERT OR IGNORE INTO rewarded_contacts VALUES (?, ?, ?)", {player.id, kind, contact}))
    return 0;
  player.coins += coins;
  return coins;
}

int emailReward(World& world, const Player& player) {
  const auto paid =
      world.row("SELECT 1 FROM rewarded_contacts WHERE player = ? AND kind = 'email'", {player.id});
  return paid.isNull() ? kEmailReward : 0;
}

void writeConfirmationLetter(World& world, const Player& player) {
  static constexpr Phrase kText{
      "افتح هذا الرابط لتأكيد بريدك: ", "برای تأیید ایمیلتان این لینک را باز کنید: ",
      "Open this link to confirm your e-mail address: "};
  world.outbox.write(player.email, kText.in(player.edition) + world.pages + "email.html?lang=" +
                                       nameOf(player.edition) + "&player=" + std::to_string(player.id) +
                                       "&proof=" + world.tokens.email(player.id, player.email));
}

Json confirmEmail(Call& call) {
  static constexpr Phrase kOldLink{"لم يعد هذا الرابط صالحا.", "این لینک دیگر معتبر نیست.",
                                   "This link is no longer valid."};
  auto& player = call.world.player(call.id("player"));
  if (player.email.empty() || !same(call.text("proof"), call.world.tokens.email(player.id, player.email)))
    throw Refusal(kOldLink);
  player.emailConfirmed = true;
  // Opening the link a second time confirms again but reports a reward of 0.
  return Json::object({{"reward", rewardContact(call.world, player, "email", player.email, kEmailReward)}});
}

}  // namespace velmora::server
