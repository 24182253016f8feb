/*
 * Turns the command line into Options, runs one GameServer and waits for a reason to end it. The
 * ending signals are blocked and read through a descriptor, so that a single loop in run() can
 * watch for them, for test commands and for the end of the parent process. When run() returns, the
 * server's destructor shuts everything down in the ordinary way, outside any signal handler. The
 * exit code is 2 for wrong arguments and 1 for an exception.
 */
#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/signalfd.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <iostream>

#include "core/files.h"
#include "server/game_server.h"
#include "server/shop/gift_codes.h"

// Starts the game server, and ends it when it is asked to or when the program that started it has ended.
namespace {

using velmora::Json;
using velmora::server::GameServer;
using velmora::server::Options;

// The commands are carried out by GameServer::control and what it calls; this text has to be kept
// in step by hand. The gift codes are added when it is printed.
constexpr const char* kHelp =
    R"(velmora-server: a game server for this machine, to play and test Velmora with.

  --data FOLDER       where accounts, games and certificates are kept, and where the client's settings.json is written;
                      the client's own data folder when left out
  --port N            of HTTPS, 5443 when left out; 0 takes a free one, that of the last time if it can
  --broker-port N     of the real-time channel, 64529 when left out; 0 takes a free one, that of the last time if it can
  --language ar|fa|en the client's language from here on
  --memory            accounts and games end with the server
  --test              takes commands from its input, one JSON object a line, and answers each with a line
  --help

It plays the opponents of whoever finds none, and is the phone's store, which takes no real money. Letters and text
messages to players, with their codes, lie in FOLDER/server/outbox. It ends on SIGTERM, on Ctrl-C, or when the program
that started it ends, and its broker with it.

Commands of --test:
  {"do":"set", ...}   opponents true|false            whether it plays opponents at all
                      opponent_delay MILLISECONDS     before each of their moves; -1 as people take them
                      opponent_correct 0..3           right answers to every three questions; -1 as it comes
                      sales true|false                whether the shop has sales by the calendar
                      news true|false                 whether there are cards, special events and passes by the calendar
                      adverts true|false              whether some fill the screen between rounds, from the next sign-in on
                      wheel_prize 0..7                place at which the lucky wheel stops; -1 as it comes
                      new_update, force_update        true|false
                      new_catalogues {}               entries that a client gets when it asks for newer ones
                      lose_request_to, lose_reply_to  PATH: the connection ends before or after the next one is counted
                      refuse PATH, refuse_message TEXT
                      trouble true|false              every request fails on the server's side
                      unreachable true|false          the connection of every request ends before it is counted
                      slowness SECONDS                before each answer
  {"do":"player","id":N, "coins":N, "level":N, "xp":N, "hearts":N, "tickets":N, "record":N, "points":N,
   "almost_next_level":true, "clan":N, "role":"MEMBER|ADMIN|OWNER"}
  {"do":"clan_fill","id":N,"members":N}  with players of its own, until there are so many
  {"do":"clan_ready","player":N}   that player leads a clan that can play against another; answers with its "id"
  {"do":"clan_opponent","id":N}    one is found for it; answers with the "game"
  {"do":"clan_round","id":N,"other":true|false,"number":N,"correct":0..10,"begin":true|false}
                                   one of its own players in that clan, or in the other, plays or only begins a round
  {"do":"clan_end","id":N,"result":1|0|-1}         its game ends won, tied or lost
  {"do":"let_pass","seconds":N}    the clock goes on, and what fell due is done before the answer
  {"do":"fill_tournaments"}        the server's own players take all seats that are free in tournaments
  {"do":"expire_game","id":N}      whoever has the move has let the time pass
  {"do":"opponent_gives_up","id":N,"player":N}     the one who plays against that player
  {"do":"right_choice","player":N}  of the question that is open in the player's record game
  {"do":"end_tokens"}              every access token is refused and has to be renewed
  {"do":"send","player":N,"type":N,"data":{}}      a real-time event
  {"do":"broker","on":true|false}
)";

// Ends the process at once, which is fine only because arguments are read before there is a server
// to shut down.
[[noreturn]] void refuse(const std::string& why) {
  std::fprintf(stderr, "velmora-server: %s\nvelmora-server --help tells what it can do.\n", why.c_str());
  std::exit(2);
}

int portIn(const std::string& text) {
  // Text that is no number becomes -1 and is refused along with numbers out of range. 0 passes, as
  // it asks for a free port.
  int port = Json(text).toInt(-1);
  if (port < 0 || port > 65535) refuse("\"" + text + "\" is no port");
  return port;
}

std::string languageIn(const std::string& text) {
  // Only a text that comes back unchanged from the way to an edition and back is taken, such as
  // "fa".
  if (text != nameOf(velmora::server::editionOf(text))) refuse("there is no language \"" + text + "\"");
  return text;
}

struct Arguments {
  Options options;
  bool test = false;
};

