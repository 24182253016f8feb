/*
 * Plays sounds through SDL_mixer. A SoundSource asks the one Device for a Clip, which is loaded at
 * first use and then kept, and makes a Voice that takes a channel for as long as the Voice lives.
 * Device::voices records who holds which channel, and a Voice touches the mixer only while it is
 * entered there. Time comes from Device::now(), which stands still while Mixer has paused the
 * game.
 */
#include "engine/mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/clock.h"
#include "core/log.h"
#include "engine/resources.h"

namespace velmora {
namespace {

constexpr int kChannels = 64, kMusic = kChannels;  // after the channels comes the place of music
// Larger files are streamed as music, for which there is a single place, so starting one ends
// another.
constexpr uintmax_t kLargestClip = 100'000;        // bytes of a file that is decoded at once

class Voice;

// With neither samples nor music it stands for a sound that couldn't be loaded.
struct Clip {
  Mix_Chunk* samples = nullptr;
  Mix_Music* music = nullptr;  // instead, decoded while it is heard
  double seconds = 0;
};

// The sound device, or in silence one without output that only decodes. Lives as long as the program.
struct Device {
  Device() {
    audible = !std::getenv("VELMORA_SILENT") && open(1024);
    if (audible) return;
    // The driver has to be chosen before open() initialises audio. Clips can then still be loaded,
    // so their lengths are known in silence as well.
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    if (!open(16384)) Log::error(std::string("Sound: ") + Mix_GetError());
  }

  static bool open(int buffer) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudio(44100, AUDIO_S16SYS, 2, buffer) == 0)
      return Mix_AllocateChannels(kChannels) == kChannels;
    // Shuts audio down again, so that a second attempt starts afresh with the other driver.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }

  const Clip* clip(std::string_view name) {
    // Failures are kept as well, so a missing sound is looked for and logged once. Elements of an
    // unordered_map don't move when it grows, which lets a Voice hold a reference to its Clip.
    const auto [at, isNew] = clips.try_emplace(std::string(name));
    Clip& clip = at->second;
    if (isNew) {
      const auto file = Resources::find(Resources::Kind::Sound, name);
      std::error_code none;
      const bool large = !file.empty() && std::filesystem::file_size(file, none) > kLargestClip;
      if (large) clip.music = Mix_LoadMUS(file.c_str());
      if (!large && !file.empty()) clip.samples = Mix_LoadWAV(file.c_str());
      // Samples are in the device's format after loading, so length is bytes over bytes per
      // second: at 44100 Hz, two channels and 16 bits that is 176400, and 88200 bytes last 0.5
      // seconds.
      int rate = 0, channels = 0;
      Uint16 format = 0;
      if (clip.music)
        clip.seconds = Mix_MusicDuration(clip.music);
      else if (clip.samples && Mix_QuerySpec(&rate, &format, &channels))
        clip.seconds =
            static_cast<double>(clip.samples->alen) / (rate * channels * (SDL_AUDIO_BITSIZE(format) / 8));
      else
        Log::warning("No sound: " + at->first);
    }
    return clip.samples || clip.music ? &clip : nullptr;
  }

  // Seconds in which sounds went on.
  double now() const { return (paused ? pausedAt : Clock::sinceStart()) - pausedFor; }

  bool audible = false;
  bool paused = false;
  double pausedAt = 0, pausedFor = 0;
  std::unordered_map<std::string, Clip> clips;
  std::array<Voice*, kMusic + 1> voices{};  // by channel
};

Device& device() {
  // Never deleted, so that sources destroyed while the program ends still find it.
  static Device& instance = *new Device;
  return instance;
}

// One clip sounding. When it ends is told by the clock alone, so that it ends without a device too.
class Voice {
 public:
  Voice(const Clip& clip, bool loop, float volume) : clip_(clip), loop_(loop), started_(device().now()) {
    auto& voices = device().voices;
    const auto free = clip.music ? voices.begin() + kMusic : std::find(voices.begin(), voices.end(), nullptr);
    // With all channels taken, the search ends at the place of music or beyond. The voice then
    // stays unheard but still runs its time.
    if (!device().audible || (!clip.music && free >= voices.begin() + kMusic)) return;
    *free = this;  // whatever music was heard there is over
    channel_ = static_cast<int>(free - voices.begin());
    setVolume(volume);
    // Played once is 1 for music but 0 for a channel, which counts repeats.
    clip.music ? Mix_PlayMusic(clip.music, loop ? -1 : 1)
               : Mix_PlayChannel(channel_, clip.samples, loop ? -1 : 0);
    // A voice begun during a pause has to wait like the others.
    follow();
  }
  ~Voice() {
    // If newer music has taken the place, this voice no longer owns it and mustn't halt it.
    if (!heard()) return;
    clip_.music ? Mix_HaltMusic() : Mix_HaltChannel(channel_);
    device().voices[channel_] = nullptr;
  }
  Voice(const Voice&) = delete;
  Voice& operator=(const Voice&) = delete;

