/*
 * Works out from the clock which recurring event is on, and describes it in the player's language.
 * Calendar::present() does the reckoning. cards() and specialEvent() share kRiddleNights, so the
 * card and the event it leads to come and go together, while quizPass() follows kQuizWeeks.
 * Without a present occasion, or with the news switched off, each of them returns nothing.
 */
#include "server/news.h"

#include "core/text/text.h"

namespace velmora::server {

namespace {

constexpr int64_t kHour = 3600;
// Clients tell of a card and of what waits in the inbox in the same words, so their ids may not meet.
constexpr int64_t kFirstCard = 2'000'000'000;

constexpr Phrase kRiddleNight{"مساء الألغاز", "شب معما", "Riddle Night"};
constexpr Phrase kQuizWeek{"أسبوع المعرفة", "هفتهٔ دانایی", "Quiz Week"};
constexpr Phrase kCardTitle{"مساء الألغاز الليلة!", "امشب شب معماست!", "Tonight is Riddle Night!"};
constexpr Phrase kCardText{"خمسة ألغاز قصيرة لك ولأصدقائك. هل تعرف حلها كلها؟",
                           "پنج معمای کوتاه برای شما و دوستانتان. جواب همه را "
                           "می‌دانید؟",
                           "Five short riddles for you and your friends. Can you solve them all?"};
constexpr Phrase kCardButton{"اقرأ المزيد", "بیشتر بخوانید", "Read more"};

// One of those that come round.
struct Occasion {
  int64_t number, announced, starts, ends;
};

// Time is cut into periods of equal length, counted from the start of Unix time, and each holds
// one occasion. It has to end within its period, so startsAfter and lasts together may not exceed
// every: the number would move on and cut it short. Quiz weeks need 8 of their 14 days.
struct Calendar {
  int64_t every, startsAfter, lasts;  // in seconds, from midnight by UTC

  std::optional<Occasion> present(const World& world) const {
    // The division rounds down to the running period. 50 hours after the start of 1970, the riddle
    // nights are at number 1: announced at hour 48, starting at hour 66 and ending at hour 78.
    // From then until hour 96 there is none.
    const int64_t number = now() / every, announced = number * every, starts = announced + startsAfter;
    if (!world.switches.news || now() >= starts + lasts) return {};
    return Occasion{number, announced, starts, starts + lasts};
  }
};
constexpr Calendar kRiddleNights{2 * kDay, 18 * kHour, 12 * kHour};
constexpr Calendar kQuizWeeks{14 * kDay, kDay, 7 * kDay};

// The language stands in the path, where no link from the inbox can lose it.
std::string page(const World& world, const Player& player, const std::string& name) {
  return world.pages + nameOf(player.edition) + "/" + name + ".html";
}

// A name may hold blanks or "&", which would break the query, so it is encoded. The address
// already has its "?", and callers add more with "&", as quizPass() does.
std::string ownPage(const World& world, const Player& player, const std::string& name) {
  return page(world, player, name) + "?player_id=" + std::to_string(player.id) +
         "&username=" + percentEncoded(player.name);
}

// The number of the period serves as the id, so it stays the same through one occasion and changes
// with the next. The start may still lie ahead.
Json announcement(const Occasion& occasion, const char* title) {
  return Json::object({{"id", occasion.number},
                       {"title", title},
                       {"starting_time", occasion.starts},
                       {"ending_time", occasion.ends}});
}

}  // namespace

std::vector<Json> cards(World& world, const Player& player) {
  const auto night = kRiddleNights.present(world);
  if (!night) return {};
  const auto in = [&](const Phrase& phrase) { return phrase.in(player.edition); };
  Json card = Json::object(
      {{"id", kFirstCard + night->number},
       {"title", in(kCardTitle)},
       {"text", in(kCardText)},
       {"link_title", in(kCardButton)},
       {"link_url", "goto?scene_name.specialeventscene&special_url=" + page(world, player, "news")},
       {"image_url", world.pictures + "news/card.png"},
       {"expired_at", night->ends}});  // its link needs the special event
  // The time is that of the announcement and not of the call, so the card doesn't look new each
  // time somebody asks.
  return {Json::object({{"type", static_cast<int>(Event::MARKETING_EVENT)},
                        {"created_at", night->announced},
                        {"data", std::move(card)}})};
}

Json specialEvent(World& world, const Player& player) {
  const auto night = kRiddleNights.present(world);
  if (!night) return {};
  const std::string pictures = world.pictures + "news/riddle_night";
  return announcement(*night, kRiddleNight.in(player.edition))
      .set("web_url", ownPage(world, player, "riddle_night"))
      .set("bkg_url", pictures + ".png")
      .set("frg_url", pictures + "_lamp.png")
      .set("icon_url", pictures + "_moon.png")  // below the next one
      .set("icon_bkg_url", pictures + "_sign.png");
}

Json quizPass(World& world, const Player& player) {
  const auto week = kQuizWeeks.present(world);
  if (!week) return {};
  return announcement(*week, kQuizWeek.in(player.edition))
      .set("min_level", 1)
      .set("web_url", ownPage(world, player, "quiz_week") + "&start=" + std::to_string(week->starts))
      .set("bkg_url", world.pictures + "news/quiz_week.png")
      .set("no_cache", false)
      .set("created_at", week->announced)
      .set("updated_at", week->announced);
}

}  // namespace velmora::server
