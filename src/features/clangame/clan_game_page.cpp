/*
 * Shows one clan game with its rounds and keeps it up to date while the page is open. Open fetches
 * the game and only then creates the page; later replies and pushed events change the game and end
 * in RefreshPage. Three fields keep late replies from undoing newer state: changes_ counts what a
 * request on its way can't know, fetches_ lets only the latest background request count, and
 * playsRound_ holds its reply off while a round is played.
 */
#include "features/clangame/clan_game_page.h"

#include <algorithm>

#include "core/localization.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/clan/clan_profile_popup.h"
#include "features/questions/question_preview_slider.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<ClanGamePageController> type("ClanGamePageController");

using enum PushEventType;
constexpr PushEventType kEvents[] = {Clan_GAME_PLAYER_BUSY,   Clan_GAME_OPPONENT_BUSY,
                                     Clan_GAME_PLAYER_PLAYED, Clan_GAME_OPPONENT_PLAYED,
                                     Clan_GAME_FINISHED,      Clan_GAME_OPPONENT_PLAYED_ENCRYPTED};

}  // namespace

void ClanGamePageController::Open(const AbstractClanGame& game, Ref<Node> parent) {
  const auto& held = CurrentGameHolder::CurrentClan;  // has perhaps another name by now
  // The callback runs when the reply comes, so it takes a copy of the clan and doesn't rely on
  // `game` or the held clan lasting until then.
  auto open = [parent, clan = held ? AbstractClanModel(*held) : game.myClan](const Json& reply) {
    auto fetched = std::make_shared<ClanGame>(reply["data"], clan);
    auto* page = SceneNavigator::OpenClonedState<ClanGamePageController>(
        SceneFile::shared("clan_game"), parent, {.jumpKey = "ClanGamePage", .bars = NoBars});
    if (page) page->Setup(std::move(fetched));
  };
  // Bound to no component, as the page doesn't exist yet.
  const Waiting wait;
  game.FetchGame(wait.then(open), wait.failed());
}

void ClanGamePageController::Setup(std::shared_ptr<ClanGame> game) {
  clanGame = std::move(game);
  RefreshPage();
  listen();
  // A round whose cell has no category title counts as incomplete data. This reads the labels, so
  // it has to follow RefreshPage. A game without rounds passes.
  const bool complete =
      std::ranges::none_of(roundCells_, [](const auto& cell) { return cell->categoryTitle->text().empty(); });
  if (!complete) tell("Error", Localization::GetText("Error_Fetching_Data"));
}

// The cells stay, and with them the place in the list.
void ClanGamePageController::RefreshPage() {
  const auto& rounds = clanGame->rounds;
  // Cells are built anew only when the number of rounds differs. Otherwise the loop below hands
  // the new rounds to the cells that are there.
  if (roundCells_.size() != rounds.size()) {
    roundCells_.clear();
    HierarchyUtils::FillList<ClanGameRoundController>(
        *cellParent, *roundCell, rounds, [this](auto& cell, auto&) {
          cell.onPlay = {this, &ClanGamePageController::StartRound};
          cell.onSync = {this, &ClanGamePageController::SyncRound};
          cell.onReview = {this, &ClanGamePageController::GetQuestionForReview};
          roundCells_.emplace_back(&cell);
        });
  }
  const auto& clan = CurrentGameHolder::CurrentClan;
  const bool isCurrent = clan && clan->currentGame && clan->currentGame->gameId == clanGame->gameId;
  // Only the clan's current game may clear the flag; an old game has no free rounds either and
  // says nothing about playing now. It is cleared before CanPlayNow is asked for the cells.
  if (isCurrent && !clanGame->HasFreeRounds()) clan->canPlay = false;
  const bool canPlay = clan && clan->CanPlayNow();
  for (size_t i = 0; i < rounds.size(); ++i) roundCells_[i]->Setup(rounds[i], canPlay);
  // Both scores have to be worked out before the header copies them into its labels.
  clanGame->RecalculateMyScore();
  clanGame->RecalculateOpponentScore();
  header->Setup(*clanGame);
}

// ---- What the server knows

