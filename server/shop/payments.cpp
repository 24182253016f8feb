/*
 * Shows the shop's shelves and completes purchases. Coins are taken at once when a payment is
 * opened; for money, opening only notes the payment, and the goods come later, through a store's
 * receipt or the web page. Both of these end in bring, which gives goods once for each receipt.
 * The table purchases serves as the record of receipts and as the count against an offer's stock.
 */
#include "core/cipher/base64.h"
#include "core/cipher/random_text.h"
#include "server/call.h"
#include "server/client_config.h"
#include "server/repetition.h"
#include "server/rewards.h"
#include "server/shop/packages.h"

// The shop: what it offers, and paying for it with coins, through the phone's store, or on a web page.
namespace velmora::server {

namespace {

// The stores' numbers at the clients.
constexpr int kDirect = 7, kGooglePlay = 10;

constexpr Phrase kBought{"تم الشراء", "خرید انجام شد", "Purchase complete"};
constexpr Phrase kEnjoy{"وصلك ما اشتريته. وقتا ممتعا!", "آنچه خریدید رسید. خوش بگذرد!",
                        "You've got what you bought. Have fun!"};
// Sent as the message of an ordinary answer, not thrown as a refusal.
constexpr Phrase kPaidBefore{"وصل هذا الشراء إلى لاعب آخر من قبل.",
                             "این خرید قبلا به بازیکن دیگری رسیده است.",
                             "Another player has already got this purchase."};
constexpr Phrase kOfferOver{"انتهى هذا العرض.", "این پیشنهاد تمام شده است.", "This offer is over."};
constexpr Phrase kNoReceipt{"لم يؤكد المتجر عملية الشراء.", "فروشگاه این خرید را تأیید نکرد.",
                            "The store could not confirm this purchase."};

const Phrase& shelfTitle(std::string_view type) {
  static constexpr Phrase kCoins{"العملات", "سکه", "Coins"}, kHearts{"القلوب", "قلب", "Hearts"},
      kBoosters{"معززات الخبرة", "بوستر تجربه", "XP boosters"},
      kOffers{"عروض خاصة", "پیشنهادهای ویژه", "Special offers"};
  // Any type that isn't named here gets the title of the special offers.
  return type == "coins" ? kCoins : type == "hearts" ? kHearts : type == "boosters" ? kBoosters : kOffers;
}

// Offers have their day in the id, so this counts purchases of one day's offer only.
int bought(Call& call, const Package& one) {
  constexpr const char* kCount = "SELECT COUNT(*) AS times FROM purchases WHERE player = ? AND package = ?";
  return call.world.row(kCount, {call.me().id, one.id})["times"].toInt();
}

// The end itself is already too late. Callers that allow for kGrace pass an earlier moment instead
// of changing the end.
bool hasEnded(const Package& one, int64_t at) { return one.endsAt != -1 && one.endsAt <= at; }

Json itemsOf(const Package& one) {
  // Only packages with a bonus have items. For 6000 coins and a tenth more, the final value is
  // 6600 and the discount 600.
  if (!one.bonus) return Json::array();
  return Json::array({Json::object({{"coin", Json::object({{"final_value", one.goods.coins},
                                                           {"discount_type", "NUMERICAL"},
                                                           {"discount", one.bonus}})}})});
}

// With a bonus the title is the regular amount, as the extra coins are told in the items. What is
// paid in coins has a null identifier.
Json view(Call& call, const Package& one) {
  return Json::object({{"id", one.id},
                       {"sequence_id", one.goods.booster},
                       {"package_identifier", one.forMoney() ? Json(one.product) : Json()},
                       {"package_type", one.type},
                       {"title", (one.bonus ? one.regular : one.title).in(call.edition)},
                       {"items", itemsOf(one)},
                       {"image_url", one.picture},
                       {"price", one.price},
                       {"payable_price", one.payable},
                       {"price_type", one.forMoney() ? "CASH" : "COIN"},
                       {"discount", one.discount},
                       {"discount_type", one.discount ? "PERCENTAGE" : ""},
                       {"stock_per_user", one.stock},
                       {"usage_count", bought(call, one)},
                       {"end_time_ts", one.endsAt}});
}

Json shelves(Call& call) {
  Json all = Json::array();
  std::string type;
  for (const Package& one : packages(call.world)) {
    if (hasEnded(one, now())) continue;
    // Opens a shelf whenever the type differs from that of the package before, the first one
    // included. Only neighbours share a shelf, so the order of the list decides how many there
    // are.
    if (std::exchange(type, one.type) != one.type)
      all.add(Json::object({{type, Json::object({{"title", shelfTitle(type).in(call.edition)},
                                                 {"packages", Json::array()}})}}));
    all.at(all.size() - 1).at(type).at("packages").add(view(call, one));
  }
  return Json::object({{"result", all}});
}

// All that the player has now, and what they read about it.
Json totals(const Player& me, const Phrase& message, Edition edition) {
  auto told = Json::object(
      {{"message", Json::object({{"title", kBought.in(edition)}, {"message", message.in(edition)}})},
       {"coins", me.coins},
       {"hearts", me.hearts}});
  // What has run out is left out of the answer, rather than sent with a past time.
  if (me.unlimitedUntil > now()) told.set("unlimited_games", me.unlimitedUntil);
  if (me.boosterUntil > now())
    told.set("boosters", Json::object({{"booster_power", me.boosterPower},
                                       {"booster_id", me.booster},
                                       {"booster_expire_at", me.boosterUntil}}));
  return told;
}

// Whoever sends a receipt first gets what was paid with it, everybody later finds out what they have. A
// refusal would leave the purchase open at the store, and block all later ones.
Json bring(World& world, Player& player, const Package& one, const std::string& receipt, Edition edition) {
  const Json before = world.row("SELECT player FROM purchases WHERE receipt = ?", {receipt});
  // Whoever sends it, a known receipt gives nothing more. Its owner reads the same message as the
  // first time, another player that it has been used.
  if (!before.isNull())
    return totals(player, before["player"].toInt64() == player.id ? kEnjoy : kPaidBefore, edition);
  world.run("INSERT INTO purchases VALUES (?, ?, ?, ?)", {player.id, one.id, receipt, now()});
  give(player, one.goods);
  return totals(player, kEnjoy, edition);
}

// Returns whether the player's boosters have become one.
bool payWithCoins(Call& call, const Package& one) {
  auto& me = call.me();
  pay(me, static_cast<int>(one.payable));
  // Paid with coins, a purchase has no receipt. The row still counts against the stock.
  call.world.run("INSERT INTO purchases VALUES (?, ?, NULL, ?)", {me.id, one.id, now()});
  const bool joined = give(me, one.goods);
  // Kept under this tap, so that openPayment can answer a repeated request without charging again.
  keep(call, tap(call), joined);
  return joined;
}

Json openPayment(Call& call) {
  const std::string payment = randomText(24, "abcdefghijklmnopqrstuvwxyz0123456789");
  const auto paid = [&](bool joined) {
    return totals(call.me(), joined ? kBoostersJoined : kEnjoy, call.edition).set("payment_id", payment);
  };
  const Json before = ledTo(call, tap(call));
  // A kept false isn't null, so purchases that joined no boosters are recognised too.
  if (!before.isNull()) return paid(before.toBool());  // also when it was the last one in stock
  // Needs a name of its own, because `one` points into it.
  const auto all = packages(call.world);
  const Package* one = findPackage(all, call.text("package_id"));
  // An offer can be bought for kGrace after its end: if it ended at midnight, until one o'clock.
  if (!one || hasEnded(*one, now() - kGrace) || (one->stock != -1 && bought(call, *one) >= one->stock))
    throw Refusal(kOfferOver);
  if (!one->forMoney()) return paid(payWithCoins(call, *one));
  // Nothing is given yet. The row lets the web page find the player and the package by the payment
  // alone.
  call.world.run("INSERT INTO payments VALUES (?, ?, ?, ?)", {payment, call.me().id, one->id, now()});
  auto opened = Json::object({{"payment_id", payment}});
  if (call.id("payment_gateway") == kDirect)
    opened.set("pay_url",
               call.world.pages + "payment.html?lang=" + nameOf(call.edition) + "&payment=" + payment);
  return opened;
}

// The receipt decides what was bought, not the form: after a failure the client sends it again with its next
// purchase.
Json verify(Call& call) {
  std::string receipt = call.text("receipt");
  // Receipts of the other stores come in Base64. One that can't be decoded becomes empty.
  if (call.id("payment_gateway") != kGooglePlay) receipt = Base64::decode(receipt).value_or("");
  const std::string sold = call.world.storeKey.read(receipt);  // "purchase.product"
  const auto all = packages(call.world);
  // Splits at the first dot, so a product may contain dots itself: "a1.shop.coins" gives
  // "shop.coins". Without any dot, find returns npos, and adding 1 wraps to 0, which takes the
  // whole text. The end of an offer isn't checked, as its price may have been paid in time.
  const Package* one = findProduct(all, std::string_view(sold).substr(sold.find('.') + 1));
  if (sold.empty() || !one) throw Refusal(kNoReceipt);
  // The whole text that was read serves as the receipt, so the same purchase is recognised when it
  // comes again.
  return bring(call.world, call.me(), *one, sold, call.edition);
}

// ---- What the web page asks. It knows the payment's secret number, not the player.

struct WebPayment {
  // The player is a reference, so giving goods reaches the world's own one. The package is a copy,
  // because the list it was found in ends with webPayment.
  std::string id;
  Player& player;
  Package package;
};

WebPayment webPayment(Call& call) {
  const std::string id = call.text("payment");
  const Json row = call.world.row("SELECT player, package FROM payments WHERE id = ?", {id});
  const auto all = packages(call.world);
  const Package* one = findPackage(all, row["package"].toText(""));
  // An offer stays in the list through the day after its own. From then on its payment can be
  // neither shown nor completed.
  if (!one) throw Refusal(kOfferOver);
  return {id, call.world.player(row["player"].toInt64()), *one};
}

Json showOnPage(Call& call) {
  const auto payment = webPayment(call);
  return Json::object({{"title", payment.package.title.in(call.edition)},
                       {"price", priceText(payment.package, call.edition)}});
}

Json payOnPage(Call& call) {
  auto payment = webPayment(call);
  // The payment's id makes the receipt, so paying twice on the page gives the goods once. The
  // prefix keeps these receipts apart from the stores'.
  return bring(call.world, payment.player, payment.package, "web " + payment.id, call.edition);
}

}  // namespace

std::vector<Route> paymentRoutes() {
  return {{"/v2/payments/get_store", shelves},
          {"/v2/payments/init", openPayment},
          {"/v2/payments/verify", verify},
          {"/v2/payments/page", showOnPage, true},
          {"/v2/payments/page/pay", payOnPage, true}};
}

}  // namespace velmora::server
