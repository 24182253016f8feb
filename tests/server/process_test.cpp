/*
 * Runs the built server as a child process in a temporary folder and checks what lasts, is mended
 * or is refused from one start to the next. start() and stop() bracket one life of the server and
 * learn about it through files alone: its output goes to "ready", and its port and keys are read
 * back from settings.json. As id holds one process, each start() needs its stop() before the next.
 * Some tests do without that child and build the authority, web server or LocalServer in their own
 * process.
 */
#include <curl/curl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <openssl/pem.h>

#include <csignal>
#include <thread>

#include "core/settings.h"
#include "server/net/web_server.h"
#include "support/local_server.h"
#include "support/player_client.h"
#include "variable.h"

using namespace velmora;

namespace {

// The server as a user starts it, in a folder that lasts.
struct Process : testing::Test {
  TemporaryFolder folder;
  // The child that stop() signals. While it is 0, kill() would signal the whole process group of
  // the test, so stop() needs a start() before it.
  int id = 0;

  void start() {
    // The file of an earlier start already says "is ready", so wait() below would return before
    // the new server is up.
    std::filesystem::remove(folder / "ready");
    id = fork();
    if (id == 0) {
      int output = open((folder / "ready").c_str(), O_WRONLY | O_CREAT, 0600);
      for (int stream : {STDOUT_FILENO, STDERR_FILENO}) dup2(output, stream);
      execl(BUILD_DIR "/velmora-server", "velmora-server", "--port", "0", "--broker-port", "0", "--data",
            folder.path().c_str(), nullptr);
      // Reached only when execl fails. _exit skips the exit handlers and buffers that the child
      // has copied from the test program.
      _exit(127);
    }
    // The file may not exist yet; it then reads as an empty text and the polling goes on.
    wait([&] { return Files::read(folder / "ready").value_or("").find("is ready") != std::string::npos; });
  }
  void stop() {
    kill(id, SIGTERM);
    int status = -1;
    waitpid(id, &status, 0);
    // This is the raw status of waitpid, so 0 means a regular exit with code 0. A server that the
    // signal itself had killed would fail here, and the output is shown as the reason.
    EXPECT_EQ(status, 0) << Files::read(folder / "ready").value_or("");
  }
  // What it says when it doesn't start.
  std::string complaint(const std::string& options) const {
    const std::string said = folder / "said";
    // std::system waits until the server ends, so the options must be ones that it refuses; a
    // server that did start would block the test here. Only standard error is caught.
    const int status = std::system((BUILD_DIR "/velmora-server " + options + " 2>" + said).c_str());
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) > 0) << status;
    return Files::read(said).value_or("");
  }
  // Polls every 5 ms for up to 2000 times, about ten seconds, and then asks once more to report
  // the result. The condition is therefore called repeatedly and must not change what it looks at.
  static void wait(const std::function<bool()>& done) {
    for (int i = 0; i < 2000 && !done(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_TRUE(done());
  }
  std::string settings() const { return folder / "settings.json"; }
  bool brokerAnswers() const {
    int probe = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port =
        htons(static_cast<uint16_t>((*Json::parse(*Files::read(settings())))["mqtt.port"].toInt()));
    // connect returns 0 on success, hence the negation. The port is read from the settings at each
    // call, so the file must exist.
    bool answers = !connect(probe, reinterpret_cast<sockaddr*>(&address), sizeof address);
    close(probe);
    return answers;
  }
};

// That certificate, signed anew, as if its time were over.
std::string outdated(const std::string& file, const std::string& authorityKeyFile) {
  // OpenSSL's PEM readers for certificates and keys take the same four arguments, so one lambda
  // serves both. The caller owns the result and frees it.
  const auto read = [](const std::string& path, auto* parse) {
    BIO* bytes = BIO_new_file(path.c_str(), "r");
    auto* thing = parse(bytes, nullptr, nullptr, nullptr);
    BIO_free(bytes);
    return thing;
  };
  X509* certificate = read(file, PEM_read_bio_X509);
  EVP_PKEY* key = read(authorityKeyFile, PEM_read_bio_PrivateKey);
  // The signature covers the end of validity, so the date is changed first and the certificate
  // signed afterwards. Only its age is wrong then, not its signature.
  ASN1_TIME_set_string_X509(X509_getm_notAfter(certificate), "20160101000000Z");
  X509_sign(certificate, key, EVP_sha256());
  BIO* bytes = BIO_new(BIO_s_mem());
  PEM_write_bio_X509(bytes, certificate);
  char* data = nullptr;
  const auto size = static_cast<size_t>(BIO_get_mem_data(bytes, &data));
  // BIO_get_mem_data points into the memory of the BIO, so the text is copied before BIO_free.
  const std::string text(data, size);
  BIO_free(bytes);
  EVP_PKEY_free(key);
  X509_free(certificate);
  return text;
}

}  // namespace

