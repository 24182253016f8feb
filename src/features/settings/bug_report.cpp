/*
 * Registers the page and describes its mail sender and the handler that uses it.
 */
#include "features/settings/bug_report.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<BugReportPage> type("BugReportPage");

void BugReportPage::describe(Describe& t) {
  t.members<&BugReportPage::mailSender>().handlers<&BugReportPage::SendBugReport>();
}

}  // namespace velmora
