/*
 * Leads through record mode: main page, category list, game, end of the game. StartGame posts the
 * start, OnGameStarted opens the game, and then ShowQuestion, SubmitAnswer and HandleGameReply
 * take turns until the game is over and either a survive is offered or ShowGameOverView follows.
 * The steps share recordService_.gameplayState, which is read afresh after each reply, and
 * undecided_, the step still open while a popup waits for the player. Replies can come late, so
 * most steps first check that a game is still being played.
 */
#include "features/record/record_controller.h"

#include <algorithm>
#include <cmath>

#include "config/server_flags.h"
#include "core/cipher/payload_cipher.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "features/record/record_events.h"
#include "features/record/record_survive_popup.h"
#include "model/local_player.h"
#include "ui/link_popup.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<RecordController> type("RecordController");
const Pages::Registered<RecordController> page(Page::Record, "record",
                                               [](RecordController& records) { records.Setup(); });

constexpr auto kMainPage = "mainPage", kCategories = "Category", kGame = "RecordGame";
constexpr Bars kMainBars{UpperBar::Main, MainTab::Record};
constexpr float kPatience = 0.9f;  // most replies are there before a sign could be seen

using Localization::GetText;

}  // namespace

void RecordController::Setup() {
  // Drops whatever an earlier game left behind, so that a late callback finds no question to go on
  // with.
  recordService_ = {};
  undecided_ = {};
  surviveCount_ = 0;
  // Serves ShowGameOverView as jump key, so it has to name the page from which the game is
  // started.
  currentPageName_ = kMainPage;
  SceneNavigator::OpenSubState(mainPage, {.isDefaultView = true,
                                          .jumpKey = kMainPage,
                                          .bars = kMainBars,
                                          .onBackAction = {this, &RecordController::OnReturnToMainPage}});
  mainPage->Setup({this, &RecordController::StartGeneralRecord}, {this, &RecordController::OpenCategoryList},
                  {this, &RecordController::OpenRankList});
}

void RecordController::OnReturnToMainPage() { currentPageName_ = kMainPage; }

// ---- Categories

void RecordController::OpenCategoryList() {
  const Waiting wait(*this);
  // The category page opens only when the reply is there, whether good or bad.
  RecordService::FetchCategoryGameList(wait.then(&RecordController::OnCategoryListLoaded),
                                       wait.then(&RecordController::OnCategoryListFailed));
}

void RecordController::OnCategoryListLoaded(const Json& reply) {
  currentPageName_ = kCategories;
  SceneNavigator::OpenSubState(category, {.jumpKey = kCategories,
                                          .bars = NoBars,
                                          .onBackAction = {this, &RecordController::OnReturnToCategoryList}});
  ShowCategories(reply);
}

void RecordController::OnCategoryListFailed(const Json& reply) {
  // Opened without a jump key or back action, and currentPageName_ stays as it was: there are no
  // rows from which a game could start.
  SceneNavigator::OpenSubState(category, {.bars = NoBars});
  ShowNoCategories(reply);
}

// From a game, which may have changed the records. By the time of the reply another page may lie over this.
void RecordController::OnReturnToCategoryList() {
  // Unlike OpenCategoryList this only fills the page again and doesn't open it, or it would cover
  // whatever the player has gone to meanwhile.
  const Waiting wait(*this);
  RecordService::FetchCategoryGameList(wait.then(&RecordController::ShowCategories),
                                       wait.then(&RecordController::ShowNoCategories));
}

void RecordController::ShowCategories(const Json& reply) {
  // Kept as a member because IsNewRecord later looks up and raises the player's best in it.
  categories_ = RecordCategoryDeserialization(reply);
  category->Setup(&categories_, {this, &RecordController::StartCategoryRecord},
                  {this, &RecordController::OpenRankList});
}

void RecordController::ShowNoCategories(const Json& reply) {
  // Empty callbacks will do, since without a list there are no rows to call them.
  category->Setup(nullptr, {}, {}, LinkPopup::MessageOf(reply));
  LinkPopup::Setup(reply);
}

