/*
 * Checks the saved state of one game, a JSON object in a file that only the same player on the
 * same installation can load. Most checks open a fresh GameFile, so they see what was stored and
 * not what an object still remembers.
 */
#include "storage/game_file.h"

#include "storage_fixture.h"

using namespace velmora;

namespace {

Json game(int index) { return Json::object({{"questions", "ما عاصمة المغرب؟"}, {"index", index}}); }

struct GameFiles : StorageTest {
  static constexpr auto path = "TournamentGames/8123.bin";
  // Gives 0 when nothing can be loaded, which is why the games saved here are numbered from 1.
  static int stored(int64_t player) {
    auto state = GameFile(path, player).Load();
    return state ? (*state)["index"].toInt() : 0;
  }
};

}  // namespace

TEST_F(GameFiles, TheLastStateIsThereWhenTheGameGoesOn) {
  EXPECT_EQ(stored(7), 0);
  {
    GameFile file(path, 7);
    for (int i = 1; i <= 20; ++i) file.Save(game(i));
    EXPECT_EQ((*file.Load())["questions"].toText(), "ما عاصمة المغرب؟");
    file.Save(game(21));
  }
  EXPECT_EQ(stored(7), 21);
  GameFile(path, 7).Delete();
  EXPECT_EQ(stored(7), 0);
}

TEST_F(GameFiles, NobodyElseReadsTheAnswers) {
  GameFile(path, 7).Save(game(1));
  EXPECT_EQ(stored(8), 0) << "another player on this device";
  EXPECT_EQ(Files::read(file(path))->find("index"), std::string::npos);

  const auto bytes = Files::read(file(path)).value();
  TemporaryFolder elsewhere;
  // Path, player and bytes stay the same and only the home folder changes, so these three must not
  // be enough to read the state.
  Files::setHome(elsewhere.path());
  Files::write(file(path), bytes);
  EXPECT_EQ(stored(7), 0) << "another installation";
}

TEST_F(GameFiles, ADamagedFileCountsAsNone) {
  GameFile(path, 7).Save(game(1));
  damage(path);
  EXPECT_EQ(stored(7), 0);
  GameFile(path, 7).Save(game(2));
  EXPECT_EQ(stored(7), 2);
}
