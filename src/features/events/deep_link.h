#pragma once
#include <string>

// The links of cards in the inbox. Those with "goto" in them lead into the game:
//
//   goto?scene_name.shopscene
//   goto?scene_name.voucherscene&code=WELCOME
//   goto?scene_name.specialeventscene&special_url=https://host/page.html     while there is a special event
//
// and do nothing when they name anything else. All others are opened as any link (platform/links.h).
namespace velmora::DeepLink {

void StartLinking(const std::string& link);

}  // namespace velmora::DeepLink