void RecordController::OpenRankList(int categoryId) {
  // Only the general ranking gets the clan tab.
  if (auto* ranks = SceneNavigator::OpenClonedState(ranklist, node().parent(), {.bars = NoBars}))
    ranks->Setup(categoryId, categoryId == kGeneralRecord);
}

// ---- The start

void RecordController::StartCategoryRecord(int categoryId) {
  RecordEvents::StartClicked(categoryId);
  const std::string key = noteKey(categoryId);
  // No stored note is passed on as nullopt, which differs from a note saying that no question was
  // open. The text goes to StartGame as it was stored, still transformed.
  StartGame(categoryId, Preferences::has(key) ? std::optional(Preferences::getText(key)) : std::nullopt);
}

void RecordController::StartGame(int categoryId, const std::optional<std::string>& note) {
  auto& me = LocalPlayer::GetInstance();
  // Has to come before computedHearts is read, or the check would use an old count.
  me.CalculateUserHearts();
  if (me.computedHearts < 1) return ShowHeartRequiredPopup();
  const Waiting wait(*this);
  recordService_.PostStartRecord(categoryId, wait.then(&RecordController::OnGameStarted), wait.failed(),
                                 note);
}

// Whoever leaves the game while a question is open leaves a note, which the next start hands over.
void RecordController::appFocused(bool) {
  // Runs both when focus is lost and when it returns, and writes the note either way. Outside a
  // game there may be no state to take the category from.
  if (!gameplay->node().shown()) return;
  Preferences::setText(
      noteKey(recordService_.gameplayState->categoryId),
      PayloadCipher::GetInstance().XorTransform(gameplay->IsQuestionOpen() ? "1" : "0",
                                                std::to_string(LocalPlayer::GetInstance().id)));
}

// Writing and reading both go through here, so they agree on the key: category 7 gives "MIR7".
// Another prefix would leave notes already stored on a device unread.
std::string RecordController::noteKey(int categoryId) const { return "MIR" + std::to_string(categoryId); }

void RecordController::OnGameStarted() {
  const auto& game = *recordService_.gameplayState;
  // Record mode has been opened anew before the reply came: the game goes on with the next start.
  if (!alive() || (!game.gameOver && !game.nextQuestion)) return;
  // A hint left over from an earlier game must not be reported with the first answer of this one.
  pendingHint_ = HintType::none;
  // A start can also bring back a game that is already over; it goes straight to the end without
  // the game page.
  if (game.gameOver) return ShowGameOverView();
  gameplay->Setup(recordService_.gameplayState, {this, &RecordController::SubmitAnswer},
                  {this, &RecordController::HintCallback});
  SceneNavigator::OpenFrozenState(
      gameplay, {.jumpKey = kGame, .bars = NoBars, .onBackAction = {this, &RecordController::decide}});
  if (gameplay->node().shown()) ShowZoneThenQuestion();  // else it goes on with the next start
}

// ---- A question

void RecordController::ShowZoneThenQuestion() { gameplay->ShowZone({this, &RecordController::ShowQuestion}); }

// A link may have opened record mode anew while the last one flew out.
void RecordController::ShowQuestion() {
  if (!recordService_.gameplayState->nextQuestion) return;
  undecided_ = {};
  // Comes before gameplay->ShowQuestion(), which is handed no question and relies on the state it
  // was given in OnGameStarted.
  recordService_.gameplayState->AdvanceQuestion();
  gameplay->ShowQuestion();
}

void RecordController::SubmitAnswer(int choice) {
  if (!isPlaying()) return;
  undecided_ = {};
  if (choice == 0) SceneNavigator::BackTo("");  // closes what lies over the question
  const Waiting wait(*this, kPatience);
  // After a failure the game is set absent until the player decides. A retry takes that back and
  // sends the same choice again; a refusal ends the game.
  recordService_.PostAnswer(choice, wait.then(&RecordController::HandleGameReply),
                            wait.then([choice](RecordController& game, const Json& reply) {
                              game.gameplay->SetAbsent(true);
                              const Action again(&game, [choice](RecordController& same) {
                                same.gameplay->SetAbsent(false);
                                same.SubmitAnswer(choice);
                              });
                              game.failed(reply, again, {&game, &RecordController::ShowGameOverView});
                            }));
}

