#pragma once
#include "net/network.h"

namespace velmora::LoginOtpRequest {

// Asks the server to send a one-time login code to this phone.
void RequestOTP(const std::string& phoneNumber, Network::JsonCallback successCallBack,
                Network::JsonCallback failureCallBack);

}  // namespace velmora::LoginOtpRequest
