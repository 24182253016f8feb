#pragma once
#include <string>
#include <string_view>

#include "engine/node.h"

namespace velmora {

class EventSceneController;
class EventSceneView;

// How the inbox behaves, and which of its tabs hold something that the player has not looked at. The latter
// outlives the main screen.
class EventTabBadges {
 public:
  EventTabBadges(EventSceneController& controller, EventSceneView* view)
      : controller_(controller), view_(view) {}
  virtual ~EventTabBadges() = default;

  void Close();
  // Whether the inbox opens now: because the player wants it, after a load of the player, or else for a live
  // event.
  virtual bool ShouldOpen(bool afterLoad, bool openedByPlayer) = 0;
  virtual void UpdateBadge() { showBadge(false); }  // the one on the main screen
  virtual void Open() {}

  // By whether there are events, and by the preference "minimalNotife".
  EventTabBadges& SelectState() const;
  static std::string FirstUnseenTab();  // empty when all are seen
  static void SetTabSeen(std::string_view tab, bool seen);

 protected:
  void showBadge(bool on);

  EventSceneController& controller_;
  EventSceneView* view_;
};

// Without events there is nothing to open.
class EventSceneNoEventState : public EventTabBadges {
 public:
  using EventTabBadges::EventTabBadges;
  bool ShouldOpen(bool afterLoad, bool openedByPlayer) override;
};

// Each live event opens the inbox on the spot.
class EventSceneSeparateState : public EventTabBadges {
 public:
  using EventTabBadges::EventTabBadges;
  bool ShouldOpen(bool afterLoad, bool openedByPlayer) override;
  void Open() override;
};

// Live events only light the badge on the main screen.
class EventSceneAggregateState : public EventTabBadges {
 public:
  using EventTabBadges::EventTabBadges;
  bool ShouldOpen(bool afterLoad, bool openedByPlayer) override;
  void UpdateBadge() override;
  void Open() override;
};

}  // namespace velmora