// Takes the reply to an answer, to a freezeTime hint and to an accepted survive alike. The order
// of the checks matters: a second chance keeps the question open, then comes a game that goes on,
// and only what is left is an end.
void RecordController::HandleGameReply() {
  const auto& game = *recordService_.gameplayState;
  if (!isPlaying()) return;
  RecordEvents::Answered(game);
  // Reported before pendingHint_ is cleared, as the line needs it to find the hint.
  if (const auto* hint = game.GetHint(pendingHint_)) RecordEvents::HintUsed(game, *hint);
  pendingHint_ = HintType::none;
  if (game.answerAgain) return gameplay->GiveSecondChance();
  // The result comes first and then leads to the next question, by way of the zone if that has
  // changed.
  if (!game.gameOver)
    return gameplay->SetResult({this, game.hasZoneChanged ? &RecordController::ShowZoneThenQuestion
                                                          : &RecordController::ShowQuestion});
  // Comes before the offer to survive, so a game that is continued and ends again is reported
  // again.
  RecordEvents::Finished(game, surviveCount_);
  if (game.userData.canSurvive) return OfferSurvive();
  gameplay->SetResult({this, &RecordController::ShowGameOverView});
}

// Sorts failures in two: a reply that never properly came can be retried by `again`, while a
// refusal by the server would only be repeated, so `refused` takes over.
void RecordController::failed(const Json& reply, const Action& again, const Action& refused) {
  if (!isPlaying()) return;
  const bool lost = !Network::isRefusal(reply);
  undecided_ = lost ? again : refused;
  // Serves the button and the dismissal alike, so closing the popup counts as pressing its only
  // button.
  const Action next(this, &RecordController::decide);
  SceneNavigator::BackTo("");  // or it would not open over another one
  PopupView::Open({.title = GetText("Error"),
                   .message = LinkPopup::MessageOf(reply),
                   .buttons = {GetText(lost ? "Retry" : "OK")},
                   .actions = {next},
                   .dismissed = next});
}

// ---- Hints

void RecordController::HintCallback(HintType hint) {
  if (!isPlaying()) return;
  const Waiting wait(*this, kPatience);
  // Set before the post, for HandleGameReply to report. With hints other than freezeTime it stays
  // set until the reply to the next answer.
  pendingHint_ = hint;
  recordService_.PostUseHint(
      hint, wait.then([hint](RecordController& game, const Json& reply) { game.OnHintReply(hint, reply); }),
      wait.then([hint](RecordController& game, const Json& reply) { game.HintPostFailed(hint, reply); }));
}

void RecordController::OnHintReply(HintType hint, const Json& reply) {
  // This hint ends the question, so its reply is handled like that to an answer. The others only
  // bring data for the question that is still open.
  if (hint == HintType::freezeTime) {
    HandleGameReply();
    return gameplay->QuestionSkipped();
  }
  const HintResponseData brought(reply["data"]);
  // A reply without an amount leaves the coins as they are.
  if (brought.new_coins) LocalPlayer::GetInstance().coin->ReceiveServerAmount(*brought.new_coins);
  gameplay->HintResponse(hint, brought);
}

// The clock stands while the player reads why.
void RecordController::HintPostFailed(HintType hint, const Json& reply) {
  // The hint did not take effect, so the next answer must not report it. A retry sets it again
  // through HintCallback.
  pendingHint_ = HintType::none;
  failed(reply, {this, [hint](RecordController& game) { game.HintCallback(hint); }},
         {this, [](RecordController& game) { game.gameplay->GoOnWithoutHint(); }});
}

// ---- The end

void RecordController::OfferSurvive() {
  const auto& user = recordService_.gameplayState->userData;
  // While the popup is open, the offer itself is the step still to be settled; Survive clears it.
  undecided_ = {this, &RecordController::OfferSurvive};
  RecordSurvivePopup::Open(user.surviveCost, user.surviveTime, {this, &RecordController::Survive});
}

