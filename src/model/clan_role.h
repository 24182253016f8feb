#pragma once

namespace velmora {

enum class ClanRole : int { ADMIN, MEMBER, OWNER };

}  // namespace velmora
