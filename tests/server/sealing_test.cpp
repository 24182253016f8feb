/*
 * Seals questions in a round view and opens them again with the same cipher, under three different
 * key parts. For each category it takes the questions that leastSeen returns and compares id,
 * text, answer and choices with the stored question.
 */
#include <gtest/gtest.h>

#include "server/questions/asking.h"
#include "server/views.h"
#include "temporary_folder.h"

using namespace velmora;
using namespace velmora::server;

// The cipher loses a first letter under some keys. Whatever the keys, the player has to read every question.
TEST(Sealing, EveryQuestionComesBackWhole) {
  for (const char* keyPart : {"ABCDEFGHIJ", "qwertyuiop", "ZZyyXXwwVV"}) {
    World world({.database = ":memory:",
                 .questions = SOURCE_DIR "/server/data",
                 .secret = "secret",
                 .cipher = {keyPart, "KLMNOPQRST", "abcdef"}});
    world.work([&] {
      auto& player = world.add(Player{.name = "Reader"});
      for (const auto& category : world.questions.categories()) {
        // The view and the comparison have to use the same language, so the player takes on the
        // category's edition first.
        player.edition = category.edition;
        for (const Json& row : leastSeen(world, category.id, player.id)) {
          const Question question = world.question(row["id"].toInt64());
          Game game{
              .players = {player.id, 0},
              .rounds = {{.category = category.id, .questions = {question.id, question.id, question.id}}}};
          auto sealed = roundView(world, game, 0, 0, Seal::Everything)["questions"][0];
          // The id is opened with an empty second argument. The other fields need the opened id
          // there, so it has to be read first.
          auto read = [&](const Json& token, const std::string& id) {
            return world.cipher.Decrypt(token.toText(), id);
          };
          auto id = read(sealed["id_enc"], "");
          ASSERT_EQ(id, std::to_string(question.id));
          // Text and choices are Base64 beneath the cipher, while the answer and the percentages
          // are plain numbers.
          ASSERT_EQ(PayloadCipher::FromBase64(read(sealed["question"], id)),
                    question.text.in(category.edition));
          ASSERT_EQ(read(sealed["answer"], id), std::to_string(question.correct));
          int sum = 0;
          for (int i = 0; i < 4; ++i) {
            ASSERT_EQ(PayloadCipher::FromBase64(read(sealed["choices"][i], id)),
                      question.choices[static_cast<size_t>(i)].in(category.edition));
            sum += Json(read(sealed["answer_percentage"][i], id)).toInt();
          }
          // The four shares must add up to exactly 100, so rounding may not lose or add a point.
          ASSERT_EQ(sum, 100);
        }
      }
    });
  }
}