// Three lives of one folder: the second must find the account, the game and the key of the first,
// and the third begins with the settings kept but the database removed.
TEST_F(Process, KeepsAccountsGamesAndTheClientsKeys) {
  start();
  auto keys = [&] { return (*Json::parse(*Files::read(settings())))["storage.gameKey"].toText(); };
  auto key = keys();
  PlayerClient player(settings());
  player.signUp();
  auto game = player.data("/game/random")["game"]["id"].toInt64();
  player.playRound(game, 2);
  stop();
  EXPECT_FALSE(brokerAnswers());

  start();
  EXPECT_EQ(keys(), key);
  PlayerClient again(settings());
  again.signIn(player);
  auto loaded = again.load();
  EXPECT_EQ(loaded["player"]["name"].toText(), player.name);
  EXPECT_EQ(loaded["games"][0]["my_score"].toInt(), 2);
  stop();

  // Whoever begins anew gives the same numbers to others, so the old tokens must not open their accounts.
  std::filesystem::remove(folder / "server/velmora.sqlite");
  start();
  PlayerClient other(settings()), former(settings());
  other.signUp();
  // The same number given out again is the premise of what follows: the tokens of the first player
  // now name somebody else's account.
  EXPECT_EQ(other.id, player.id);
  former.signIn(player);
  former.post("/player/load");
  EXPECT_EQ(former.status(), 401);
  EXPECT_FALSE(former.refusal("/player/token/refresh", {{"refresh_token", player.refreshToken}}).empty());
  stop();
}

// The first start only produces complete settings. Two entries are then taken out and one is
// changed; the next start has to fill the gaps and keep the rest.
TEST_F(Process, GivesTheClientWhatAnOlderVersionsSettingsLack) {
  start();
  stop();
  auto older = *Json::parse(*Files::read(settings()));
  older.erase("cipher.adKeyPart");
  older.erase("ads.freeCoin");
  older.set("supportMail", "help@here.example");
  Settings::save(settings(), older);
  EXPECT_THROW(Settings::load(settings()), SettingsError);
  start();
  Settings::load(settings());
  EXPECT_EQ(Settings::text("cipher.adKeyPart").size(), 16u);
  EXPECT_EQ(Settings::text("supportMail"), "help@here.example");
  EXPECT_EQ(Settings::text("storage.gameKey"), older["storage.gameKey"].toText());
  stop();
}

TEST_F(Process, RefusesALanguageThatTheGameDoesntHave) {
  EXPECT_NE(complaint("--language de --data " + folder.path().string()).find("de"), std::string::npos);
  EXPECT_FALSE(Files::exists(settings()));
}

// Spoils one file at a time and puts it back afterwards, so that each complaint has one cause and
// must name that file with its path.
TEST_F(Process, NamesTheFileThatKeepsItFromStarting) {
  start();
  stop();
  for (const std::string file : {"settings.json", "server/velmora.sqlite"}) {
    const auto whole = Files::read(folder / file).value();
    // An SQLite file is known by its first bytes, so a few letters in front are enough to spoil
    // it.
    Files::write(folder / file, file == "settings.json" ? "" : "damaged" + whole);
    const std::string said = complaint("--port 0 --broker-port 0 --data " + folder.path().string());
    EXPECT_NE(said.find(folder / file), std::string::npos) << said;
    Files::write(folder / file, whole);
  }
  start();
  EXPECT_NE(complaint("--data " + folder.path().string()).find("runs already"), std::string::npos);
  stop();
  for (const std::string file : {"server/secret", "server/store.key"}) {
    std::filesystem::rename(folder / file, folder / "kept");
    std::filesystem::create_directory(folder / file);  // as good as one that belongs to root
    EXPECT_NE(complaint("--port 0 --broker-port 0 --data " + folder.path().string()).find(folder / file),
              std::string::npos);
    // A file can't be renamed onto a directory, so the directory goes first.
    std::filesystem::remove(folder / file);
    std::filesystem::rename(folder / "kept", folder / file);
  }
  // /dev/null is no directory, so no data folder can be made below it.
  const Variable home("VELMORA_HOME", "/dev/null");
  EXPECT_NE(complaint("").find("/dev/null/data"), std::string::npos);
}

