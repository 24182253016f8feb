#pragma once
#include <deque>
#include <set>

#include "features/clangame/clan_game_finished_popup.h"

namespace velmora {

class MainScene;

// Tells the player how the games of their clan have ended, one after the other, and only on the main screen:
// whoever is playing isn't disturbed. The server tells each with every load until the player has taken what
// it brings.
class ClanRewards : public Component {
 public:
  Ref<MainScene> mainScene;
  Ref<Node> clanGameFinishedPopup;  // template

  void started() override;
  void enabled() override;
  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void HandleClanRewardEvent(const Json& event);
  void OnClaimed(int64_t game);
  bool isKnown(int64_t game) const;

  std::deque<ClanGameRewards> waiting_;  // with the one that is shown, as the first
  bool isShown_ = false;
  Ref<ClanGameFinishedPopup> popup_;
  std::set<int64_t> claimed_;  // a load that has begun before may still tell them
  std::set<int64_t> left_;     // for later: until the player does something else, or asks for news
};

}  // namespace velmora
