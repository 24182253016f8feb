#pragma once
#include "features/shop/giftcode/gift_voucher_service.h"

namespace velmora::VoucherManager {

// Shows rewards one by one: the next comes when the one before it is closed, in whatever way.
void ManageVouchers(const GiftRewards& rewards);

}  // namespace velmora::VoucherManager