void ClanGamePageController::PullToRefresh() {
  const Waiting wait(*this);
  auto failed = [](ClanGamePageController& page, const Json& reply) {
    page.refreshControl->EndRefreshing();
    LinkPopup::Setup(reply);
  };
  // `known` is the count at the time of the request. If it was 3 and an event has made it 4, the
  // reply may lack that event, so it is dropped and the game fetched again.
  auto fetched = [known = changes_](ClanGamePageController& page, const Json& reply) {
    page.refreshControl->EndRefreshing();
    known == page.changes_ ? page.OnGameFetched(reply) : page.Fetch();
  };
  clanGame->FetchGame(wait.then(fetched), wait.then(failed));
}

// FetchOnce gets `again` from untilReply and passes it on as the failure callback, so no error is
// shown to the player here.
void ClanGamePageController::Fetch() { fetching_ = untilReply({this, &ClanGamePageController::FetchOnce}); }

// What happens before the reply comes may be news to it. While a round is played the game stays as it is.
void ClanGamePageController::FetchOnce(const Reply& again) {
  auto fetched = [known = changes_, number = ++fetches_](ClanGamePageController& page, const Json& reply) {
    // With requests 4 and 5 under way only the reply to 5 gets through. One that is dropped during
    // a round isn't missed, since OnRoundDone fetches again.
    if (page.playsRound_ || number != page.fetches_) return;
    known == page.changes_ ? page.OnGameFetched(reply) : page.Fetch();
  };
  clanGame->FetchGame({this, fetched}, again);
}

void ClanGamePageController::OnGameFetched(const Json& reply) {
  // The fetched game is a new object with new rounds, so RefreshPage has to follow to move the
  // cells over to them.
  clanGame = std::make_shared<ClanGame>(reply["data"], clanGame->myClan);
  RefreshPage();
}

void ClanGamePageController::RequestToFetchClan() {
  ClanProfilePopup::Open(clanGame->opponent, JoinRequestSource::NORMAL, node().root());
}

// ---- The player's rounds

void ClanGamePageController::StartRound(ClanRoundModel& round) {
  const Waiting wait(*this);
  // A fetch may replace clanGame before the reply comes. The callback therefore holds the round
  // together with the game it belongs to.
  auto play = [round = round.shared_from_this(), game = clanGame](ClanGamePageController& page) {
    page.OpenRoundPlay(round, game);
  };
  round.StartRound(wait.then(play), wait.then(&ClanGamePageController::OnRefused));
}

void ClanGamePageController::OpenRoundPlay(std::shared_ptr<ClanRoundModel> round,
                                           std::shared_ptr<ClanGame> game) {
  if (!alive()) return;  // a late reply: everything begins anew
  auto* screen = SceneNavigator::OpenFrozenState(gamePlay, {.bars = NoBars});
  if (!screen) return;
  // Set only once the screen is open, because OnRoundDone alone clears it. Set earlier, a screen
  // that failed to open would block every later background reply.
  playsRound_ = true;
  // Returns to the game of this round, in case a fetch has replaced it since the tap, so that
  // RefreshPage later shows what was played.
  clanGame = game;
  screen->Setup(std::move(round), std::move(game), {this, &ClanGamePageController::OnRoundDone});
}

// Sent or not.
void ClanGamePageController::OnRoundDone() {
  playsRound_ = false;
  // Raised before Fetch, so that replies to requests from before the round's end are seen as
  // outdated, while the new request starts from the new count.
  ++changes_;
  RefreshPage();
  Fetch();
}

void ClanGamePageController::SyncRound(ClanRoundModel& round) {
  const Waiting wait(*this);
  round.SubmitAnswers(clanGame, wait.then(&ClanGamePageController::OnRoundDone),
                      wait.then(&ClanGamePageController::OnRefused));
}

// Somebody else may have taken the round, or the game is over. Or only the reply got lost: a ticket is used.
void ClanGamePageController::OnRefused(const Json& reply) {
  LinkPopup::Setup(reply);
  Fetch();
  ClanModel::CatchUp();
}

void ClanGamePageController::GetQuestionForReview(ClanRoundModel& round) {
  const Waiting wait(*this);
  auto show = [round = round.shared_from_this(), known = changes_](ClanGamePageController& page) {
    if (known != page.changes_) page.Fetch();  // the reply has put the round back
    page.ShowQuestionsForReview(*round);
  };
  round.GetQuestionsForReview(wait.then(show), wait.failed());
}

