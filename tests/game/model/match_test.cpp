/*
 * Plays matches through the client's model against a local server and compares both views. A test
 * starts a client in a temporary folder, answers rounds with playRound and sends them with submit;
 * the opponent's moves come back as push events, which change the listed game. The later tests
 * lose a request or a reply, or kill the program, and then start again in the same folder. A round
 * must neither vanish nor be counted twice through that.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/push_event_type.h"
#include "support/model_client.h"

using namespace velmora;
using enum GameState;

namespace {

struct OnlineGame : testing::Test {
  TemporaryFolder home;
  LocalServer server;

  // Each client gets the same folder, so a second one finds what the first has stored.
  std::unique_ptr<ModelClient> start() {
    return std::make_unique<ModelClient>(home.path(), server.settings());
  }

  // What the main screen does on the events of a game.
  static void listen(ModelClient& client) {
    client.listen(PushEventType::OPPONENT_FINISH_FIRST, &LocalPlayer::ApplyOpponentFinishedFirst);
    client.listen(PushEventType::OPPONENT_FINISH_SECOND, &LocalPlayer::SetGameWaitingForOpponent);
    client.listen(PushEventType::OPPONENT_FOUND, &LocalPlayer::UpdateGameOpponent);
    client.listen(PushEventType::GAME_FINISHED, &LocalPlayer::ApplyGameFinished);
    client.listen(PushEventType::GAME_EXPIRED, &LocalPlayer::ApplyGameExpired);
    client.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); });  // else the first moves get lost
  }
  // Until it is the player's turn again, or the game has ended.
  static void waitForTurn(ModelClient& client, int64_t id) {
    // The events change this listed entry in place, so the pointer can be held while waiting. The
    // game on show doesn't follow them and is fetched again afterwards.
    auto listed = client.me().GetGameById(id);
    client.waitFor([&] { return listed->state != WAITING_FOR_OPPONENT_PLAYER; });
    client.fetchGame(id);
  }
  // In a program of its own, which is killed without a word afterwards.
  int64_t playAndDie(void (*play)(ModelClient&)) {
    // Carries the game's id from the child to this program. The id is written only after the moves
    // are played, so the read below also waits for them.
    int pipes[2];
    if (pipe(pipes)) throw std::runtime_error("no pipe");
    pid_t program = fork();
    if (program == 0) {
      auto client = start();
      client->startGame();
      play(*client);
      auto id = client->game().id;
      GameDB::GetInstance().GetDataById(id);  // the last answer is on the disk
      if (write(pipes[1], &id, sizeof id) != sizeof id) _exit(1);
      while (true) pause();
    }
    // With its own copy of the writing end open, this program would wait for ever if the child
    // ended without writing. Closed, the read returns 0 and the expectation fails.
    close(pipes[1]);
    int64_t id = 0;
    EXPECT_EQ(read(pipes[0], &id, sizeof id), static_cast<ssize_t>(sizeof id));
    close(pipes[0]);
    kill(program, SIGKILL);
    // The child must be gone before the caller starts a client in the same folder.
    waitpid(program, nullptr, 0);
    return id;
  }
  static void playRound(ModelClient& client, std::initializer_list<bool> answers) {
    int category = 161;
    // A category may be taken once per game. With 161 and 162 used, the loop below stops at 163.
    auto played = [&](const auto& round) { return round->category && round->category->id() == category; };
    while (std::ranges::any_of(client.game().rounds, played)) ++category;
    // Only the player who opens a round chooses. When answering second, the category has come with
    // the questions.
    if (!client.game().CurrentRound()->hasServerData) client.chooseCategory(category);
    for (bool correctly : answers) client.answer(correctly);
  }
};

}  // namespace

TEST_F(OnlineGame, SixRoundsAgreeWithTheServer) {
  auto client = start();
  listen(*client);
  server.opponents(false);  // nobody is there yet
  client->startGame();
  auto id = client->game().id;
  auto listed = client->me().GetGameById(id);
  EXPECT_EQ(client->game().state, CAN_PLAY_FIRST);
  EXPECT_EQ(client->game().opponent.username, Localization::GetText("Random_Opponent"));
  server.opponents(true);

  // right is the score the test expects by its own count: 2 points in rounds 0, 2 and 4, 1 point
  // in the others, 9 in all.
  int rounds = 0, right = 0;
  while (client->game().state != FINISHED) {
    if (!client->game().isMyTurn()) {
      waitForTurn(*client, id);
      EXPECT_EQ(client->game().myScore, right);
      continue;
    }
    // Read before the round is sent, since submit changes the state that tells who opened it.
    bool second = client->game().state == CAN_PLAY_SECOND;
    playRound(*client, {true, rounds % 2 == 0, false});
    right += 1 + (rounds % 2 == 0);
    ++rounds;
    client->submit();
    // Whoever answers second opens the next round, so the turn stays with the player, except after
    // the sixth.
    auto expected = !second ? WAITING_FOR_OPPONENT_PLAYER : rounds == 6 ? FINISHED : CAN_PLAY_FIRST;
    EXPECT_EQ(client->game().state, expected);
    EXPECT_EQ(listed->myScore, right);
    EXPECT_FALSE(GameDB::GetInstance().GetDataById(id)) << "the server has the round";
  }
  EXPECT_EQ(rounds, 6);
  EXPECT_NE(client->game().opponent.id, -1);

  // The server's own view of the game, of the coins and of the experience.
  int opponentScore = client->game().opponent.score, coins = client->me().coin->amount,
      xp = client->me().currentXp;
  // The values above were built up from events and replies. A fresh load replaces them with the
  // server's, and the two must agree.
  client->load();
  auto loaded = client->me().GetGameById(id);
  EXPECT_EQ(loaded->state, FINISHED);
  EXPECT_EQ(loaded->myScore, right);
  EXPECT_EQ(loaded->opponent.score, opponentScore);
  EXPECT_EQ(client->me().coin->amount, coins);
  EXPECT_EQ(client->me().currentXp, xp);
}

TEST_F(OnlineGame, EndsEarlyOnEitherSide) {
  auto client = start();
  listen(*client);
  // Not among the events that listen connects, so it is added here.
  MessagePipe::StartListening(PushEventType::OPPONENT_GIVE_UP,
                              [&client](const Json& event) { client->me().ApplyOpponentGaveUp(event); });
  // Until the opponent has answered the first round and opened the second.
  auto begin = [&] {
    client->startGame();
    auto listed = client->me().GetGameById(client->game().id);
    playRound(*client, {true, true, true});
    client->submit();
    client->waitFor([&] { return listed->state == CAN_PLAY_SECOND; });
    return listed;
  };
  auto game = begin();
  int coins = client->me().coin->amount;
  server.opponentGivesUp(game->id, client->me().id);
  client->waitFor([&] { return game->state == STATE_OPPONENT_GIVEUP; });
  EXPECT_GT(client->me().coin->amount, coins);

  // This game expires while it is the player's turn, the next one while it is the opponent's; the
  // resulting states must tell these apart.
  auto mine = begin();
  server.expireGame(mine->id);
  auto theirs = begin();
  client->fetchGame(theirs->id);
  // From here on the opponent must not answer, or the game would no longer be waiting for them
  // when it expires.
  server.opponents(60'000);
  playRound(*client, {true, true, true});
  client->submit();
  // The round before was the opponent's to open. Having answered it, the player opens the next,
  // and only then the turn passes.
  playRound(*client, {true, true, true});
  client->submit();
  EXPECT_EQ(theirs->state, WAITING_FOR_OPPONENT_PLAYER);
  server.expireGame(theirs->id);
  client->load();
  EXPECT_EQ(client->me().GetGameById(mine->id)->state, I_EXPIRED);
  EXPECT_EQ(client->me().GetGameById(theirs->id)->state, OPPONENT_EXPIRED);
  EXPECT_EQ(client->me().CountActiveGames(), 0);
}

TEST_F(OnlineGame, ARoundWhoseRequestWasLostIsSentLater) {
  auto client = start();
  listen(*client);
  client->startGame();
  auto id = client->game().id;
  // The server never sees this request, so the answers exist in this folder alone.
  server.loseRequest("/question/submit");
  playRound(*client, {true, false, true});
  client->submit();
  EXPECT_EQ(client->game().state, SYNCHRONIZE);
  EXPECT_EQ(client->me().GetGameById(id)->state, SYNCHRONIZE);

  // The next start finds the answers again.
  client.reset();
  // The old client is destroyed first. Assigning over it would build the new one while the old
  // still used the folder.
  client = start();
  client->fetchGame(id);
  EXPECT_EQ(client->game().state, SYNCHRONIZE);
  // Taken from the stored answers, since the server has none of this round yet.
  EXPECT_EQ(client->game().myScore, 2);
  client->submit();
  EXPECT_EQ(client->game().state, WAITING_FOR_OPPONENT_PLAYER);
  client->fetchGame(id);
  // Now the server's score has the two points, and the stored answers must not add them again.
  EXPECT_EQ(client->game().myScore, 2);
}

TEST_F(OnlineGame, ARoundWhoseReplyWasLostCountsOnce) {
  auto client = start();
  listen(*client);
  client->startGame();
  auto id = client->game().id;
  // Here the server has counted the round, but the client can't know it and keeps the answers as
  // unsent.
  server.loseReply("/question/submit");
  playRound(*client, {true, false, true});
  client->submit();
  EXPECT_EQ(client->game().state, SYNCHRONIZE);

  // Meanwhile the game has gone on: the opponent has answered and opened the second round.
  client->waitFor([&] { return client->me().GetGameById(id)->state == CAN_PLAY_SECOND; });
  client->fetchGame(id);
  EXPECT_EQ(client->game().state, CAN_PLAY_SECOND);
  // Two and not four: the fetched score includes the first round already, so its stored answers
  // are dropped.
  EXPECT_EQ(client->game().myScore, 2);
  ASSERT_EQ(client->game().rounds.size(), 2u);
  EXPECT_FALSE(client->game().CurrentRound()->isPlayed())
      << "the first round's answers are no answers to the second";
  EXPECT_FALSE(GameDB::GetInstance().GetDataById(id));
  playRound(*client, {true, true, true});
  client->submit();
  EXPECT_EQ(client->game().state, CAN_PLAY_FIRST);
  client->fetchGame(id);
  // 2 from the first round and 3 from the second.
  EXPECT_EQ(client->game().myScore, 5);
}

TEST_F(OnlineGame, AnOfferedChoiceOfCategoriesStays) {
  auto client = start();
  client->startGame();
  // What is stored when categories are offered but none is chosen: a round without questions,
  // holding only the offer and the used change.
  auto offer =
      Json::object({{"category_hint", true}, {"is_category_set", false}, {"category", Json::array()}});
  for (int category : {170, 163, 166})
    offer.at("category").add(Json::object({{"title", ""}, {"id", category}}));
  client->game().AsyncSaveToGameDB(offer);
  client->fetchGame(client->game().id);
  ASSERT_EQ(client->game().rounds.size(), 1u);
  auto& round = *client->game().CurrentRound();
  EXPECT_FALSE(round.hasServerData);
  // The order is kept too, so the player sees the same offer as before.
  EXPECT_EQ(round.offeredCategoryIds, (std::vector<int>{170, 163, 166}));
  EXPECT_TRUE(round.categoryChangeUsed);

  // Once one of them is chosen the offer is void, also when the program ended before noting that.
  client->chooseCategory(163);
  client->fetchGame(client->game().id);
  // Choosing fills the open round and doesn't add another.
  EXPECT_EQ(client->game().rounds.size(), 1u);
  EXPECT_EQ(client->game().CurrentRound()->category->id(), 163);
}

TEST_F(OnlineGame, AQuestionLeftInItsMiddleIsLost) {
  auto client = start();
  client->startGame();
  auto id = client->game().id;
  playRound(*client, {true});
  // The mark says that this player left a question unfinished. The next fetch gives up question 1,
  // with choice 0, and goes on to question 2.
  Preferences::setInt("isRoundSuspended" + std::to_string(id), LocalPlayer::GetInstance().id);
  client->fetchGame(id);
  auto& round = *client->game().CurrentRound();
  EXPECT_EQ(round.currentQuestion, 2u);
  EXPECT_EQ(round.questions[0].myAnswer.status, AnswerStatus::correctAnswer);
  EXPECT_EQ(round.questions[1].myAnswer.choice, 0);

  // The last one: the round is complete with it, and on its way before the page shows it.
  Preferences::setInt("isRoundSuspended" + std::to_string(id), LocalPlayer::GetInstance().id);
  client->fetchGame(id);
  // The fetch itself has sent the round; submit is not called here.
  EXPECT_EQ(client->game().state, WAITING_FOR_OPPONENT_PLAYER);
  client->fetchGame(id);
  EXPECT_EQ(client->game().myScore, 1);
}

TEST_F(OnlineGame, AKilledProgramGoesOnWithTheSameQuestion) {
  // Unlike a question left in its middle, no mark is set, so the third question is still open
  // after the restart.
  auto id = playAndDie([](ModelClient& client) { playRound(client, {true, false}); });
  auto client = start();
  client->fetchGame(id);
  auto& round = *client->game().CurrentRound();
  EXPECT_EQ(client->game().state, CAN_PLAY_FIRST);
  EXPECT_EQ(client->game().myScore, 1);
  EXPECT_EQ(round.currentQuestion, 2u);
  EXPECT_EQ(round.questions[1].myAnswer.status, AnswerStatus::wrongAnswer);
  EXPECT_FALSE(round.questions[2].myAnswer.isPlayed());
  client->answer(true);
  client->submit();
  client->fetchGame(id);
  EXPECT_EQ(client->game().myScore, 2);
}

TEST_F(OnlineGame, AProgramKilledAfterALostReplyCountsItsRoundOnce) {
  // Set before the other program starts, because that one plays and submits at once.
  server.loseReply("/question/submit");
  auto id = playAndDie([](ModelClient& client) {
    playRound(client, {true, false, true});
    client.submit();
  });
  auto client = start();
  client->fetchGame(id);
  // The opponent may or may not have moved by now, so the exact state is left open.
  EXPECT_NE(client->game().state, SYNCHRONIZE);
  EXPECT_EQ(client->game().myScore, 2);
  EXPECT_FALSE(GameDB::GetInstance().GetDataById(id));
}