// Each unusable content must be replaced when an Authority is built over the folder, and a client
// that knows the resulting authority must then get a connection. The .pem files have three such
// contents and the keys two, which makes ten rounds.
TEST_F(Process, MakesCertificatesAnewThatDontWork) {
  const server::Authority own(folder.path()), other(folder / "other");
  for (const std::string file : {"authority.pem", "authority.pem.key", "server.pem", "server.key"}) {
    // The file from the other folder is well formed; its only fault is that it doesn't belong to
    // the three around it.
    std::vector<std::string> contents{"damaged", Files::read(folder / "other/" + file).value()};
    if (file.ends_with(".pem"))  // first, while the others belong to it
      contents.insert(contents.begin(), outdated(folder / file, folder / "authority.pem.key"));
    for (const auto& content : contents) {
      Files::write(folder / file, content);
      const server::Authority mended(folder.path());
      EXPECT_NE(Files::read(folder / file), content);
      const server::WebServer server(mended, 0, "", {});
      const std::unique_ptr<void, void (*)(void*)> client(curl_easy_init(), curl_easy_cleanup);
      const auto address = "https://localhost:" + std::to_string(server.port());
      curl_easy_setopt(client.get(), CURLOPT_URL, address.c_str());
      // An empty proxy makes curl ignore proxies from the environment, which might not reach this
      // localhost.
      curl_easy_setopt(client.get(), CURLOPT_PROXY, "");
      curl_easy_setopt(client.get(), CURLOPT_NOBODY, 1L);
      curl_easy_setopt(client.get(), CURLOPT_CAINFO, mended.authorityFile.c_str());
      // curl checks the chain and the host name by default, so CURLE_OK means that both fit. The
      // HTTP status doesn't matter here.
      EXPECT_EQ(curl_easy_perform(client.get()), CURLE_OK) << file;
    }
  }
}

// One client object spans both starts. start() asks for port 0 each time, so the server has to
// return to where this client still looks.
TEST_F(Process, ComesBackWhereRunningGamesLookForIt) {
  start();
  PlayerClient player(settings());
  player.signUp();
  stop();
  start();
  EXPECT_EQ(player.load()["player"]["name"].toText(), player.name);
  stop();
}

TEST_F(Process, APortBelongsToOneServer) {
  const server::Authority authority(folder / "server");
  const server::WebServer first(authority, 0, "", {});
  EXPECT_THROW(server::WebServer(authority, first.port(), "", {}), std::runtime_error);
}

TEST_F(Process, EndsWithTheProgramThatStartedIt) {
  // In between stands a program that starts the server and is killed.
  int between = fork();
  // The server becomes a child of this process, which alone knows its id. The test sees it only
  // through the shared folder and the broker's port.
  if (between == 0) {
    start();
    pause();
    _exit(0);
  }
  wait([&] { return Files::read(folder / "ready").value_or("").find("is ready") != std::string::npos; });
  EXPECT_TRUE(brokerAnswers());
  // SIGKILL can't be caught, so the program in between has no chance to stop the server; the
  // server has to notice by itself.
  kill(between, SIGKILL);
  waitpid(between, nullptr, 0);
  wait([&] { return !brokerAnswers(); });
}

TEST_F(Process, ABrokerThatWasAwayTakesUpItsWork) {
  LocalServer server;
  PlayerClient player(server.settings());
  player.signUp();
  player.load();
  server.broker(false);
  server.broker(true);
  PlayerClient other(server.settings());
  other.signIn(player);
  other.load();
  // Sent to the player's number after the broker's return, the event must reach the client that
  // signed in after it.
  server.send(player.id, 8, Json::object({{"player", Json::object({{"id", 1}})}}));
  EXPECT_EQ(other.event(8)["player"]["id"].toInt(), 1);
}
