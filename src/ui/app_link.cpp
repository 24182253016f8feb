#include "ui/app_link.h"

#include "engine/describe.h"

namespace velmora {
namespace {

class OutlastsAbsence : public Component {
 public:
  void enabled() override { ++appLink.outlastingScreens; }
  void disabled() override { --appLink.outlastingScreens; }
};

const Registered<OutlastsAbsence> type("OutlastsAbsence");

}  // namespace
}  // namespace velmora
