#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/json.h"
#include "engine/action.h"

// The phone's store, which takes the player's money. A desktop has none: the game server keeps its products
// and prices, and what was paid for and not confirmed yet; here is its payment sheet. Answers come in later
// frames, on the main thread.
namespace velmora::PhoneStore {

struct Product {
  std::string id, title, price;
};
struct Purchase {
  std::string product, token;   // the store has signed the token
  std::string receipt() const;  // as the engine of a phone hands it on: the token, wrapped several times
};

// What went wrong, as the stores number it.
enum class Fault {
  Unknown = -1000,
  NoAnswer = -1001,
  FalseSignature = -1003,
  Cancelled = 1,
  NotAvailable = 3,
  NotForSale = 4,
  UnknownGame = 5,  // or this version of it
  Declined = 6,
  BoughtBefore = 7,
};
using Failed = Callback<Fault>;

void products(Callback<const std::vector<Product>&> found, Failed failed);
// Opens the payment sheet.
void buy(const Product& product, Callback<const Purchase&> paid, Failed failed);
// Paid for and not confirmed, the oldest first. They come back after a restart, too.
void openPurchases(Callback<const std::vector<Purchase>&> found, Failed failed);
void confirm(const std::string& token, Action done, Failed failed);

// Asks the store behind it. Set at start-up.
using Answer = Callback<const Json&>;
using Fields = std::vector<std::pair<std::string, std::string>>;
inline std::function<void(const std::string& path, const Fields& fields, Answer answered, Answer failed)> ask;

}  // namespace velmora::PhoneStore
