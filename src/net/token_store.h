#pragma once
#include <string>

// The two sign-in tokens, held in memory for the requests and kept in protected storage for the next start,
// and the name that the player signed in with.
namespace velmora::Network {

const std::string& accessToken();   // sent with every request; empty when nobody has signed in
const std::string& refreshToken();  // sent only to renew the other

void SetJwtToken(const std::string& refreshToken, const std::string& accessToken);   // in memory
void SaveJwtToken(const std::string& refreshToken, const std::string& accessToken);  // in the storage
bool LoadJwtToken();  // from the storage into memory; false unless both are there

void SaveUserName(const std::string& userName);
std::string LoadUserName();  // empty when none was saved

}  // namespace velmora::Network
