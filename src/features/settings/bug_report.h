#pragma once
#include <string>

#include "features/settings/mail_sender.h"

namespace velmora {

// Where a player says what a problem is about, and then writes to the support.
class BugReportPage : public Component {
 public:
  Ref<Mailsender> mailSender;

  void SendBugReport(const std::string& subjectKey) { mailSender->SendEmail(subjectKey); }

  static void describe(Describe& t);
};

}  // namespace velmora
