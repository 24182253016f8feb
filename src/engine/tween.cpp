/*
 * Moves values over time. Handles share their state with a list of running ones; frame adds the
 * elapsed time, show finds the loop and the place within it, and showOnce eases that place and
 * hands the value to the setter. A sequence takes its steps out of the list and drives them
 * through the same two functions. Ended states leave the list at the end of a frame, and an error
 * thrown within a frame stops only the tween it came from.
 */
#include "engine/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/wall.h"

namespace velmora {

struct Tween::State {
  Ref<Object> target;
  std::function<Value()> get;
  std::function<void(const Value&)> set;
  Value from{}, to{};
  bool shortestTurn = false;
  bool captured = false;

  float duration = 0, wait = 0;
  Ease ease = Ease::OutQuad;
  int loops = 1;
  Loop loopKind = Loop::Restart;
  std::vector<std::shared_ptr<State>> steps;  // of a sequence

  std::string id;
  Action done, updated;

  double elapsed = 0;  // the delay included
  bool fresh = true;   // made in this frame
  bool ended = false;

  // A sequence has no target of its own and lives as long as one of its steps' targets does.
  bool targetAlive() const {
    if (steps.empty()) return static_cast<bool>(target);
    return std::any_of(steps.begin(), steps.end(), [](auto& s) { return s->targetAlive(); });
  }
  bool exists() const { return !ended && targetAlive(); }
  // Wait 0.5, duration 2 and 3 loops make 6.5; an endless tween counts one loop.
  float total() const { return wait + duration * static_cast<float>(std::max(loops, 1)); }

  void capture() {
    if (captured || !get) return;
    captured = true;
    from = get();
    // From 350 to 10 the remainder of -340 is 20, so the turn runs on to 370 instead of back.
    if (shortestTurn) to[0] = from[0] + std::remainder(to[0] - from[0], 360.0f);
  }
  void show(double since);                  // seconds after the delay, loops included
  void showOnce(float local, float cycle);  // within one loop
};

namespace {

std::vector<std::shared_ptr<Tween::State>> all;

float eased(Ease ease, float t) {
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InQuad:
      return t * t;
    case Ease::OutQuad:
      return t * (2 - t);
    case Ease::InOutQuad:
      return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    case Ease::InCirc:
      return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case Ease::OutCirc:
      return std::sqrt(std::max(0.0f, 1 - (t - 1) * (t - 1)));
    case Ease::OutQuint:
      return 1 - std::pow(1 - t, 5.0f);
    case Ease::OutBack: {
      // Halfway this gives about 1.088: it overshoots the end and comes back.
      const float back = 1.70158f, u = t - 1;
      return 1 + (back + 1) * u * u * u + back * u * u;
    }
  }
  return t;
}

template <class Callback>
void guard(const Tween::State& state, const Callback& callback) {
  Wall::around("tween", state.steps.empty() ? state.target.kept() : nullptr, callback);
}

void call(const char* what, const Action& action) {
  if (action) Wall::around(what, action);
}

}  // namespace

void Tween::State::showOnce(float local, float cycle) {
  if (steps.empty()) {
    if (!set || !target) return;
    capture();
    const float share = eased(ease, duration > 0 ? std::clamp(local / duration, 0.0f, 1.0f) : 1.0f);
    Value now;
    // With Loop::Add the cycle is added to the share: from 0 to 10, a share of 0.5 in the third
    // loop gives 25.
    for (size_t i = 0; i < now.size(); ++i)
      now[i] = std::lerp(from[i], to[i], share + cycle);  // exact at the end
    set(now);
    return;
  }
  // Steps still to come go back to their start first, so that the present one has the last word.
  std::vector<float> starts;
  float start = 0;
  for (auto& step : steps) {
    starts.push_back(start);
    start += step->total();
  }
  // Backwards, so that of several steps on one property the earliest start is written last. Steps
  // not captured have written nothing yet.
  for (size_t i = steps.size(); i-- > 0;)
    if (starts[i] + steps[i]->wait > local && steps[i]->captured) steps[i]->show(0);
  for (size_t i = 0; i < steps.size(); ++i)
    if (starts[i] + steps[i]->wait <= local) steps[i]->show(local - starts[i] - steps[i]->wait);
}

void Tween::State::show(double since) {
  if (duration <= 0) return showOnce(0, 0);
  double cycle = std::floor(since / duration);
  // Duration 2, 3 loops, 6 seconds: the cycle would be 3 and is held at 2, which leaves local at
  // 2, the end of the last loop rather than the start of another.
  if (loops >= 0 && cycle >= loops) cycle = std::max(loops, 1) - 1;
  float local = static_cast<float>(std::min<double>(since - cycle * duration, duration));
  if (loopKind == Loop::Yoyo && std::fmod(cycle, 2) == 1) local = duration - local;
  showOnce(local, loopKind == Loop::Add ? static_cast<float>(cycle) : 0);
}

