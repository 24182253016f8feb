/*
 * Keeps the list of running coroutines and resumes each one when its wait is over. start() adds an
 * entry and runs the first stretch at once; later stretches run from step(), which endOfFrame()
 * calls for EndOfFrame waits and frame() for the others. Stopping only marks the shared entry, and
 * step() erases marked entries after its pass.
 */
#include "engine/routines.h"

#include <algorithm>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/wall.h"

namespace velmora {

Routines& Routines::all() {
  static Routines routines;
  return routines;
}

Routines::Entry* Routines::find(const Routine& routine) {
  for (auto& entry : entries_)
    if (!entry->ended && entry->routine == routine) return entry.get();
  return nullptr;
}

bool Routines::running(const Routine& routine) const {
  return const_cast<Routines*>(this)->find(routine) != nullptr;
}

Routine Routines::start(Component& owner, Routine routine) {
  if (!routine || routine.finished() || find(routine)) return routine;
  auto entry = std::make_shared<Entry>();
  entry->routine = routine;
  entry->owner = &owner;
  entry->self = routine.run_->handle.promise().self;
  entries_.push_back(entry);
  resume(*entry);
  return routine;
}

void Routines::stop(const Routine& routine) {
  if (auto* entry = find(routine)) entry->ended = true;
}

void Routines::stopOf(const Component& owner) {
  for (auto& entry : entries_)
    if (entry->owner == &owner) entry->ended = true;
}

// An exception in the routine is parked in its promise and thrown again here, inside the wall. The
// coroutine then stands at its final suspend point, so done() holds and the entry ends.
void Routines::resume(Entry& entry) {
  auto handle = entry.routine.run_->handle;
  Wall::around("routine", entry.self.get(), [&] {
    handle.resume();
    if (auto error = std::exchange(handle.promise().error, nullptr)) std::rethrow_exception(error);
  });
  entry.frame = Stage::get().frameNumber();
  if (handle.done()) {
    entry.ended = true;
    return;
  }
  entry.due = Stage::get().gameTime() + handle.promise().wait.seconds;
}

void Routines::step(bool atEnd) {
  auto now = entries_;  // routines start and stop each other
  for (auto& entry : now) {
    if (entry->ended) continue;
    if (!entry->owner || !entry->self) {
      entry->ended = true;
      continue;
    }
    const Wait& wait = entry->routine.run_->handle.promise().wait;
    if ((wait.kind == Wait::Kind::EndOfFrame) != atEnd) continue;
    // One started by an update() in frame 7 is skipped by the pass of frame 7 and goes on in frame
    // 8 at the earliest. EndOfFrame waits are exempt.
    if (!atEnd && entry->frame == Stage::get().frameNumber()) continue;
    bool due = true;
    if (wait.kind == Wait::Kind::Seconds) due = Stage::get().gameTime() >= entry->due - 1e-9;
    // A condition that fails ends its routine without resuming it.
    if (wait.kind == Wait::Kind::Until)
      if (!Wall::around("routine's condition", entry->self.get(), [&] { due = wait.holds(wait.condition); }))
        entry->ended = due = true;
    if (due && !entry->ended) resume(*entry);
  }
  std::erase_if(entries_, [](auto& entry) { return entry->ended; });
}

void Routines::frame() { step(false); }
void Routines::endOfFrame() { step(true); }

bool Routine::running() const { return Routines::all().running(*this); }
bool Routine::finished() const { return run_ && run_->handle.done(); }

}  // namespace velmora
