/*
 * Chooses the help by the current language: a link from the settings for Ar and Fa, a new mail to
 * the supportMail address for Eng.
 */
#include "platform/support_link.h"

#include "core/localization.h"
#include "core/settings.h"
#include "platform/links.h"

namespace velmora {

void Utils::OpenSupportLink() {
  switch (Localization::currentLanguage) {
    case Language::Ar:
      Links::open(Settings::link("faqInternational"));
      return;
    case Language::Fa:
      Links::open(Settings::link("start"));
      return;
    case Language::Eng:
      Links::open("mailto:" + Settings::text("supportMail") + "?subject=");
      return;
  }
}

}  // namespace velmora
