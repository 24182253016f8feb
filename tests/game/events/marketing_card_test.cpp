/*
 * Checks that a marketing card whose picture broke off in transit loads it when the card is shown
 * again later.
 */
#include "engine/resources.h"
#include "engine/scene_file.h"
#include "features/events/marketing_cell_view.h"
#include "support/content_fixture.h"

namespace velmora {

TEST_F(ContentTest, ACardAsksAgainForAPictureThatItCouldNotHave) {
  PictureServer server(keys().authority);
  const std::string picture = *Files::read(Resources::find(Resources::Kind::Picture, "icons/events"));
  server.put("/card.png", {.body = picture, .cutOff = true});
  auto event = std::make_shared<MarketingEventModel>();
  event->ParseEvent(Json::object({{"id", 1}, {"expired_at", 0}, {"image_url", server.address("/card.png")}}));
  // Set before the card gets the event.
  event->isEventSeen = true;

  Node& card = root.add(SceneFile::make("marketing_cell"));
  auto& view = card.need<MarketingCellView>();
  view.SetValues(event);
  player.settle();
  EXPECT_FALSE(view.image->texture());

  server.put("/card.png", {picture});
  // Switching the card on again is what triggers the new attempt; the clock moves 60 seconds on
  // first.
  card.setActive(false);
  Clock::advance(60);
  card.setActive(true);
  player.settle();
  EXPECT_TRUE(view.image->texture());
}

}  // namespace velmora
