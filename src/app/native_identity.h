#pragma once
#include <array>
#include <functional>
#include <string>

namespace velmora {

// What the maker's other apps on a phone know about its owner, through a plug-in of the phone. A desktop has
// none, and this edition doesn't ask for it. Nothing of it may reach a log.
class NativeIdentityBridge {
 public:
  struct Plugin {
    std::function<std::string()> getUniqueIdentifier;           // empty when it knows none
    std::function<std::array<std::string, 2>()> loadJwtTokens;  // access token, refresh token
  };
  inline static std::function<Plugin()> findPlugin;  // throws when the phone has none

  NativeIdentityBridge() { SetupNativePlugin(); }

  std::string GetUniqueIdentifier() const;
  std::array<std::string, 2> LoadJwtTokens();  // empty ones without a plug-in

 private:
  void SetupNativePlugin();

  Plugin plugin_;
  std::array<std::string, 2> tokens_;
};

}  // namespace velmora
