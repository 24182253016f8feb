#include "features/settings/social_media.h"

#include "core/settings.h"
#include "engine/describe.h"
#include "platform/links.h"

namespace velmora {

static const Registered<SocialMediaPage> type("SocialMediaPage");

void SocialMediaPage::GoToTelegram() { Links::open(Settings::link("telegram")); }
void SocialMediaPage::GoToInstagram() { Links::open(Settings::link("instagram")); }
void SocialMediaPage::GoToFacebook() { Links::open(Settings::link("facebook")); }
void SocialMediaPage::GoToTwitter() { Links::open(Settings::link("twitter")); }

void SocialMediaPage::describe(Describe& t) {
  using S = SocialMediaPage;
  t.handlers<&S::GoToTelegram, &S::GoToInstagram, &S::GoToFacebook, &S::GoToTwitter>();
}

}  // namespace velmora
