// How many players the game server keeps up with: each has a connection of its own and sends a request every
// four seconds, as in a match between two, and 99 of 100 answers come within a tenth of a second.
#include <curl/curl.h>
#include <sys/resource.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <random>
#include <thread>

#include "core/cipher/payload_cipher.h"
#include "measure.h"
#include "support/line_program.h"
#include "temporary_folder.h"

using namespace velmora;
using std::chrono::duration;

namespace {

// Adds players in steps of 100, each with its own thread and libcurl handle, until the server
// answers too slowly or 1000 are reached. The players sign up and then play matches at a fixed
// pace, and post() hands the time of each request to the shared answers. The main thread opens a
// counting window after each step and reads from it the time that 99 of 100 answers stay below. At
// the end, ending must be set before the players are destroyed, since their destructors wait for
// the threads.
constexpr int kStep = 100, kMost = 1000;
constexpr double kPause = 4, kWanted = 0.1;

// Shared by the threads of the players, which add, and the main thread, which measures. Outside a
// window answers are dropped, so sign-ups of a new step don't count.
class Answers {  // of the answers that count
 public:
  void add(double seconds) {
    std::lock_guard guard(lock_);
    if (counting_) seconds_.push_back(seconds);
  }
  // What 99 of 100 answers of the next seconds stay below.
  double measure(double seconds) {
    count(true);
    std::this_thread::sleep_for(duration<double>(seconds));
    count(false);
    // Needs no lock: once counting_ is off, add() leaves seconds_ alone. Of 1000 answers this is
    // index 990, so 990 are no slower. At least one answer must have come in the window.
    const auto place = seconds_.begin() + static_cast<long>(seconds_.size() * 99 / 100);
    std::nth_element(seconds_.begin(), place, seconds_.end());
    return *place;
  }

 private:
  void count(bool on) {
    std::lock_guard guard(lock_);
    counting_ = on;
    if (on) seconds_.clear();
  }

  std::mutex lock_;
  bool counting_ = false;
  std::vector<double> seconds_;
};

Answers answers;
std::atomic<bool> ending = false;
std::atomic<int> failed = 0;

class Player {
 public:
  explicit Player(const Json& settings)
      : server_(settings["server.mena"].toText() + "/api/v1"),
        cipher_({settings["cipher.keyPart"].toText(), settings["cipher.saltPart"].toText(),
                 settings["cipher.initText"].toText()}) {
    curl_easy_setopt(line_, CURLOPT_CAINFO, settings["tls.authorityFile"].toText().c_str());
    curl_easy_setopt(line_, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(line_, CURLOPT_WRITEDATA, &reply_);
    curl_easy_setopt(
        line_, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* reply) {
          static_cast<std::string*>(reply)->append(data, size);
          return size;
        });
    // Last in the constructor, since play() uses the handle and the members at once. The thread
    // holds this, so a Player must stay where it was made.
    thread_ = std::thread([this] { play(); });
  }
  ~Player() {
    thread_.join();
    curl_easy_cleanup(line_);
  }

