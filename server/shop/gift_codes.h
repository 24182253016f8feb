#pragma once
#include <cstdint>
#include <vector>

#include "server/shop/packages.h"

namespace velmora::server {

struct GiftCode {
  const char* code;    // read without regard to capitals
  const char* brings;  // for --help
  Goods goods;
  std::vector<int64_t> avatarParts;
};

// Each can be used once by every player.
const std::vector<GiftCode>& giftCodes();

}  // namespace velmora::server
