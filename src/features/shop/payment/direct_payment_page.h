#pragma once
#include <string>

#include "core/json.h"
#include "engine/action.h"

// Paying on a web page, inside the game. The page ends at an address that tells what the player has got.
namespace velmora::DirectPaymentPage {

// One of the two runs, or none when the player closes the page: then they are loaded anew, since they may
// have paid by then.
void OpenPaymentUrl(const std::string& url, Callback<const Json&> paid, Callback<const std::string&> failed);

// What follows the marker in an address of the payment site; empty for all others, and for those on the way
// there. Only the site that was opened is believed: its pages lead to banks and others.
std::string ResultIn(const std::string& address, const std::string& paymentUrl);

}  // namespace velmora::DirectPaymentPage
