#pragma once
#include "core/json.h"

namespace velmora::JsonUtil {

// Asked before an optional key is read: absent, null, "", [] and {} all mean that there is no value.
inline bool IsNullOrEmpty(const Json& value) { return value.empty(); }

}  // namespace velmora::JsonUtil