  void setVolume(float volume) {
    const int level = static_cast<int>(volume * MIX_MAX_VOLUME);
    if (heard()) clip_.music ? Mix_VolumeMusic(level) : Mix_Volume(channel_, level);
  }
  // Sounds unless the whole game is put aside.
  void follow() {
    if (!heard()) return;
    if (clip_.music)
      device().paused ? Mix_PauseMusic() : Mix_ResumeMusic();
    else
      device().paused ? Mix_Pause(channel_) : Mix_Resume(channel_);
  }
  bool over() const { return !loop_ && device().now() - started_ >= clip_.seconds; }

 private:
  bool heard() const { return channel_ >= 0 && device().voices[channel_] == this; }

  const Clip& clip_;
  bool loop_;
  double started_;
  int channel_ = -1;
};

}  // namespace

struct SoundSource::Parts {
  std::string clip;  // read when it is played
  bool loop = false;
  bool enabled = true;
  float volume = 1;
  std::unique_ptr<Voice> voice;                // its own clip
  std::vector<std::unique_ptr<Voice>> others;  // what sounds over it
};

SoundSource::SoundSource() : parts_(std::make_unique<Parts>()) {}
// Defined here, where Parts is complete, as unique_ptr needs for deleting it.
SoundSource::~SoundSource() = default;

void SoundSource::setClip(std::string_view name) {
  // Ends the source's own clip but not the sounds over it.
  parts_->voice.reset();
  parts_->clip = name;
}

// Takes effect at the next play(); a voice keeps the loop it was made with.
void SoundSource::setLoop(bool loop) { parts_->loop = loop; }

void SoundSource::setVolume(float volume) {
  parts_->volume = std::clamp(volume, 0.0f, 1.0f);
  if (parts_->voice) parts_->voice->setVolume(parts_->volume);
  for (const auto& voice : parts_->others) voice->setVolume(parts_->volume);
}

void SoundSource::setEnabled(bool enabled) {
  parts_->enabled = enabled;
  if (!enabled) stop();
}

void SoundSource::play() {
  // The new voice is made before the old one goes. If the clip can't be loaded, the old one sounds
  // on.
  if (!parts_->enabled || parts_->clip.empty()) return;
  if (const Clip* clip = device().clip(parts_->clip))
    parts_->voice = std::make_unique<Voice>(*clip, parts_->loop, parts_->volume);
}

void SoundSource::stop() {
  parts_->voice.reset();
  parts_->others.clear();
}

void SoundSource::playOnce(std::string_view name) {
  // Voices that are over give back their channels here, before the new one looks for a free
  // channel.
  std::erase_if(parts_->others, [](const auto& voice) { return voice->over(); });
  const Clip* clip = parts_->enabled ? device().clip(name) : nullptr;
  if (clip) parts_->others.push_back(std::make_unique<Voice>(*clip, false, parts_->volume));
}

bool SoundSource::playing() const {
  const auto sounds = [](const auto& voice) { return voice && !voice->over(); };
  return sounds(parts_->voice) || std::ranges::any_of(parts_->others, sounds);
}

void Mixer::setPaused(bool paused) {
  Device& all = device();
  // A repeated call must not move pausedAt or add the same pause twice.
  if (all.paused == paused) return;
  if (paused)
    all.pausedAt = Clock::sinceStart();
  else
    all.pausedFor += Clock::sinceStart() - all.pausedAt;
  // Set before the loop, since follow() reads it.
  all.paused = paused;
  for (Voice* voice : all.voices)
    if (voice) voice->follow();
}

}  // namespace velmora
