#pragma once
#include <memory>

#include "model/request.h"

namespace velmora {

// Sends a request that no screen waits for, such as one for what was missed while the channel was away. The
// network may have been back only for a moment: it is sent again, after growing pauses, until the server has
// replied.
//
//   asking_ = untilReply({this, [](Page& page, const Reply& again) { page.game->GameFetch({}, again); }});
//
// `again` is the callback for its failure. It goes on as long as what is returned is kept, so a newer
// question takes the place of an older one, and a page's own ends with the page.
using Asking = std::shared_ptr<void>;
[[nodiscard]] Asking untilReply(Callback<const Reply&> ask);

}  // namespace velmora
