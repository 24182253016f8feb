#pragma once
#include <string>

#include "core/json.h"

namespace velmora {

enum class ClanRole : int { ADMIN, MEMBER, OWNER };

std::string nameOf(ClanRole role);            // the server's word, and the key of the role's text
ClanRole readClanRole(const Json& roleName);  // throws JsonError for anything else

}  // namespace velmora
