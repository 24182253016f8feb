/*
 * Renders the play page of a clan round with wide clan names and three-digit scores, to show that
 * the header has room for them. One JSON round serves twice: the test builds a round from it and
 * plays that through, and the game builds its own from the same data.
 */
#include "features/clangame/clan_game_play.h"
#include "model/local_player.h"
#include "support/clan_data.h"
#include "support/template_pictures.h"

using namespace velmora;

namespace {

struct ClanRoundScreen : TemplatePictures {};

Json question(int64_t id) {
  return Json::object({{"id", id},
                       {"question", "ما عاصمة المغرب؟"},
                       {"category_id", 1},
                       {"type", "text"},
                       {"choices", Json::array({"الرباط", "فاس", "طنجة", "أغادير"})},
                       {"answer", 1},
                       {"time", 20}});
}

}  // namespace

TEST_P(ClanRoundScreen, HasRoomForLongNamesAndHighScores) {
  LocalPlayer::GetInstance().id = 7;
  auto dealt = Json::object(
      {{"id", 31}, {"number", 1}, {"category_id", 1}, {"our_player", ClanData::player(7, "ليلى")}});
  for (int i = 0; i < 10; ++i) {
    // Neither list is in the object yet, so at has to create it on first use. Each question gets
    // one unanswered result, which keeps the two lists in step.
    dealt.at("questions").add(question(900 + i));
    dealt.at("my_results").add(Json::object({{"answer", -1}, {"status", 0}}));
  }
  const auto round = std::make_shared<ClanRoundModel>(dealt, false);
  const auto game = std::make_shared<ClanGame>(
      Json::object(
          {{"game", Json::object({{"id", 5},
                                  {"updated_at", 0},
                                  {"my_score", 178},
                                  {"opponent_score", 169},
                                  {"state", "PLAYING"},
                                  {"opponent", Json::object({{"id", 9}, {"title", "فرسان الصحراء والبحر"}})},
                                  {"created_at", 0},
                                  {"ending_time", 0},
                                  {"rounds", Json::array({dealt})}})}}),
      AbstractClanModel(Json::object({{"id", 8}, {"title", "Wonderful Desert WWW"}})));
  for (int i = 0; i < 10; ++i) {  // one was left open
    round->AdvanceQuestion();
    // Records choices 0, 1, 2, none, 0, 1, 2, 3, 0, 1. Choice 0 is the right one, so the page
    // shows three right answers, six wrong ones and one left open.
    if (i != 3) round->RecordAnswer(i % 4);
  }
  instantiate("clan_game_play", page).need<ClanGamePlayController>().Setup(round, game, {});
  picture("clan-round");
  LocalPlayer::ResetInstance();
}

IN_EVERY_LANGUAGE(ClanRoundScreen);
