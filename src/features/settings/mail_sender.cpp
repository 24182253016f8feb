#include "features/settings/mail_sender.h"

#include "config/app_constants.h"
#include "core/localization.h"
#include "core/settings.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "platform/links.h"

namespace velmora {

static const Registered<Mailsender> type("Mailsender");

void Mailsender::SendEmail(const std::string& subjectKey) {
  const auto& player = LocalPlayer::GetInstance();
  const std::string subject = Localization::GetText(subjectKey) + " _ " + player.username + " _ " +
                              AppConstants::appVersion + " _ " + player.invitationCode;
  Links::open("mailto:" + Settings::text("supportMail") + "?subject=" + percentEncoded(subject));
}

void Mailsender::describe(Describe& t) { t.handlers<&Mailsender::SendEmail>(); }

}  // namespace velmora
