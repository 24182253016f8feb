#include "core/cipher/random_text.h"
#include "server/call.h"
#include "server/shop/packages.h"

// The store of a phone, which a desktop lacks: products with their prices, and purchases that stay open until
// the game confirms them. It knows devices, not players, and takes no money.
namespace velmora::server {

namespace {

constexpr Phrase kNotForSale{"4", "4", "4"};  // the stores' number for it: games say it in words

std::string account(const Call& call) { return call.text("UDID"); }

Json products(Call& call) {
  Json list = Json::array();
  for (const Package& one : packages(call.world))
    if (one.forMoney())
      list.add(Json::object({{"id", one.product},
                             {"title", one.title.in(call.edition)},
                             {"price", priceText(one, call.edition)}}));
  return Json::object({{"products", list}});
}

Json openPurchases(Call& call) {
  constexpr const char* kOpen =
      "SELECT product, token FROM store_purchases WHERE account = ? AND open ORDER BY at";
  return Json::object({{"purchases", Json::array(call.world.rows(kOpen, {account(call)}))}});
}

// Who has paid for it and not got it yet doesn't pay again.
Json sell(Call& call) {
  const std::string product = call.text("product");
  const auto all = packages(call.world);
  if (!findProduct(all, product)) throw Refusal(kNotForSale);
  constexpr const char* kOpen =
      "SELECT product, token FROM store_purchases WHERE account = ? AND product = ? AND open";
  if (const Json open = call.world.row(kOpen, {account(call), product}); !open.isNull()) return open;
  const std::string number = randomText(24, "abcdefghijklmnopqrstuvwxyz0123456789");
  const std::string token = call.world.storeKey.signedText(number + "." + product);
  call.world.run("INSERT INTO store_purchases VALUES (?, ?, ?, 1, ?)",
                 {token, account(call), product, now()});
  return Json::object({{"product", product}, {"token", token}});
}

Json confirm(Call& call) {
  call.world.run("UPDATE store_purchases SET open = 0 WHERE token = ? AND account = ?",
                 {call.text("token"), account(call)});
  return {};
}

}  // namespace

std::vector<Route> phoneStoreRoutes() {
  return {{"/phone_store/products", products, true},
          {"/phone_store/purchases", openPurchases, true},
          {"/phone_store/pay", sell, true},
          {"/phone_store/confirm", confirm, true}};
}

}  // namespace velmora::server
