#include "features/settings/social_media.h"

#include "core/settings.h"
#include "engine/describe.h"
#include "features/settings/deep_link_manager.h"
#include "features/settings/web_view.h"
#include "platform/links.h"

namespace velmora {

static const Registered<SocialMediaPage> type("SocialMediaPage");

void SocialMediaPage::GoToTelegram() { GoToURL(Settings::link("telegram")); }
void SocialMediaPage::GoToInstagram() { GoToURL(Settings::link("instagram")); }
void SocialMediaPage::GoToFacebook() { GoToURL(Settings::link("facebook")); }
void SocialMediaPage::GoToTwitter() { GoToURL(Settings::link("twitter")); }

// The phone's own programs know the networks. A page of the game server is shown here: the system's browser
// doesn't trust its certificate.
void SocialMediaPage::GoToURL(const std::string& url) {
  if (DeepLinkManager::IsOwnSite(url))
    WebView::Open(url);
  else
    Links::open(url);
}

void SocialMediaPage::describe(Describe& t) {
  using S = SocialMediaPage;
  t.handlers<&S::GoToTelegram, &S::GoToInstagram, &S::GoToFacebook, &S::GoToTwitter>();
}

}  // namespace velmora
