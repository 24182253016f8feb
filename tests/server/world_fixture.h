#pragma once
#include <gtest/gtest.h>

#include "core/clock.h"
#include "server/net/requests.h"
#include "temporary_folder.h"

namespace velmora::server {

// The rules without network and broker, on a clock that the test moves.
struct WorldTest : testing::Test {
  TemporaryFolder folder;
  std::vector<std::pair<std::string, Json>> published;  // topics and messages
  World world{{.database = ":memory:",
               .questions = SOURCE_DIR "/server/data",
               .outbox = folder.path(),
               .secret = "secret",
               .cipher = {"ABCDEFGHIJ", "KLMNOPQRST", "abcdef"},
               .videoCipher = {"UVWXYZABCD", "EFGHIJKLMN", "abcdef"},
               .publish = [this](const auto& topic, const auto& message) {
                 published.emplace_back(topic, Json::parse(message).value());
               }}};
  std::function<void()> meanwhile = [] {};  // runs whenever the world is free during slow work
  Requests requests{world, [this](const auto& work) {
                      work();
                      meanwhile();
                    }};

  WorldTest() { Clock::hold(1'800'000'000'000, "UTC"); }
  ~WorldTest() override { Clock::release(); }

  std::string language = "en";  // of the phone from which the next requests come
  // As somebody who is signed in, or as a stranger.
  Json post(const std::string& path, const Json& form = Json::object(), const std::string& token = "") {
    return requests.answer({path, form, token, language}).body;
  }
  std::string signUp(const std::string& device) {
    return post("/player/register/fast", Json::object({{"UDID", device}}))["data"]["access_token"].toText();
  }
};

}  // namespace velmora::server