 private:
  Json post(const std::string& path, const std::string& form = "") {
    auto* headers = curl_slist_append(nullptr, "Accept-Language: ar");
    if (!token_.empty()) headers = curl_slist_append(headers, ("Authorization: Bearer " + token_).c_str());
    curl_easy_setopt(line_, CURLOPT_URL, (server_ + path).c_str());
    curl_easy_setopt(line_, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(line_, CURLOPT_POSTFIELDS, form.c_str());
    reply_.clear();
    const double start = bench::now();
    const bool came = curl_easy_perform(line_) == CURLE_OK;
    answers.add(bench::now() - start);
    curl_slist_free_all(headers);
    auto reply = Json::parse(reply_).value_or(Json());
    // A request fails if libcurl reports an error or the reply has no true status. Its time has
    // been added to the answers all the same.
    failed += !came || !reply["status"].toBool(false);
    return reply["data"];
  }

  void play() {
    std::mt19937 chance{std::random_device{}()};
    // Spreads the first requests over four seconds, so that the players of a step don't all send
    // at the same moment.
    std::this_thread::sleep_for(duration<double>(kPause) * std::uniform_real_distribution()(chance));
    token_ = post("/player/register/fast")["access_token"].toText("");
    for (auto next = std::chrono::steady_clock::now(); !ending;) {
      // Counted from the last planned time and not from the end of the request, so slow answers
      // don't lower the rate. A player who is late sends at once until the plan is met again.
      next += std::chrono::milliseconds(static_cast<int>(kPause * 1000));
      std::this_thread::sleep_until(next);
      move();
    }
  }

  // What comes next in a match; while the opponent plays, a look at something else and then at the match
  // again.
  void move() {
    enum { CanPlayFirst = 2, CanPlaySecond, Waiting };
    const int state = game_["state"].toInt(0);
    const auto id = "game_id=" + game_["id"].toText("");
    // The last round of the list is the one to answer, and it is submitted in this same move.
    if (state == CanPlaySecond) round_ = game_["rounds"][game_["rounds"].size() - 1];
    if (!round_.isNull()) {
      post("/question/submit", submission());
      round_ = {};
      // Keeps the next move from playing on the old state, until a fetch replaces game_.
      game_.set("state", Waiting);
    } else if (state == CanPlayFirst) {
      const auto category = std::to_string(161 + game_["rounds"].size());
      round_ = post("/game/setcategory", id + "&category_id=" + category)["round"];
    } else if (state == Waiting) {
      constexpr const char* kElsewhere[] = {"/player/load", "/player/friends", "/player/messages"};
      // Odd looks go elsewhere, even ones to the match: looks 1, 3 and 5 take load, friends and
      // messages, and 7 takes load again.
      if (++looks_ % 2)
        post(kElsewhere[looks_ / 2 % 3], "player_id=1");
      else
        game_ = post("/game/fetch", id)["game"];
    } else {
      game_ = post("/game/random")["game"];
    }
  }

  std::string submission() const {
    Json given = Json::array();
    for (const auto& question : round_["my_results"].items()) {
      const auto id = question["question_id"].toText();
      given.add(Json::object({{"question_id", question["question_id"]},
                              {"answer", 1},
                              {"hint", cipher_.XorTransform("-1", id)}}));
    }
    const auto all = Json::array({Json::object({{"answers", given}, {"round_id", round_["id"]}})}).dump();
    const std::unique_ptr<char, void (*)(void*)> encoded(curl_easy_escape(line_, all.c_str(), 0), curl_free);
    return std::string("submittedAnswers=") + encoded.get();
  }

  const std::string server_;
  const PayloadCipher cipher_;
  CURL* line_ = curl_easy_init();
  std::string token_, reply_;
  Json game_, round_;
  int looks_ = 0;
  std::thread thread_;
};

}  // namespace

int main() {
  // Called before any player's thread exists, as libcurl wants it.
  curl_global_init(CURL_GLOBAL_DEFAULT);
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Each player holds a socket, so the soft limit on open files is raised to the hard one.
  // Processes started later inherit it.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);

  const TemporaryFolder folder;
  const LineProgram server(
      {"velmora-server", "--test", "--port", "0", "--broker-port", "0", "--data", folder.path()},
      folder / "log");
  const auto settings = Json::parse(Files::read(folder / "settings.json").value()).value();
  // A deque, because emplace_back leaves the players already there in place while their threads
  // run.
  std::deque<Player> players;
  int kept = 0;
  while (kept < kMost) {
    for (int i = 0; i < kStep; ++i) players.emplace_back(settings);
    std::this_thread::sleep_for(duration<double>(2 * kPause));  // until all are signed up
    const double slowest = answers.measure(2 * kPause);
    std::fprintf(stderr, "%zu players: 99%% of the answers within %.0f ms\n", players.size(), slowest * 1000);
    if (slowest > kWanted) break;
    // Reached only if the step was fast enough: if 400 players are too slow, 300 is printed.
    kept += kStep;
  }
  ending = true;
  players.clear();
  if (failed) std::fprintf(stderr, "%d requests failed\n", failed.load());
  bench::print("server.players", kept, "players");
  return failed > 0;
}
