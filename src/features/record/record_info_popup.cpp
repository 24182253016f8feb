/*
 * Fills a popup that explains something in pictures: a title above a list of rows, each with one
 * picture and its texts. Open clones the popup from the shared scene and passes the content to
 * Setup, which has FillList lay out one RecordInfoCell for each section. aboutHearts builds a
 * ready section that callers can put among their own.
 */
#include "features/record/record_info_popup.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<RecordInfoCell> cellType("RecordInfoCell");
static const Registered<RecordInfoPopup> popupType("RecordInfoPopup");

// Built anew on each call, so the texts take the language and the server flags of that moment. The
// revive duration is divided by 60 for the text: 1800 gives 30.
RecordInfoSection aboutHearts() {
  using Localization::GetText;
  return {"Images/recordHowHeart",
          {GetText("recordHowHeart_one"),
           GetText("recordHowHeart_two", {{"$$time", std::to_string(ServerFlags::heartReviveDuration / 60)},
                                          {"$$maxHeart", std::to_string(ServerFlags::maxHearts)}}),
           GetText("recordHowHeart_three")}};
}

void RecordInfoCell::Setup(const RecordInfoSection& section) {
  image->setPicture(section.imagePath);
  std::string lines;
  // The blank line follows the last text too.
  for (const auto& text : section.texts) lines += text + "\n\n";
  content->setText(lines);
}

void RecordInfoCell::describe(Describe& t) { t.members<&RecordInfoCell::image, &RecordInfoCell::content>(); }

void RecordInfoPopup::Open(const RecordInfoContent& content) {
  auto& original = SceneFile::shared("record_info").need<RecordInfoPopup>();
  // Without a clone there is nothing to fill, and the call ends without a popup.
  if (auto* popup = SceneNavigator::OpenClonedPopup(original, nullptr)) popup->Setup(content);
}

void RecordInfoPopup::Setup(const RecordInfoContent& content) {
  title->setText(content.title);
  HierarchyUtils::FillList<RecordInfoCell>(*cellParent, *cell, content.sections,
                                           [](auto& row, auto& section) { row.Setup(section); });
}

void RecordInfoPopup::Close() { SceneNavigator::BackFrom(*this); }

void RecordInfoPopup::describe(Describe& t) {
  using P = RecordInfoPopup;
  t.members<&P::title, &P::cell, &P::cellParent>().handlers<&P::Close>();
}

}  // namespace velmora
