#include "storage/game_file.h"

#include "core/cipher/aes_cipher.h"
#include "core/cipher/random_text.h"
#include "core/files.h"
#include "core/log.h"
#include "core/serial_queue.h"
#include "platform/protected_storage.h"

namespace velmora {
namespace {

constexpr auto kOwner = "owner";

// One for each installation, made when it is needed first.
std::string key() {
  constexpr auto kName = "gameFileKey";
  auto key = ProtectedStorage::read(kName);
  if (!key.empty()) return key;
  key = randomText(32, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789");
  ProtectedStorage::write(kName, key);
  return key;
}

// One for all of them, since a game that is fetched anew has another object for the same file. It outlasts
// whatever static object may still hold a game.
SerialQueue& worker() {
  static auto& queue = *new SerialQueue;
  return queue;
}

}  // namespace

GameFile::GameFile(const std::string& path, int64_t owner)
    : path_(Files::dataFolder() + "/" + path), owner_(owner), key_(key()) {}

GameFile::~GameFile() { worker().wait(); }

void GameFile::Save(Json state) {
  state.set(kOwner, owner_);
  worker().run(
      [this, state = std::move(state)] { Files::write(path_, AesCipher::Encrypt(state.dump(), key_)); });
}

std::optional<Json> GameFile::Load() {
  worker().wait();
  const auto bytes = Files::read(path_);
  if (!bytes) return {};
  try {
    auto state = Json::parse(AesCipher::Decrypt(*bytes, key_));
    if (state && (*state)[kOwner].toInt64(0) == owner_) return state;
  } catch (const CipherError&) {
    Log::warning("a stored game can't be read");
  }
  return {};
}

void GameFile::Delete() {
  worker().wait();
  Files::remove(path_);
}

}  // namespace velmora
