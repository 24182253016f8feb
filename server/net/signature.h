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

}  // namespace velmora::server