Arguments readArguments(int count, char** values) {
  Arguments read;
  for (int i = 1; i < count; ++i) {
    std::string name = values[i];
    // Moves i on to the value, so that the loop does not take it for an option; call it once per
    // option. The "" only gives both branches a type, since refuse() does not return.
    auto value = [&]() -> std::string {
      return ++i < count ? values[i] : (refuse(name + " needs a value"), "");
    };
    if (name == "--help") {
      std::fputs(kHelp, stdout);
      std::puts("\nGift codes, each once for every player:");
      for (const auto& gift : velmora::server::giftCodes())
        std::printf("  %-10s%s\n", gift.code, gift.brings);
      std::exit(0);
    } else if (name == "--data") {
      // A relative folder counts from where the program was started.
      read.options.folder = std::filesystem::absolute(value());
    } else if (name == "--port") {
      read.options.port = portIn(value());
    } else if (name == "--broker-port") {
      read.options.brokerPort = portIn(value());
    } else if (name == "--language") {
      read.options.language = languageIn(value());
    } else if (name == "--memory") {
      read.options.memory = true;
    } else if (name == "--test") {
      read.test = true;
    } else {
      refuse("unknown option " + name);
    }
  }
  if (read.options.folder.empty()) read.options.folder = velmora::Files::dataFolder();
  return read;
}

// Until this process ends. Two servers would take each other's place in the settings, and the games that they
// serve would write over what the other one stores.
void occupy(const std::string& folder) {
  std::error_code unmade;  // the server says so
  std::filesystem::create_directories(folder, unmade);
  // Stays open on purpose: the lock lasts as long as the descriptor, and the kernel lets go of it
  // even after a crash, so no stale lock can be left behind. O_CLOEXEC keeps it from programs that
  // this one might start.
  const int place = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
  // LOCK_NB fails at once instead of waiting for the other server to end. Other failures, such as
  // a folder that could not be opened, are passed over here.
  if (flock(place, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
    throw std::runtime_error("The game runs already: another server works in " + folder);
}

// Answers each line with exactly one, also when it is not JSON or the command fails, so that
// whoever sends commands can count on a reply. An error ends the command, not the server.
void obey(GameServer& server, const std::string& line) {
  Json answer;
  try {
    auto command = Json::parse(line);
    if (!command) throw std::runtime_error("not JSON: " + line);
    answer = server.control(*command);
  } catch (const std::exception& error) {
    answer = Json::object({{"ok", false}, {"error", error.what()}});
  }
  // endl also flushes; without that the answer could stay in the buffer while the other side waits
  // for it.
  std::cout << answer.dump() << std::endl;
}

void run(GameServer& server, int signals, bool test) {
  // When the parent ends, this process is given to another one and getppid() changes.
  int parent = getppid();
  std::string input;
  pollfd sources[] = {{signals, POLLIN, 0}, {STDIN_FILENO, POLLIN, 0}};
  while (getppid() == parent) {
    // The limit of 500 milliseconds is there for the parent, whose end wakes no descriptor.
    // Without --test only the signals are watched, and the second revents keeps its 0.
    poll(sources, test ? 2 : 1, 500);
    // The signal need not be read from the descriptor; that one has come is enough.
    if (sources[0].revents) return;
    if (!sources[1].revents) continue;
    char bytes[4096];
    auto size = read(STDIN_FILENO, bytes, sizeof bytes);
    // The end of the input ends the server too, so a test that closes the pipe leaves no server
    // behind.
    if (size <= 0) return;
    input.append(bytes, static_cast<size_t>(size));
    // A read may bring several lines or part of one. Of two commands and a half, two are obeyed
    // and the half stays in input until its rest comes.
    for (size_t end; (end = input.find('\n')) != std::string::npos; input.erase(0, end + 1))
      obey(server, input.substr(0, end));
  }
}

}  // namespace

int main(int count, char** values) {
  // Before any thread starts, so that none of them takes these signals.
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGTERM, SIGINT, SIGHUP}) sigaddset(&ends, signal);
  sigprocmask(SIG_BLOCK, &ends, nullptr);
  // Works only with the signals blocked as above; otherwise their default action would end the
  // process before the descriptor is read.
  int signals = signalfd(-1, &ends, SFD_CLOEXEC);
  rlimit files{};  // each connection is one, and the usual limit is 1024
  getrlimit(RLIMIT_NOFILE, &files);
  // A process may raise its soft limit up to the hard one without special rights.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  try {
    const auto arguments = readArguments(count, values);
    // Before the server is made, since its constructor already reads the settings, opens the
    // accounts and writes files in that folder.
    occupy(arguments.options.folder);
    GameServer server(arguments.options);
    // Printed once the constructor is through, so a program that has started this one can wait for
    // the line. With --port 0 it also tells which port was taken.
    std::cout << "velmora-server is ready at " << server.address() << ", settings in "
              << server.settingsFile() << std::endl;
    run(server, signals, arguments.test);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "velmora-server: %s\n", error.what());
    return 1;
  }
}
