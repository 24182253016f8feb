#include "features/events/event_scene_controller.h"

#include <algorithm>
#include <utility>

#include "config/players_own.h"
#include "config/server_paths.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "features/events/clan_event_items.h"
#include "features/events/marketing_cell_view.h"
#include "features/events/request_events.h"
#include "model/local_player.h"
#include "model/request.h"
#include "net/message_pipe.h"
#include "ui/loading.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/tutorial_manager.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<EventSceneController> type("EventSceneController");

// In the order of their arrival.
struct Events {
  std::vector<std::shared_ptr<RequestEventModel>> requestEvents;
  std::vector<std::shared_ptr<GameEventItem>> gameEventItems;
  std::vector<std::shared_ptr<MarketingEventModel>> marketingEvents;
};
PlayersOwn<Events> inbox;

// The same event as it is known already; none when it is new.
auto find(const auto& events, const EventModel& event) {
  const auto found = std::ranges::find_if(events, [&](const auto& known) { return *known == event; });
  return found == events.end() ? nullptr : *found;
}

std::string cellName(const EventModel& event) {
  return std::to_string(static_cast<int>(event.eventType)) + " " + std::to_string(event.eventId);
}

// A page that slides, or may come with a reply, would take the inbox along.
bool pagesChange() { return Loading::IsActive() || UiAnimations::IsStateTransitioning(); }

}  // namespace

void EventSceneController::Init() {
  EventModel::eventScene = this;
  noEventState_ = std::make_unique<EventSceneNoEventState>(*this, eventSceneView.get());
  aggregateState_ = std::make_unique<EventSceneAggregateState>(*this, eventSceneView.get());
  separateState_ = std::make_unique<EventSceneSeparateState>(*this, eventSceneView.get());
  eventSceneView->closed = {this, [](EventSceneController& inbox) { inbox.currentState_->UpdateBadge(); }};
  LoadStoredMarketingEvents();
  for (auto& tab : eventSceneView->tabs) tab->Clear();
  for (const auto& request : inbox->requestEvents) AddRequestCell(*request);
  for (const auto& event : inbox->marketingEvents) AddMarketingCell(event);
  for (const auto& item : inbox->gameEventItems) AddNewsCell(*item);
  ChooseState();
}

// Also when the player comes back: the settings may say something else now.
void EventSceneController::ChooseState() {
  currentState_ = &noEventState_->SelectState();
  currentState_->UpdateBadge();
}

void EventSceneController::LoadStoredMarketingEvents() {
  for (const auto& event : MarketingEventModel::LoadSavedEvents()) {
    if (find(inbox->marketingEvents, *event)) continue;
    inbox->marketingEvents.push_back(event);
    if (!event->isEventSeen) EventTabBadges::SetTabSeen(EventSceneView::TAB_EVENTS, false);
  }
}

// Cards leave when they expire: what their buttons lead to is over as well. Requests leave when the player
// has settled them elsewhere: to decline one then would end a friendship.
void EventSceneController::update() {
  RemoveThose(inbox->marketingEvents, EventSceneView::TAB_EVENTS, &MarketingEventModel::IsExpired);
  RemoveThose(inbox->requestEvents, EventSceneView::TAB_REQUESTS, &RequestEventModel::IsSettled);
  ReportSeenNews();
  if (!isDue_ || !SceneNavigator::IsAtMainScreen() || pagesChange()) return;
  isDue_ = false;
  if (!EventTabBadges::FirstUnseenTab().empty()) currentState_->Open();  // it may be settled by now
}

template <class Events, class Condition>
void EventSceneController::RemoveThose(Events& events, const char* tab, Condition areGone) {
  const auto leaves = [&](const auto& event) {
    const bool gone = std::invoke(areGone, *event);
    if (gone) eventSceneView->GetTab(tab).RemoveCell(cellName(*event));
    return gone;
  };
  if (!std::erase_if(events, leaves)) return;
  eventSceneView->HoldTouches();
  if (!events.empty()) return;
  EventTabBadges::SetTabSeen(tab, true);
  ChooseState();
}

void EventSceneController::destroyed() {
  if (EventModel::eventScene == this) EventModel::eventScene = nullptr;
}

// ---- Listening

void EventSceneController::enabled() {
  ChooseState();
  start(listenSoon());
}

