/*
 * Puts a question with a single button before the player. The button sends the report through the
 * caller's `request`, and the reply goes to `thank`, which opens a second popup if the server sent
 * a message.
 */
#include "features/profile/report_name_popup.h"

#include "core/localization.h"
#include "engine/node.h"
#include "ui/popup_view.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

// In the server's own words, if it has any.
static void thank(const Json& reply) {
  const Json& message = reply["data"]["message"];
  if (!message.empty())
    PopupView::Open({.title = message["title"].toText(""),
                     .message = message["message"].toText(""),
                     .buttons = {GetText("OK")}});
}

void ReportNamePopup::OpenReportPopup(const std::string& title, const std::string& text, int64_t reportingId,
                                      const Request& request) {
  // Runs after OpenReportPopup has returned, so it holds copies of the id and of `request`, not
  // references.
  const Action report = [reportingId, request] {
    const Waiting wait;
    request(reportingId, wait.then(thank), wait.failed());
  };
  auto* popup = PopupView::Open(
      {.title = title, .message = text, .buttons = {GetText("Reporting")}, .actions = {report}});
  if (popup) popup->closeButton->setActive(true);  // its one button isn't the way out
}

}  // namespace velmora
