#pragma once
#include <memory>
#include <string>

#include "engine/action.h"
#include "engine/drawing/textures.h"
#include "engine/node.h"

// The ad network. A desktop has none, so the game shows adverts of its own. Every event comes on the main
// thread, after the call that leads to it.
namespace velmora {

namespace AdNetwork {

void initialize(Action done);  // no ad loads before

// What becomes of the ads. Tests change it.
struct Script {
  bool answers = true;  // initialize() calls back
  bool fills = true;    // there are ads
  float loadSeconds = 0.5;
  std::string showError;  // why none can be shown; empty when they can
};
inline Script script;

}  // namespace AdNetwork

// One advert that fills the screen: loaded once, shown once. A rewarded one can be closed at any time, but
// pays only after its countdown; an interstitial can be closed when its countdown is over.
class FullScreenAd : public Object {
 public:
  enum class Kind { Rewarded, Interstitial };
  FullScreenAd(Kind kind, std::string unitId) : kind(kind), unitId(std::move(unitId)) {}

  const Kind kind;
  const std::string unitId;

  void load();
  bool loaded() const { return loaded_; }
  void show();

  Action opening, closed, leavingApp;
  Callback<double> earnedReward;  // before `closed`
  Callback<const std::string&> failedToLoad, failedToShow;

 private:
  friend class AdDesk;
  bool loaded_ = false;
};

// An advert in parts, which a screen of the game lays out itself.
struct NativeAd {
  TextureRef icon, choicesLogo;
  std::string headline, body, callToAction;
  std::string address;

  void follow() const;  // out of the game, to what it advertises

  // One of the two is called, once.
  static void load(const std::string& unitId, Callback<std::shared_ptr<const NativeAd>> loaded,
                   Callback<const std::string&> failed);
};

}  // namespace velmora