void ClanGamePageController::ShowQuestionsForReview(const ClanRoundModel& round) {
  auto* slider =
      SceneNavigator::OpenClonedPopup<QuestionPreviewPopupSlider>(questionPreviewPopupSlider, nullptr);
  if (!slider) return;
  // A side may have fewer results than there are questions. With 5 questions and 3 results,
  // indexes 3 and 4 give null.
  auto answer = [](const std::vector<Answer>& results, size_t i) {
    return i < results.size() ? &results[i] : nullptr;
  };
  slider->Setup(round.questions.size(), [&](PreviewPopupView& page, size_t i) {
    // The opponent's player may be absent and is then passed as null, but ourPlayer must be set.
    page.Setup(round.questions[i], answer(round.opponentResults, i), answer(round.myResults, i),
               round.opponentPlayer ? &*round.opponentPlayer : nullptr, *round.ourPlayer, 1);
    page.GameTag = "ClanGameID[" + std::to_string(round.id) + "]";
  });
}

// ---- What the server tells meanwhile

void ClanGamePageController::enabled() {
  // Without a game there is nothing to follow yet; Setup starts listening itself. After a pause
  // the fetch makes up for events that came while disabled.
  if (!clanGame) return;
  listen();
  Fetch();
}

void ClanGamePageController::disabled() { MessagePipe::StopListening(this); }

// Whoever has been removed from the clan has no part in its games any more, once they have read what lies
// over this page. The main screen says by whom.
void ClanGamePageController::update() {
  if (!clanGame) return;
  const auto& me = LocalPlayer::GetInstance();
  // The ids are compared, so a player who has joined another clan meanwhile counts as gone too.
  const bool isMember = me.HasClan() && me.clan->id == clanGame->myClan.id;
  if (!isMember && SceneNavigator::IsOnTop(*this)) SceneNavigator::BackTo("MainScene");
}

// What came while nobody listened is in no order any more, and the server knows how it has ended.
void ClanGamePageController::listen() {
  bool missed = false;
  for (const auto event : kEvents) {
    // The |= always evaluates its right side, so the backlog of each event is removed even after
    // one has been found.
    missed |= MessagePipe::RemoveUnresponsiveEvent(event);
    MessagePipe::StartListening(
        event, {this, [event](ClanGamePageController& page, const Json& told) { page.hear(event, told); }});
  }
  MessagePipe::StartListening(TUNED_IN, {this, [](ClanGamePageController& page) {
                                           LocalPlayer::GetInstance().isOutdated = true;
                                           page.Fetch();
                                         }});
  // Asked for only after the listeners are in place, so that nothing slips in between the fetch
  // and the listening.
  if (missed) Fetch();
}

void ClanGamePageController::hear(PushEventType type, const Json& event) {
  // An event that carries no game id falls back to this game's id and is accepted.
  if (event["game_id"].toInt64(clanGame->gameId) != clanGame->gameId) return;
  // Counted before the checks below, so even an event that isn't applied makes a reply on its way
  // count as outdated.
  ++changes_;
  if (type == Clan_GAME_FINISHED) return Fetch();
  const Json &played = event["clanRound"], &player = event["clan_member"]["player"];
  const auto round = clanGame->GetRoundById(event["round_id"].toInt64(played["id"].toInt64(0)));
  // The player's own moves are skipped, as this page learns of them through OnRoundDone and the
  // replies.
  if (!round || player["id"].toInt64(0) == LocalPlayer::GetInstance().id) return;
  if (type == Clan_GAME_PLAYER_BUSY)
    round->TakeOurPlayer(player);
  else if (type == Clan_GAME_OPPONENT_BUSY)
    round->TakeOpponentPlayer(player);
  else
    round->TakePlayedRound(played);
  RefreshPage();
}

void ClanGamePageController::describe(Describe& t) {
  using C = ClanGamePageController;
  t.members<&C::header, &C::cellParent, &C::roundCell, &C::refreshControl, &C::gamePlay,
            &C::questionPreviewPopupSlider>()
      .handlers<&C::PullToRefresh, &C::RequestToFetchClan>();
}

}  // namespace velmora
