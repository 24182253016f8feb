#pragma once
#include <vector>

#include "engine/ref.h"
#include "engine/routine.h"

namespace velmora {

// All routines that run now, in the order in which they were started.
class Routines {
 public:
  static Routines& all();

  Routine start(Component& owner, Routine routine);
  void stop(const Routine& routine);
  void stopOf(const Component& owner);
  bool running(const Routine& routine) const;

  void frame();       // resumes what waits for frames, seconds or conditions
  void endOfFrame();  // and what waits for the frame's end

 private:
  struct Entry {
    Routine routine;
    Ref<Component> owner;
    Ref<Component> self;  // the one whose method it is
    double due = 0;       // game or real time, by the kind of wait
    long frame = 0;       // in which it was started or resumed last: it waits for the next
    bool ended = false;
  };
  void resume(Entry& entry);
  void step(bool endOfFrame);
  Entry* find(const Routine& routine);

  std::vector<std::shared_ptr<Entry>> entries_;
};

}  // namespace velmora
