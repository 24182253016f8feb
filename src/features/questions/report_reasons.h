#pragma once
#include <string>
#include <vector>

#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// One reason in the list.
class ReasonPopupCell : public Component {
 public:
  Ref<Label> titleTxt, descriptionTxt;
  Ref<Image> image;

  void Setup(int position, const std::string& title, const std::string& description,
             Callback<Ref<ReasonPopupCell>> onClick);
  void OnClick() { onClick_(this); }
  int GetPosition() const { return position_; }
  const std::string& GetTitle() const { return titleTxt->text(); }
  void SetColor(Color color) { image->setColor(color); }

  static void describe(Describe& t);

 private:
  int position_ = 0;
  Callback<Ref<ReasonPopupCell>> onClick_;
};

// Asks what is wrong with a question. It hands over the chosen reason and leaves the rest, closing included,
// to whoever opened it.
class ReasonPopupController : public Component {
 public:
  // A reason by its place in the catalogue, and its title.
  using Chosen = Callback<int, const std::string&>;

  Ref<Button> confirmButton;
  Color selectedColor, deselectedColor;
  Ref<Node> cellPrefab;  // template
  Ref<Node> reasonBoxContent;
  Ref<ScrollView> reasons;

  void Setup(Chosen onReasonChosen, int categoryId);
  void ConfirmReason();
  void ClosePopup();  // forgets what was chosen; the popup stays

  void enabled() override;
  static void describe(Describe& t);

 private:
  void SetupCells();
  void ReasonCallback(Ref<ReasonPopupCell> cell);
  Routine ScrollToTop();

  int selectedPosition_ = -1;
  int categoryId_ = 0;
  Ref<ReasonPopupCell> selectedCell_;
  Chosen onReasonChosen_;
};

namespace QuestionReport {
// The whole way: a reason, by its place in the catalogue, and the player's word that it is meant. Nothing is
// sent.
void Ask(int categoryId, Callback<int> onConfirmed);
}  // namespace QuestionReport

}  // namespace velmora
