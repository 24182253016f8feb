/*
 * Looks a status code up in a fixed table and falls back to the number itself: 404 gives
 * "NotFound", 418 gives "418".
 */
#include "net/status_name.h"

#include <map>

namespace velmora {

std::string StatusName(int code) {
  // Built at the first call and shared by later ones; since it is constant, several threads may
  // read it at once. It has no entries for 1xx and 3xx, so a redirect such as 302 comes out as
  // "302".
  static const std::map<int, const char*> names = {
      {200, "OK"},
      {201, "Created"},
      {202, "Accepted"},
      {203, "NonAuthoritativeInformation"},
      {204, "NoContent"},
      {205, "ResetContent"},
      {206, "PartialContent"},
      {400, "BadRequest"},
      {401, "Unauthorized"},
      {402, "PaymentRequired"},
      {403, "Forbidden"},
      {404, "NotFound"},
      {405, "MethodNotAllowed"},
      {406, "NotAcceptable"},
      {407, "ProxyAuthenticationRequired"},
      {408, "RequestTimeout"},
      {409, "Conflict"},
      {410, "Gone"},
      {411, "LengthRequired"},
      {412, "PreconditionFailed"},
      {413, "RequestEntityTooLarge"},
      {414, "RequestUriTooLong"},
      {415, "UnsupportedMediaType"},
      {416, "RequestedRangeNotSatisfiable"},
      {417, "ExpectationFailed"},
      {426, "UpgradeRequired"},
      {500, "InternalServerError"},
      {501, "NotImplemented"},
      {502, "BadGateway"},
      {503, "ServiceUnavailable"},
      {504, "GatewayTimeout"},
      {505, "HttpVersionNotSupported"},
  };
  auto name = names.find(code);
  return name == names.end() ? std::to_string(code) : name->second;
}

}  // namespace velmora
