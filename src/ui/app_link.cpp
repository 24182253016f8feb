/*
 * Registers the OutlastsAbsence component with the engine under its own name.
 */
#include "ui/app_link.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<OutlastsAbsence> type("OutlastsAbsence");

}  // namespace velmora
