#pragma once
#include <string>
#include <string_view>

// Signs texts with a secret, so that the server can hand them out and know them again without keeping them.
// The broker's rules use it too.
namespace velmora::server {

std::string sign(std::string_view secret, std::string_view text);  // 64 hexadecimal digits
// Takes equally long for a right and a wrong one.
bool same(std::string_view a, std::string_view b);

// The password of the real-time channel, made for one sign-in of one player. It begins with the session.
std::string chatToken(std::string_view secret, std::string_view player, std::string_view session);
bool isChatToken(std::string_view secret, std::string_view player, std::string_view token);

// Whether a session knows the latest password, by the numbers of changes. After a backup was restored it is
// ahead of its player, though never as far as a stranger's, since the numbers begin at drawn ones.
constexpr bool isCurrent(int session, int player) { return session >= player && session - player < 1000; }

}  // namespace velmora::server
