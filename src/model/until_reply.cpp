#include "model/until_reply.h"

#include <algorithm>

#include "engine/stage.h"

namespace velmora {

namespace {

constexpr double kLongestPause = 30;

struct Question {
  Callback<const Reply&> ask;
  double pause = 1;  // before it is asked again
};

void ask(const std::weak_ptr<Question>& question);

// Lives apart from the pages, which stop their routines when another one covers them.
class Pauses : public Component {
 public:
  Routine askLater(std::weak_ptr<Question> question, double pause) {
    co_await seconds(pause);
    ask(question);
  }
};

void ask(const std::weak_ptr<Question>& question) {
  const auto asked = question.lock();
  if (!asked) return;
  asked->ask([question](const Json& reply) {
    const auto failed = question.lock();
    if (!failed || Network::isRefusal(reply)) return;
    auto& pauses = Stage::get().single<Pauses>("Pauses");
    pauses.start(pauses.askLater(question, failed->pause));
    failed->pause = std::min(failed->pause * 2, kLongestPause);
  });
}

}  // namespace

Asking untilReply(Callback<const Reply&> send) {
  const auto question = std::make_shared<Question>(std::move(send));
  ask(question);
  return question;
}

}  // namespace velmora
