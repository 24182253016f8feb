/*
 * Shows the player's own questions in three lists: being checked, declined and accepted.
 * RefreshQuestions empties them and asks the server, and OnQuestionsReceived turns the reply into
 * OwnQuestion entries and gives each list its share. A row is filled by ScrollCellIndex from its
 * list's entry at that index and keeps the entry in shown_, which Open and Edit use later. Edit
 * hands the question to the editor through the shared EditedQuestionHolder.
 */
#include "features/factory/my_questions.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/factory/factory_question.h"
#include "features/questions/question_preview.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<OwnQuestionList> listType("OwnQuestionList");
const Registered<QuestionBoxController> boxType("QuestionBoxController");
const Registered<MyQuestionController> pageType("MyQuestionController");

constexpr size_t kShownLetters = 35;

// What a question's row says beside it. The server sends only ids.
class Notes {
 public:
  // A declined question tells why it was declined, the others which category they are in.
  std::string about(const Json& question, OwnQuestion::State state) const {
    return state == OwnQuestion::Declined ? reason(question["reason_id"].toInt(0))
                                          : category(question["category_id"].toInt(0));
  }

 private:
  std::string category(int id) const {
    // A missing category_id arrives here as 0 and isn't looked up. Like an id that the table
    // doesn't know, it yields the general word for a category.
    const auto category = id ? categories_.GetDataById(id) : std::nullopt;
    return category ? category->title : Localization::GetText("Category");
  }
  std::string reason(int id) const {
    // An id that isn't in the catalogue still gives a note, the plain "Declined" text.
    const auto reason = std::ranges::find(reasons_, id, &ReasonComponentModel::id);
    return reason == reasons_.end() ? Localization::GetText("Declined") : reason->title;
  }

  CategoryTable categories_;
  std::vector<ReasonComponentModel> reasons_ = AssetUpdateManager::Instance().GetReasonData();
};

std::vector<OwnQuestion> read(const std::vector<Json>& sent, OwnQuestion::State state) {
  // One Notes serves the whole list, so the catalogue of reasons is fetched once and not for each
  // row.
  const Notes notes;
  std::vector<OwnQuestion> questions;
  for (const auto& json : sent)
    questions.push_back({state, std::make_shared<RoundQuestion>(json), notes.about(json, state)});
  return questions;
}

// Times such as 2026-05-01T12:00:00Z come in the order of their letters.
std::vector<Json> newestFirst(std::vector<Json> sent) {
  // std::greater puts the latest time first: 2026-05-02 comes before 2026-05-01. A question
  // without created_at counts as an empty text and goes last, and equal times keep the server's
  // order.
  std::ranges::stable_sort(sent, std::greater(),
                           [](const Json& question) { return question["created_at"].toText(""); });
  return sent;
}

}  // namespace

// ---- A list and its rows

void OwnQuestionList::Clear() {
  // Show turns the "no questions" sign on for an empty list, so it has to be switched off
  // afterwards: while the reply is awaited, nobody knows yet whether there are any.
  Show({});
  noQuestions->setActive(false);
}

void OwnQuestionList::Show(std::vector<OwnQuestion> shown) {
  questions = std::move(shown);
  totalCount = static_cast<int>(questions.size());
  noQuestions->setActive(questions.empty());
  // Comes last because the rows read `questions` while they are being filled.
  RefillCells();
}

void OwnQuestionList::describe(Describe& t) {
  RecyclingList::describe(t);
  t.members<&OwnQuestionList::noQuestions>();
}

void QuestionBoxController::ScrollCellIndex(int index) {
  // The index must lie within the list's present questions, otherwise at() throws.
  shown_ = node().inParents<OwnQuestionList>()->questions.at(static_cast<size_t>(index));
  questionText->setText(Utils::Truncate(shown_.question->question, kShownLetters));
  categroyText->setText(shown_.note);
  SetStatus(shown_.state);
}

// The same row shows one question after another, so each part is set for every state and nothing
// is left over from the previous one. The status and the edit button exclude each other: only a
// declined question can be edited.
void QuestionBoxController::SetStatus(OwnQuestion::State state) {
  categroyText->setColor(state == OwnQuestion::Declined ? ThemeColors::GetRed(1)
                                                        : ThemeColors::ByName("note").value());
  statusIcon->setPicture(state == OwnQuestion::Accepted ? "Images/confirmed" : "Images/waiting");
  status->setActive(state != OwnQuestion::Declined);
  editButton->setActive(state == OwnQuestion::Declined);
}

void QuestionBoxController::Open() {
  // Only the preview of an accepted question is asked to show its actions.
  node().inParents<MyQuestionController>()->ShowQuestionPreview(*shown_.question,
                                                                shown_.state == OwnQuestion::Accepted);
}

void QuestionBoxController::Edit() {
  // Set before the editor opens. While the holder has a question, SubmitQuestion sends an edit of
  // it and not a new one.
  EditedQuestionHolder::EditedQuestion = shown_.question;
  node().inParents<MyQuestionController>()->OpenQuestionEditor();
}

void QuestionBoxController::describe(Describe& t) {
  using Q = QuestionBoxController;
  t.members<&Q::statusIcon, &Q::status, &Q::editButton, &Q::questionText, &Q::categroyText>()
      .handlers<&Q::Open, &Q::Edit>();
}

// ---- The page

void MyQuestionController::RefreshQuestions() {
  // Cleared before the request, so that no old rows stand there during the wait.
  for (auto* list : {&acceptedScrollView, &declinedScrollView, &checkingScrollView}) (*list)->Clear();
  const Waiting wait(*this);
  FactoryQuestion::GetUserQuestions(wait.then(&MyQuestionController::OnQuestionsReceived), wait.failed());
}

void MyQuestionController::OnQuestionsReceived(const Json& reply) {
  const Json& data = reply["data"];
  auto& coins = *LocalPlayer::GetInstance().coin;
  coins.SetAmount(data["new_coin"].toInt(coins.amount));  // for those that have been accepted meanwhile
  // Only the questions being checked are sorted here; the other two lists keep the order in which
  // the server sent them.
  checkingScrollView->Show(read(newestFirst(data["in_progress"].items()), OwnQuestion::Checking));
  declinedScrollView->Show(read(data["rejected"].items(), OwnQuestion::Declined));
  acceptedScrollView->Show(read(data["accepted"].items(), OwnQuestion::Accepted));
}

void MyQuestionController::ShowQuestionPreview(const RoundQuestion& question, bool showActions) {
  // Without a popup there is nothing to set up, and the tap has no effect.
  if (auto* popup =
          SceneNavigator::OpenClonedPopup<PreviewPopupView>(SceneFile::shared("question_preview"), node()))
    popup->Setup(question, false, "", showActions);
}

void MyQuestionController::describe(Describe& t) {
  using M = MyQuestionController;
  t.members<&M::checkingScrollView, &M::declinedScrollView, &M::acceptedScrollView, &M::questionSubmit>();
}

}  // namespace velmora
