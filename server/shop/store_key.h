#pragma once
#include <memory>
#include <string>
#include <string_view>

struct evp_pkey_st;

namespace velmora::server {

// With it the phone's store signs what it has sold. Clients know only its public half.
class StoreKey {
 public:
  explicit StoreKey(const std::string& file = "");  // made when it isn't there; without a file it isn't kept

  std::string publicKey() const;                        // Base64 DER
  std::string signedText(std::string_view text) const;  // "text.signature"
  // What was signed; empty for anything else.
  std::string read(std::string_view signedText) const;

 private:
  std::shared_ptr<evp_pkey_st> key_;
};

}  // namespace velmora::server
