#pragma once
#include <memory>
#include <string_view>

// Sound. Without a device, or with VELMORA_SILENT set, nothing is heard but everything else holds: a clip
// ends when its time is over.
namespace velmora {

// Something that plays clips: one of its own, once or in a loop, and others over it. It falls silent when it
// goes. Clips are sound resources by name; a missing or damaged one is silence and a line in the log.
class SoundSource {
 public:
  SoundSource();
  ~SoundSource();
  SoundSource(const SoundSource&) = delete;
  SoundSource& operator=(const SoundSource&) = delete;

  void setClip(std::string_view name);  // stops the one before; an empty name takes it away
  void setLoop(bool loop);              // counts from the next play
  void setVolume(float volume);         // 0 to 1
  void setEnabled(bool enabled);        // a disabled source falls silent and plays nothing

  void play();  // from the beginning
  void stop();  // its clip and what sounds over it
  void playOnce(std::string_view name);
  bool playing() const;  // its clip or one over it

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

namespace Mixer {
// Holds every sound where it is, for as long as the game is put aside.
void setPaused(bool paused);
}  // namespace Mixer

}  // namespace velmora
