/*
 * Holds the two tokens in memory and moves them to and from protected storage. Setting and saving
 * are separate steps: SetJwtToken changes just the memory, SaveJwtToken just the storage.
 * LoadJwtToken also brings over tokens that still lie in pieces in the game's rows.
 */
#include "net/token_store.h"

#include "net/game_link.h"
#include "platform/protected_storage.h"

namespace velmora::Network {

namespace {

constexpr auto kRefresh = "refreshToken", kAccess = "accessToken";
constexpr int kUserNameRow = 5;
std::string refresh, access;

// Earlier versions cut each token into three pieces; one without its first piece is lost.
std::string join(int first, int last) {
  auto token = gameLink.lastRow(first).value_or("");
  if (token.empty()) return {};
  // join(1, 1) reads rows 1 and 2 and clan row 1; join(3, 2) reads rows 3 and 4 and clan row 2.
  return token + gameLink.lastRow(first + 1).value_or("") + gameLink.clanMembersRow(last).value_or("");
}

}  // namespace

const std::string& accessToken() { return access; }
const std::string& refreshToken() { return refresh; }

void SetJwtToken(const std::string& newRefresh, const std::string& newAccess) {
  refresh = newRefresh;
  access = newAccess;
}

void SaveJwtToken(const std::string& newRefresh, const std::string& newAccess) {
  ProtectedStorage::write(kRefresh, newRefresh);
  ProtectedStorage::write(kAccess, newAccess);
}

bool LoadJwtToken() {
  SetJwtToken(ProtectedStorage::read(kRefresh), ProtectedStorage::read(kAccess));
  if (refresh.empty() || access.empty()) {
    SetJwtToken(join(1, 1), join(3, 2));
    // Memory may still hold one of the two tokens here.
    if (refresh.empty() || access.empty()) return false;
    // Saved before the rows go, or the tokens would for a moment exist in memory alone.
    SaveJwtToken(refresh, access);
    gameLink.deleteTokenRows();  // they held the tokens in clear
  }
  return true;
}

void SaveUserName(const std::string& userName) { gameLink.saveUserName(userName); }
std::string LoadUserName() { return gameLink.lastRow(kUserNameRow).value_or(""); }

}  // namespace velmora::Network
