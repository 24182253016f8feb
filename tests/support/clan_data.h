/*
 * Builds the JSON of a reply about a clan. A test adds entries made by member() to the members,
 * appends to the feed with say and happen, and calls reply for the whole. Messages and events draw
 * their ids from one counter, so the ids follow the order of the calls across both lists, whatever
 * times are passed.
 */
#pragma once
#include <string>
#include <vector>

#include "core/json.h"

namespace velmora {

// A clan as the server sends it, with a feed of any length.
struct ClanData {
  int64_t id = 12;
  Json members = Json::array(), messages = Json::array(), events = Json::array();

  // Each with a face of their own.
  static Json player(int64_t id, const std::string& name) {
    // The face depends on the id alone, so it is the same in every run. Id 7 gets face 62, eyes
    // 50, mouth 70, hair 103 and special 1; an id divisible by 3, such as 9, gets special 203. The
    // id must be small enough for its product with 11 to fit an int.
    const int face = static_cast<int>(id);
    return Json::object({{"id", id},
                         {"name", name},
                         {"score", 1000 - id},
                         {"avatar", Json::object({{"face_id", 61 + face % 6},
                                                  {"eye_id", 1 + face * 7 % 60},
                                                  {"mouth_id", 67 + face * 5 % 32},
                                                  {"hair_id", 100 + face * 11 % 74},
                                                  {"special_id", face % 3 ? 1 : 194 + face % 40}})}});
  }
  // Somebody who has played no round and donated nothing yet, and may play once.
  static Json member(int64_t id, const std::string& name, const char* role) {
    return Json::object({{"player", player(id, name)},
                         {"role", role},
                         {"current_played_rounds_count", 0},
                         {"player_today_donation", 0},
                         {"player_weekly_donation", 0},
                         {"today_donation", 0},
                         {"weekly_donation", 0},
                         {"allowed_play_times", 1},
                         {"is_active", true}});
  }
  // The time is stored as given and nothing is sorted, so messages stay in the order of the calls.
  void say(int64_t sender, const std::string& text, int64_t at) {
    messages.add(Json::object({{"id", nextId_++},
                               {"type", 103},
                               {"sender", sender},
                               {"timestamp", at},
                               {"message", Json::object({{"text", text}})}}));
  }
  int64_t happen(int type, Json data, int64_t at, const char* joinType = "NORMAL") {
    events.add(Json::object(
        {{"id", nextId_}, {"type", type}, {"created_at", at}, {"join_type", joinType}, {"data", data}}));
    // The counter moves on only after its value is taken, so the caller gets the very id that the
    // event carries.
    return nextId_++;
  }
  // The size is counted from the members, so the two agree. The owner is fixed as 2, whoever is
  // among the members, and the feed stands beside the clan, not inside it.
  Json reply() const {
    return Json::object({{"clan", Json::object({{"id", id},
                                                {"title", "بوم الليل"},
                                                {"size", static_cast<int64_t>(members.size())},
                                                {"owner_id", 2},
                                                {"type", "PRIVATE"},
                                                {"max_size", 38},
                                                {"min_level", 6},
                                                {"coins", 0},
                                                {"updated_at", 0},
                                                {"next_war_start_at", 0},
                                                {"waiting_for_opponent", false},
                                                {"members", members}})},
                         {"new_messages", messages},
                         {"new_events", events}});
  }

 private:
  int64_t nextId_ = 100;
};

}  // namespace velmora