void RecordController::Survive(bool accept) {
  undecided_ = {};
  surviveCount_ += accept;
  // Prepared before the post, while the state is still that of the lost game, and called only when
  // the server has accepted.
  const auto survived = RecordEvents::Survived(*recordService_.gameplayState, surviveCount_);
  const Waiting wait(*this, kPatience);
  recordService_.PostSurvive(
      accept, wait.then([=](RecordController& game) {
        if (!accept) return game.Declined();
        survived();
        game.HandleGameReply();
      }),
      wait.then([accept](RecordController& game, const Json& reply) {
        const Action again(&game, [accept](RecordController& same) { same.Survive(accept); });
        // What can't be paid can still be declined.
        game.failed(reply, again,
                    {&game, accept ? &RecordController::OfferSurvive : &RecordController::ShowGameOverView});
      }));
}

// Goes directly to the end and not through HandleGameReply, which could offer the survive once
// more.
void RecordController::Declined() {
  recordService_.gameplayState->userData.rockets = 0;
  gameplay->SetResult({this, &RecordController::ShowGameOverView});
}

void RecordController::ShowGameOverView() {
  const auto& game = *recordService_.gameplayState;
  // OnGameStarted comes here for a finished game without opening the game page, so gameOver has to
  // be enough by itself.
  if (!isPlaying() && !game.gameOver) return;
  SceneNavigator::OpenJumpedState(gameOver, {.jumpKey = currentPageName_, .bars = RecordGameOver::kBars});
  // IsNewRecord has to be asked before ApplyFinalScore, so that the score is compared with the
  // record as it stood before this game.
  gameOver->Setup(game, IsNewRecord(), {this, &RecordController::TryAgain});
  game.ApplyFinalScore();
}

// Ask only once per game: for a category TakeRecord stores the score, and a second call would
// return false. In general record mode an allTimeRecord of 20 is beaten by 21, not by 20.
bool RecordController::IsNewRecord() {
  const auto& game = *recordService_.gameplayState;
  const int score = game.userData.score;
  return game.categoryId == kGeneralRecord ? LocalPlayer::GetInstance().allTimeRecord < score
                                           : categories_.TakeRecord(game.categoryId, score);
}

void RecordController::TryAgain() {
  const auto& game = *recordService_.gameplayState;
  RecordEvents::StartedAgain(game, surviveCount_);
  // Starts in the same category but hands over no note, unlike StartCategoryRecord.
  StartGame(game.categoryId, {});
}

// ---- Without hearts

void RecordController::ShowHeartRequiredPopup() {
  // A time ahead of the present is cut to now, so the wait shown can't exceed heartReviveDuration.
  const int64_t last = std::min(LocalPlayer::GetInstance().heartsRegeneratedAt, Utils::Now());
  const auto left = static_cast<double>(Utils::SecondsUntil(last + ServerFlags::heartReviveDuration));
  // Rounded to the nearest minute but at least 1: 800 seconds give 13, and 20 seconds give 1
  // instead of 0.
  const auto minutes = std::to_string(std::max(1L, std::lrint(left / 60)));
  const Action ok(this, &RecordController::OnHeartPopupOk);
  PopupView::Open({.title = GetText("Heart_Required_Error"),
                   .message = GetText("Record_Heart_Required", {{"$$minutes", minutes}}),
                   .buttons = {GetText("Go_To_Shop"), GetText("OK")},
                   .actions = {{this, &RecordController::GoToShop}, ok},
                   .dismissed = ok});
}

void RecordController::GoToShop() {
  // Leaves the page that lies over the main page, such as the end of a game, before the shop
  // opens.
  if (!mainPage->node().shown()) SceneNavigator::Back();
  Pages::Open(Page::Shop, node().parent(), ShopBars);
}

// There is nothing left to do with the end of a game.
void RecordController::OnHeartPopupOk() {
  if (gameOver->node().shown()) SceneNavigator::Back();
}

void RecordController::describe(Describe& t) {
  using R = RecordController;
  t.members<&R::mainPage, &R::category, &R::gameplay, &R::gameOver, &R::ranklist>();
}

}  // namespace velmora
