/*
 * Turns clan roles into the server's words and back by their position in one table.
 */
#include "model/clan/clan_role.h"

#include <array>

namespace velmora {

namespace {

// Must keep the order of ClanRole: index 2 is OWNER in both directions.
constexpr std::array kNames{"ADMIN", "MEMBER", "OWNER"};

}  // namespace

std::string nameOf(ClanRole role) { return kNames.at(static_cast<size_t>(role)); }

ClanRole readClanRole(const Json& roleName) {
  const auto text = roleName.toText();
  for (size_t i = 0; i < kNames.size(); ++i)
    if (text == kNames[i]) return static_cast<ClanRole>(i);
  throw JsonError("no role in a clan: " + text);
}

}  // namespace velmora
