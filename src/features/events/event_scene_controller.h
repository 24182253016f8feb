#pragma once
#include <memory>
#include <vector>

#include "features/events/event_scene_view.h"
#include "features/events/event_states.h"
#include "features/events/game_event_items.h"
#include "features/events/marketing_event_model.h"
#include "net/message_pipe.h"

namespace velmora {

// The inbox of the signed-in player: requests that wait for an answer, news of games that have ended, and
// what the game's makers tell. It lives on the main screen and listens while that is open; what comes
// meanwhile is held. Its events outlive the main screen, but not the player.
class EventSceneController : public Component, public IEventScene {
 public:
  Ref<EventSceneView> eventSceneView;
  Ref<Node> requestsCell, newsCell, marketingCell;  // templates
  Ref<Node> minimalNotificationBadge;               // on the main screen

  void Init();
  void SetListeners();
  void Open_OnClick() { UpdateState(false, true); }
  void Close() { currentState_->Close(); }

  void HandleEvent(const Json& pendingEvents);  // that came with the player's data
  void UpdateState(bool afterLoad, bool openedByPlayer);

  void RemoveEvent(const EventModel& event) override;

  int GetTotalExistingEventsCount() const;
  EventTabBadges& NoEventState() const { return *noEventState_; }
  EventTabBadges& SeparateState() const { return *separateState_; }
  EventTabBadges& AggregateState() const { return *aggregateState_; }

  void created() override { Init(); }
  void enabled() override;
  void update() override;
  void disabled() override;
  void destroyed() override;
  static void describe(Describe& t);

 private:
  void ChooseState();
  Routine listenSoon();
  void handlePendingEvent(const Json& event);
  template <class Request>
  void OnRequest(const Json& event);
  void OnFriendRequest(const Json& event);
  template <class Item>
  void OnGameEvent(const Json& event);
  void ReportSeenNews();
  void OnMarketingEvent(const Json& event);
  void LoadStoredMarketingEvents();
  template <class Events, class Condition>
  void RemoveThose(Events& events, const char* tab, Condition areGone);
  Node& AddCell(const char* tab, Node& cellTemplate, const EventModel& event);
  void AddRequestCell(RequestEventModel& request);
  void AddNewsCell(const GameEventItem& item);
  void AddMarketingCell(const std::shared_ptr<MarketingEventModel>& event);

  std::unique_ptr<EventTabBadges> noEventState_, aggregateState_, separateState_;
  EventTabBadges* currentState_ = nullptr;
  bool isLoadingEvents_ = false;
  bool isDue_ = false;  // it opens once the player is here and waits for nothing
};

}  // namespace velmora