// The inbox may open then, but neither over a first step nor over what greets the player.
Routine EventSceneController::listenSoon() {
  co_await seconds(0.1);
  const auto* tutorial = node().inParents<TutorialManager>();
  while ((tutorial && tutorial->CurrTutorial()) || !SceneNavigator::IsAtMainScreen()) co_await nextFrame();
  SetListeners();
}

void EventSceneController::SetListeners() {
  using enum PushEventType;
  LocalPlayer::GetInstance().SetPendingEventsHandler({this, &EventSceneController::HandleEvent});
  MessagePipe::StartListening(NEW_GAME_REQUEST,
                              {this, &EventSceneController::OnRequest<GameRequestEventModel>});
  MessagePipe::StartListening(FRIEND_REQUEST, {this, &EventSceneController::OnFriendRequest});
  MessagePipe::StartListening(OPPONENT_GIVE_UP,
                              {this, &EventSceneController::OnGameEvent<GameOverEventItem>});
  MessagePipe::StartListening(OPPONENT_REJECT_GAME,
                              {this, &EventSceneController::OnGameEvent<GameRejectedEventItem>});
}

// What comes meanwhile, also with the player's data, waits until the player is here again.
void EventSceneController::disabled() {
  MessagePipe::StopListening(this);
  LocalPlayer::GetInstance().SetPendingEventsHandler({});
}

// ---- What arrives

// From the last to the first: each new cell goes on top.
void EventSceneController::HandleEvent(const Json& pendingEvents) {
  if (!pendingEvents.isArray()) return;
  isLoadingEvents_ = true;
  const auto& events = pendingEvents.items();
  for (auto event = events.rbegin(); event != events.rend(); ++event)
    Wall::around("a pending event", [&] { handlePendingEvent(*event); });
  // What isn't listed any more has been settled elsewhere, unless it has overtaken the list.
  const double asked = Clock::sinceStart() - AppConstants::requestTimeout;
  RemoveThose(inbox->requestEvents, EventSceneView::TAB_REQUESTS,
              [asked](const RequestEventModel& request) { return request.heardAt < asked; });
  UpdateState(true, false);
  isLoadingEvents_ = false;
}

void EventSceneController::handlePendingEvent(const Json& event) {
  if (event.empty()) return;
  switch (PushEventType{event["type"].toInt()}) {
    case PushEventType::NEW_GAME_REQUEST:
      return OnRequest<GameRequestEventModel>(event);
    case PushEventType::FRIEND_REQUEST:
      return OnFriendRequest(event);
    case PushEventType::OPPONENT_REJECT_GAME:  // not through the bus, where the game's page may still listen
      return OnGameEvent<GameRejectedEventItem>(event["data"]);
    case PushEventType::PLAYER_CLAN_GOT_INVITED:
      return OnRequest<ClanInvitationEventModel>(event);
    case PushEventType::Player_Clan_kicked:
      return OnGameEvent<ClanKickEventModel>(event["data"].empty() ? event : event["data"]);
    case PushEventType::MARKETING_EVENT:
      return OnMarketingEvent(event);
    case PushEventType::OPPONENT_GIVE_UP:
      return;  // the list of games tells it
    default:
      return MessagePipe::TriggerEvent(event);
  }
}

template <class Request>
void EventSceneController::OnRequest(const Json& event) {
  auto request = std::make_shared<Request>();
  request->ParseEvent(event);
  if (request->eventId <= 0 || request->IsSettled()) return;  // nobody could be answered, or waits for it
  if (const auto known = find(inbox->requestEvents, *request)) {
    known->heardAt = request->heardAt;
    return;
  }
  if (request->eventType == PushEventType::NEW_GAME_REQUEST)
    SoundManager::Instance().PlayAudioOnce(SoundManager::CHALLENGE_SOUND);
  AddRequestCell(*request);
  inbox->requestEvents.push_back(request);
  EventTabBadges::SetTabSeen(EventSceneView::TAB_REQUESTS, false);
  if (!isLoadingEvents_) UpdateState(false, false);
}

// No event tells that a friend has left. Whoever asks anew has.
void EventSceneController::OnFriendRequest(const Json& event) {
  PlayerRequestEventModel request;
  request.ParseEvent(event);
  if (!request.IsSettled()) return OnRequest<PlayerRequestEventModel>(event);
  auto loaded = [event, request](EventSceneController& inbox) {
    if (inbox.alive() && !request.IsSettled())
      MessagePipe::CreateEvent(PushEventType::FRIEND_REQUEST, event, false);
  };
  LocalPlayer::GetInstance().FetchFriends({this, loaded}, {});
}

