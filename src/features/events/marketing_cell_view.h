#pragma once
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/events/marketing_event_model.h"

namespace velmora {

// A card of the game's makers in the inbox. It reports itself seen once all of it has been in view.
class MarketingCellView : public Component {
 public:
  Ref<Label> title, description, buttonText;
  Ref<Image> image;   // in a frame that shows something else until the picture is there
  Ref<Node> picture;  // that frame
  Ref<Button> button;

  void SetValues(std::shared_ptr<MarketingEventModel> event);

  void enabled() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void LoadPicture();
  bool CheckVisibilty() const;
  void OnSeenReported(bool success);

  std::shared_ptr<MarketingEventModel> event_;
  bool reportPending_ = false;
  double pause_ = 0, nextReport_ = 0;  // after a failure, in seconds; twice as long each time
};

}  // namespace velmora