Tween Tween::change(Object& target, std::function<Value()> get, std::function<void(const Value&)> set,
                    Value to, float seconds) {
  auto state = std::make_shared<State>();
  state->target = &target;
  state->get = std::move(get);
  state->set = std::move(set);
  state->to = to;
  state->duration = std::max(seconds, 0.0f);
  if (!target.alive())
    state->ended = true;
  else
    all.push_back(state);
  // The start is captured here; the tween stays in the list for its end.
  if (!state->ended && seconds <= 0) state->showOnce(0, 0);
  return Tween(state);
}

Tween Tween::wait(Object& target, float seconds) { return change(target, nullptr, nullptr, {}, seconds); }

Tween Tween::inOrder(std::vector<Tween> steps) {
  auto state = std::make_shared<State>();
  for (auto& step : steps) {
    // Else frame would move the step a second time, beside the sequence.
    std::erase(all, step.state_);
    // Summed up now, so steps need their delay and loops before this; later ones don't lengthen
    // the sequence.
    state->duration += step.state_->total();
    state->steps.push_back(step.state_);
  }
  if (state->targetAlive())
    all.push_back(state);
  else
    state->ended = true;
  return Tween(state);
}

Tween& Tween::ease(Ease ease) { return state_->ease = ease, *this; }
Tween& Tween::delay(float seconds) { return state_->wait = std::max(seconds, 0.0f), *this; }
Tween& Tween::named(std::string id) { return state_->id = std::move(id), *this; }
Tween& Tween::loop(int times, Loop kind) { return state_->loops = times, state_->loopKind = kind, *this; }
Tween& Tween::then(Action done) { return state_->done = std::move(done), *this; }
Tween& Tween::onUpdate(Action action) { return state_->updated = std::move(action), *this; }
Tween& Tween::shortestWay() { return state_->shortestTurn = true, *this; }

bool Tween::running() const { return state_->exists(); }

void Tween::complete(bool callback) {
  // The callback may destroy this handle; the copy keeps the state until the end.
  auto state = state_;
  if (!state->exists()) return;
  if (state->loops >= 0) state->show(state->duration * std::max(state->loops, 1));
  // Set before the callback, which thus finds the tween no longer running and may start another by
  // the same id.
  state->ended = true;
  if (callback && state->loops >= 0) call("tween done", state->done);
}

void Tween::kill() { state_->ended = true; }

void Tweens::frame(float seconds) {
  auto now = all;  // callbacks start and end others
  for (auto& state : now) {
    // The first frame that meets a tween adds no time to it.
    if (state->fresh) {
      state->fresh = false;
      continue;
    }
    // A callback earlier in this pass may have ended it.
    if (!state->exists()) continue;
    state->elapsed += seconds;
    if (state->elapsed < state->wait) continue;
    // Summed frame times may end a hair short of the total. The last frame calls done but not
    // updated.
    if (state->loops >= 0 && state->elapsed >= state->total() - 1e-6) {
      guard(*state, [&] { Tween(state).complete(); });
      continue;
    }
    guard(*state, [&] { state->show(state->elapsed - state->wait); });
    call("tween update", state->updated);
  }
  std::erase_if(all, [](auto& state) { return !state->exists(); });
}

template <class Match>
std::vector<Tween> Tweens::matching(const Match& match) {
  // Handles are collected first, because callbacks of those completed may change the list.
  std::vector<Tween> found;
  for (auto& state : all)
    if (state->exists() && match(*state)) found.push_back(Tween(state));
  return found;
}

namespace {
auto byId(std::string_view id) {
  return [id](const Tween::State& s) { return s.id == id; };
}
auto byTarget(const Object& target) {
  return [&target](const Tween::State& s) {
    // One step on the target is enough, so killOn ends the whole sequence.
    return s.target == &target ||
           std::any_of(s.steps.begin(), s.steps.end(), [&](auto& step) { return step->target == &target; });
  };
}
}  // namespace

bool Tweens::running(std::string_view id) { return !matching(byId(id)).empty(); }
void Tweens::complete(std::string_view id) {
  for (auto& tween : matching(byId(id))) tween.complete();
}
void Tweens::kill(std::string_view id) {
  for (auto& tween : matching(byId(id))) tween.kill();
}
bool Tweens::runningOn(const Object& target) { return !matching(byTarget(target)).empty(); }
void Tweens::completeOn(const Object& target) {
  for (auto& tween : matching(byTarget(target))) tween.complete();
}
void Tweens::killOn(const Object& target) {
  for (auto& tween : matching(byTarget(target))) tween.kill();
}
// Nobody sees a wait, and whoever has begun it counts on what comes then.
std::vector<Tween> Tweens::moving() {
  return matching([](const Tween::State& s) { return s.set || !s.steps.empty(); });
}
void Tweens::completeAll(bool callbacks) {
  for (auto& tween : moving()) tween.complete(callbacks);
}
void Tweens::killAll() {
  for (auto& tween : moving()) tween.kill();
}
}  // namespace velmora