template <class Item>
void EventSceneController::OnGameEvent(const Json& event) {
  auto item = std::make_shared<Item>();
  if (!item->ParseEvent(event)) return;
  item->notice = event["event_id"].toText("");
  if (const auto known = find(inbox->gameEventItems, *item)) {
    known->notice = item->notice;
    return;
  }
  inbox->gameEventItems.push_back(item);
  AddNewsCell(*item);
  EventTabBadges::SetTabSeen(EventSceneView::TAB_NEWS, false);
  if (!isLoadingEvents_) UpdateState(false, false);
}

// The server keeps some news until the player has seen them, so they may come once more.
void EventSceneController::ReportSeenNews() {
  const bool inSight = eventSceneView->GetTab(EventSceneView::TAB_NEWS).node().shown();
  for (const auto& item : inbox->gameEventItems) {
    item->isSeen |= inSight;
    if (!item->isSeen || item->notice.empty()) continue;
    request(ServerPaths::newsSeen,
            {{"player_id", LocalPlayer::GetInstance().id}, {"event_id", std::exchange(item->notice, "")}},
            "EventSeen", {}, {});
  }
}

// Only the player's data brings them, all at once, so the inbox decides later whether it opens.
void EventSceneController::OnMarketingEvent(const Json& json) {
  auto event = std::make_shared<MarketingEventModel>();
  event->ParseEvent(json);
  if (event->IsExpired()) return;
  if (const auto known = find(inbox->marketingEvents, *event)) {
    if (known->SaysTheSame(*event)) return;
    known->ParseEvent(json);  // perhaps in another language
    known->SaveEvent();
    const auto& cells = eventSceneView->GetTab(EventSceneView::TAB_EVENTS).tabContent;
    return cells->child(cellName(*known))->need<MarketingCellView>().SetValues(known);
  }
  inbox->marketingEvents.push_back(event);
  event->SaveEvent();
  AddMarketingCell(event);
  EventTabBadges::SetTabSeen(EventSceneView::TAB_EVENTS, false);
}

Node& EventSceneController::AddCell(const char* tab, Node& cellTemplate, const EventModel& event) {
  eventSceneView->HoldTouches();
  return eventSceneView->GetTab(tab).InsertCell(cellTemplate, cellName(event));
}

void EventSceneController::AddRequestCell(RequestEventModel& request) {
  AddCell(EventSceneView::TAB_REQUESTS, *requestsCell, request)
      .need<RequestCellView>()
      .SetValues(request.GetCell());
}

void EventSceneController::AddNewsCell(const GameEventItem& item) {
  AddCell(EventSceneView::TAB_NEWS, *newsCell, item)
      .need<NewsCellView>()
      .SetValues(item.GetMessageText(), item.color, item.GetNameText());
}

void EventSceneController::AddMarketingCell(const std::shared_ptr<MarketingEventModel>& event) {
  AddCell(EventSceneView::TAB_EVENTS, *marketingCell, *event).need<MarketingCellView>().SetValues(event);
}

void EventSceneController::UpdateState(bool afterLoad, bool openedByPlayer) {
  currentState_ = &currentState_->SelectState();
  if (!currentState_->ShouldOpen(afterLoad, openedByPlayer)) return;
  isDue_ = !openedByPlayer && pagesChange();
  if (!isDue_) currentState_->Open();
}

int EventSceneController::GetTotalExistingEventsCount() const {
  return static_cast<int>(inbox->requestEvents.size() + inbox->gameEventItems.size() +
                          inbox->marketingEvents.size());
}

// ---- For the events

void EventSceneController::RemoveEvent(const EventModel& event) {
  eventSceneView->GetTab(EventSceneView::TAB_REQUESTS).RemoveCell(cellName(event));
  std::erase_if(inbox->requestEvents, [&](const auto& request) { return *request == event; });
}

void EventSceneController::describe(Describe& t) {
  using E = EventSceneController;
  t.members<&E::eventSceneView, &E::requestsCell, &E::newsCell, &E::marketingCell>()
      .optional<&E::minimalNotificationBadge>()
      .handlers<&E::Open_OnClick, &E::Close>();
}

}  // namespace velmora
