/*
 * Builds the subject of a support mail from a localized topic and the player's details.
 */
#include "features/settings/mail_sender.h"

#include "config/app_constants.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/support_link.h"

namespace velmora {

static const Registered<Mailsender> type("Mailsender");

void Mailsender::SendEmail(const std::string& subjectKey) {
  const auto& player = LocalPlayer::GetInstance();
  // The topic "Bug", name "sam", version "2.1" and code "x7" give "Bug _ sam _ 2.1 _ x7".
  const std::string subject = Localization::GetText(subjectKey) + " _ " + player.username + " _ " +
                              AppConstants::appVersion + " _ " + player.invitationCode;
  Utils::WriteToSupport(subject);
}

void Mailsender::describe(Describe& t) { t.handlers<&Mailsender::SendEmail>(); }

}  // namespace velmora
