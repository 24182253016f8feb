/*
 * Leads players to help by their language: two get a web page, the third a mail to write.
 */
#include "ui/support_link.h"

#include "core/localization.h"
#include "core/settings.h"
#include "core/text/text.h"
#include "platform/links.h"
#include "ui/popup_view.h"

namespace velmora {

void Utils::OpenSupportLink() {
  // Without a default case, a newly added language opens nothing until it gets its own case here.
  switch (Localization::currentLanguage) {
    case Language::Ar:
      Links::open(Settings::link("faqInternational"));
      return;
    case Language::Fa:
      Links::open(Settings::link("start"));
      return;
    case Language::Eng:
      WriteToSupport("");
      return;
  }
}

void Utils::WriteToSupport(const std::string& subject) {
  const std::string address = Settings::text("supportMail");
  // Encoding keeps signs such as & or # in the subject from ending it early.
  if (!Links::open("mailto:" + address + "?subject=" + percentEncoded(subject)))
    tell("CallSupport", Localization::GetText("Write_To_Support", {{"$$address", address}}));
}

}  // namespace velmora
