#pragma once
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "core/json.h"

// What the server can extend while the game is out: avatar parts, rewards, shop packages, boosters and the
// reasons for which a question is reported. Each catalogue is a JSON object with the names used here.
namespace velmora {

// One record whose `fields` names its members as its JSON does. What the object lacks stays 0 or empty.
template <class Record>
Record readRecord(const Json& json) {
  Record record;
  record.fields([&](const char* name, auto& value) {
    using Value = std::remove_cvref_t<decltype(value)>;
    if constexpr (std::is_same_v<Value, int>)
      value = json[name].toInt(0);
    else if constexpr (std::is_same_v<Value, double>)
      value = json[name].toDouble(0);
    else if constexpr (std::is_same_v<Value, bool>)
      value = json[name].toBool(false);
    else
      value = json[name].toText("");
  });
  return record;
}

template <class Record>
Json writeRecord(Record record) {
  Json json = Json::object();
  record.fields([&](const char* name, const auto& value) { json.set(name, value); });
  return json;
}

struct AvatarComponentModel {
  int id = 0;  // unique over all five kinds
  std::string type;
  int price = 0;  // in coins, 0 once it is owned
  std::string url;
  int priority = 0;
  int level = 0;  // from which on players may buy it
  bool isLocal = false, isPurchased = false, isActive = false;
  double percentage = 0;  // off its price

  template <class Visit>
  void fields(const Visit& field) {
    field("id", id), field("type", type), field("price", price), field("url", url);
    field("priority", priority), field("level", level), field("isLocal", isLocal);
    field("isPurchased", isPurchased), field("isActive", isActive), field("percentage", percentage);
  }
};

struct RewardComponentModel {
  static constexpr auto file = "RewardDataModel", list = "new_rewards";
  int id = 0;
  std::string type, image_url;
  int priority = 0;
  std::string status;
  bool isLocal = false;

  template <class Visit>
  void fields(const Visit& field) {
    field("id", id), field("type", type), field("image_url", image_url);
    field("priority", priority), field("status", status), field("isLocal", isLocal);
  }
};

struct BoosterComponentModel {
  static constexpr auto file = "BoosterDataModel", list = "new_boosters";
  std::string id, title, description;
  int price = 0, priority = 0;
  double multiply = 0;
  std::string image_url, uId;
  int duration = 0, level = 0;
  std::string status;
  bool isLocal = false;

  template <class Visit>
  void fields(const Visit& field) {
    field("id", id), field("title", title), field("description", description), field("price", price);
    field("priority", priority), field("multiply", multiply), field("image_url", image_url);
    field("uId", uId), field("duration", duration), field("level", level), field("status", status);
    field("isLocal", isLocal);
  }
};

struct ShopPackageComponentModel {
  static constexpr auto file = "ShopPackageDataModel", list = "new_packages";
  std::string id, name;
  double price = 0;
  int coin = 0, gem = 0, heart = 0;
  bool one_time = false;
  std::string package_type;  // "COIN", "HEART"
  int priority = 0, sale_percentage = 0;
  std::string description, UID, platform, image_url, status;
  bool isLocal = false;

  template <class Visit>
  void fields(const Visit& field) {
    field("id", id), field("name", name), field("price", price), field("coin", coin);
    field("gem", gem), field("heart", heart), field("one_time", one_time);
    field("package_type", package_type), field("priority", priority);
    field("sale_percentage", sale_percentage), field("description", description), field("UID", UID);
    field("platform", platform), field("image_url", image_url), field("status", status);
    field("isLocal", isLocal);
  }
};

struct ReasonComponentModel {
  static constexpr auto file = "ReasonDataModel", list = "new_reasons";
  int id = 0;
  std::string text;    // "$$category" stands for the title of the question's category
  std::string status;  // players choose among the "ACTIVE" ones
  std::string title;
  int position = 0;
  bool force = false;

  template <class Visit>
  void fields(const Visit& field) {
    field("id", id), field("text", text), field("status", status), field("title", title);
    field("position", position), field("force", force);
  }
};

// The parts of which avatars are made. Lists in the shop hold the same entries, so that a sale or a purchase
// is seen everywhere at once.
struct AvatarDataModel {
  static constexpr auto file = "AvatarDataModel";
  using Entries = std::vector<std::shared_ptr<AvatarComponentModel>>;
  Entries hairs, specials, eyes, mouths, faces;

  explicit AvatarDataModel(const Json& json = {});
  Json json() const;

  void Merge(const AvatarDataModel& delivered);
  Entries GetAllComponents() const;
  std::shared_ptr<AvatarComponentModel> GetAvatarComponent(int id) const;  // none when there is no such part
  std::vector<std::string> GetAllUrls() const;
};

// Each delivered entry takes the place of all stored ones with its id, at the end of the list.
template <class Entry>
void UpdateData(const std::vector<Entry>& delivered, std::vector<Entry>& stored) {
  const auto id = [](const Entry& entry) {
    if constexpr (requires { entry->id; })
      return entry->id;
    else
      return entry.id;
  };
  for (const Entry& entry : delivered) {
    std::erase_if(stored, [&](const Entry& other) { return id(other) == id(entry); });
    stored.push_back(entry);
  }
}

}  // namespace velmora
