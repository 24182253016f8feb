/*
 * Sends the phone number as a single form field to the server's path for generating codes, and
 * leaves the outcome to the caller's two callbacks.
 */
#include "net/login_otp_request.h"

#include "config/request_names.h"
#include "config/server_paths.h"

namespace velmora::LoginOtpRequest {

void RequestOTP(const std::string& phoneNumber, Network::JsonCallback successCallBack,
                Network::JsonCallback failureCallBack) {
  Network::Post(AppConstants::baseUrl + ServerPaths::authGenerateOtp, {{"phone_number", phoneNumber}},
                RequestNames::sendLoginOTP, successCallBack, failureCallBack);
}

}  // namespace velmora::LoginOtpRequest
