/*
 * Asks the store through ask, a function set elsewhere, and turns its JSON replies into products
 * and purchases. Buying takes a detour: buy opens a payment sheet, which asks "pay" when its
 * button is pressed and then hands the outcome to one of the caller's two callbacks. Tokens are
 * checked against the storeKey setting before a purchase is passed on, both in the sheet and in
 * openPurchases. Refusals all go through refused, which makes a Fault of the reply.
 */
#include "platform/phone_store.h"

#include "core/cipher/signed_text.h"
#include "core/settings.h"
#include "engine/controls/button.h"
#include "engine/describe.h"
#include "engine/label.h"
#include "platform/system_window.h"

namespace velmora {

namespace {

using PhoneStore::Failed;
using PhoneStore::Fault;
using PhoneStore::Product;
using PhoneStore::Purchase;

Purchase purchaseIn(const Json& json) { return {json["product"].toText(""), json["token"].toText("")}; }

// readSigned gives the signed text back, and an empty one counts as a refusal.
bool isGenuine(const Purchase& purchase) {
  return !readSigned(purchase.token, Settings::text("storeKey")).empty();
}

// A refusal is one of the stores' numbers.
PhoneStore::Answer refused(const Failed& failed) {
  return [failed = failed.pinned()](const Json& reply) {
    constexpr int kUnknown = static_cast<int>(Fault::Unknown);
    // A reply without a status becomes NoAnswer. Otherwise the number in message is cast as it is:
    // 6 gives Declined, and a number that the enum doesn't list is passed on unchanged.
    failed(reply["status"].empty() ? Fault::NoAnswer : static_cast<Fault>(reply["message"].toInt(kUnknown)));
  };
}

}  // namespace

// What is bought, its price, pay or leave.
class PaymentSheet : public SystemWindow {
 public:
  Ref<Label> product, price;
  Ref<Button> payButton;

  void show(const Product& shown, Callback<const Purchase&> paid, Failed failed) {
    id_ = shown.id;
    product->setText(shown.title);
    price->setText(shown.price);
    paid_ = paid.pinned();
    failed_ = failed.pinned();
  }

  void Pay() {
    // One payment for each sheet: paying_ is set before the store is asked and never cleared, so a
    // second press does nothing.
    if (paying_) return;
    paying_ = true;
    payButton->setInteractable(false);
    PhoneStore::ask("pay", {{"product", id_}}, {this, &PaymentSheet::take},
                    refused({this, &PaymentSheet::end}));
  }
  // During a payment the sheet stays, because the answer still has to reach take or end. The back
  // key comes through here too.
  void Close() override {
    if (!paying_) end(Fault::Cancelled);
  }

  static void describe(Describe& t) {
    t.members<&PaymentSheet::product, &PaymentSheet::price, &PaymentSheet::payButton>()
        .handlers<&PaymentSheet::Pay, &PaymentSheet::Close>();
  }

 private:
  void take(const Json& reply) {
    const Purchase purchase = purchaseIn(reply["data"]);
    if (!isGenuine(purchase)) return end(Fault::FalseSignature);
    SystemWindow::Close();
    // The callback is taken out of its member before it runs, so it can't be called a second time;
    // end does the same with failed_.
    std::exchange(paid_, {})(purchase);
  }
  void end(Fault fault) {
    SystemWindow::Close();
    std::exchange(failed_, {})(fault);
  }

  std::string id_;
  bool paying_ = false;
  Callback<const Purchase&> paid_;
  Failed failed_;
};

static const Registered<PaymentSheet> type("PaymentSheet");

std::string Purchase::receipt() const {
  // Built from the inside out. Each dump turns an object into a text that becomes a string value
  // in the next, so its quotes are escaped once more: {"Payload":"{\"json\":\"...\"}"}.
  const std::string sold = Json::object({{"productId", product}, {"purchaseToken", token}}).dump();
  return Json::object({{"Payload", Json::object({{"json", sold}}).dump()}}).dump();
}

void PhoneStore::products(Callback<const std::vector<Product>&> found, Failed failed) {
  auto answered = [found = found.pinned()](const Json& reply) {
    std::vector<Product> all;
    for (const Json& one : reply["data"]["products"].items())
      all.push_back({one["id"].toText(), one["title"].toText(), one["price"].toText()});
    found(all);
  };
  ask("products", {}, answered, refused(failed));
}

void PhoneStore::buy(const Product& product, Callback<const Purchase&> paid, Failed failed) {
  SystemWindow::open<PaymentSheet>("payment_sheet").show(product, std::move(paid), std::move(failed));
}

void PhoneStore::openPurchases(Callback<const std::vector<Purchase>&> found, Failed failed) {
  auto answered = [found = found.pinned()](const Json& reply) {
    // A purchase that fails the check is left out without a fault, so found may get a shorter list
    // than the store sent, or an empty one.
    std::vector<Purchase> all;
    for (const Json& one : reply["data"]["purchases"].items())
      if (isGenuine(purchaseIn(one))) all.push_back(purchaseIn(one));
    found(all);
  };
  ask("purchases", {}, answered, refused(failed));
}

void PhoneStore::confirm(const std::string& token, Action done, Failed failed) {
  // Only the fact of an answer counts here; the reply itself isn't handed to done.
  ask(
      "confirm", {{"token", token}}, [done = done.pinned()] { done(); }, refused(failed));
}

}  // namespace velmora
