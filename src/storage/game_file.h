#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "core/json.h"

namespace velmora {

// A game that was interrupted, or is still to be sent, in a file of its own. It holds right answers, so only
// this installation can read it, and only for the player whose game it is. Main thread only.
//
//   GameFile file("TournamentGames/8123.bin", me.id);
//   file.Save(game.state());
class GameFile {
 public:
  GameFile(const std::string& path, int64_t owner);  // below the data folder
  ~GameFile();
  GameFile(const GameFile&) = delete;
  GameFile& operator=(const GameFile&) = delete;

  // Replaces what is there with that object, on a worker. The destructor waits for it.
  void Save(Json state);
  // As of all saves asked for so far, whoever did. None when there is none that can be read, or it is
  // somebody else's.
  std::optional<Json> Load();
  void Delete();

 private:
  std::string path_;
  int64_t owner_;
  std::string key_;
};

}  // namespace velmora
