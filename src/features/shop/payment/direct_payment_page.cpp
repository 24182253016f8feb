/*
 * Opens the payment page in a web view and looks at each address it loads until one carries a
 * result. The view is then closed, and the result, if it is a JSON object, goes to `paid`;
 * anything else loads the player anew and goes to `failed`.
 */
#include "features/shop/payment/direct_payment_page.h"

#include "core/localization.h"
#include "core/percent_decoded.h"
#include "ui/app_link.h"
#include "ui/web_view.h"

namespace velmora {

namespace {

// Kept outside the function because the callback for loaded pages is made before Open returns the
// view it has to close.
Ref<WebView> webView;

// The scheme and host, up to the first slash, question mark or hash. Without https it is empty.
std::string siteOf(const std::string& address) {
  constexpr std::string_view kSecure = "https://";
  return address.starts_with(kSecure) ? address.substr(0, address.find_first_of("/?#", kSecure.size())) : "";
}

}  // namespace

std::string DirectPaymentPage::ResultIn(const std::string& address, const std::string& paymentUrl) {
  constexpr std::string_view kMarker = "?result=";
  const size_t marker = address.find(kMarker);
  // The test for an empty site is needed as well: two addresses without https would both give ""
  // and count as equal.
  if (marker == std::string::npos || siteOf(address).empty() || siteOf(address) != siteOf(paymentUrl))
    return {};
  const size_t begin = marker + kMarker.size();
  // Cut first and decoded afterwards, so that an encoded marker inside the value doesn't end it.
  // Of "?result=A?result=B" only A is taken; without a second marker, substr stops at the end of
  // the text.
  return percentDecoded(address.substr(begin, address.find(kMarker, begin) - begin));
}

void DirectPaymentPage::OpenPaymentUrl(const std::string& url, Callback<const Json&> paid,
                                       Callback<const std::string&> failed) {
  auto loaded = [url, paid = paid.pinned(), failed = failed.pinned()](const std::string& address) {
    const std::string text = ResultIn(address, url);
    if (text.empty()) return;
    webView->Close();
    const auto result = Json::parse(text);
    if (result && result->isObject()) return paid(*result);
    appLink.loadPlayer();
    failed(Localization::GetText("Prandel_Purchase_Error_Unknown"));
  };
  webView = WebView::Open(url, {.OnBackCallback = [] { appLink.loadPlayer(); },
                                .OnLoadedCallback = loaded,
                                .isWebviewBackActive = false});
  if (webView) webView->node().add<OutlastsAbsence>();  // the bank sends a code, or asks in an app of its own
}

}  // namespace velmora
