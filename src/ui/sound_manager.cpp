/*
 * Plays music and effects through three lasting sources and a passing one for each single effect.
 * Music changes in switchMusic, which stops one source before it starts the other. Loops and
 * clicks share audioSrc, so a new loop or a single effect first ends the running loop.
 */
#include "ui/sound_manager.h"

#include <cmath>

#include "engine/preferences.h"
#include "engine/stage.h"

namespace velmora {

namespace {
bool effectsOn() { return Preferences::getText("audioStatus", "on") == "on"; }
}  // namespace

SoundManager& SoundManager::Instance() {
  static Ref<SoundManager> instance;
  if (!instance) instance = Stage::get().single<SoundManager>("SoundManager");
  return *instance;
}

void SoundManager::created() {
  musicSrc.setClip("menuMusic");
  gameMusicSrc.setClip("gameMusic");
  for (auto* source : {&musicSrc, &gameMusicSrc, &audioSrc}) source->setLoop(true);
  // AddAudio doesn't ask the preference itself, so clicks depend on this flag.
  audioSrc.setEnabled(effectsOn());
}

void SoundManager::switchMusic(SoundSource& from, SoundSource& to) {
  if (Preferences::getText("musicStatus", "on") != "on") return;
  from.stop();
  to.play();
}

void SoundManager::PlayPauseAudioOnLoop(const std::string& kind, bool pause) {
  if (!effectsOn()) return;
  audioSrc.stop();
  if (pause) return;
  audioSrc.setClip(kind);
  audioSrc.play();
}

void SoundManager::PlayAudioOnce(const std::string& kind) {
  if (!effectsOn()) return;
  audioSrc.stop();
  // A source of its own, so that a loop started later doesn't cut the effect short.
  auto source = std::make_shared<SoundSource>();
  source->playOnce(kind);
  start(StopAndRemoveAudio(std::move(source)));
}

// The source lives as long as this waits for it, also when the screen that asked for the sound is gone.
Routine SoundManager::StopAndRemoveAudio(std::shared_ptr<SoundSource> source) {
  // The plain pointer stays valid because the parameter, kept in the coroutine's frame, owns the
  // source until the wait ends.
  const SoundSource* playing = source.get();
  co_await until([playing] { return !playing->playing(); });
}

void SoundManager::AddAudio(const std::string& kind) { audioSrc.playOnce(kind); }

void SoundManager::AddAudioListeners(const std::vector<Ref<Button>>& buttons, Ref<Button> button,
                                     const std::string& kind) {
  const Action sound{this, [kind](SoundManager& manager) { manager.AddAudio(kind); }};
  for (const auto& each : buttons) each->click.bind(sound);
  if (button) button->click.bind(sound);
}

void SoundManager::ChangeVolume(std::string_view parameter, int value) {
  // Decibels to amplitude: -20 gives 0.1, 0 gives 1. At -80 the formula would still leave 0.0001,
  // hence the cut to 0.
  const float volume = value <= -80 ? 0 : std::pow(10.0f, static_cast<float>(value) / 20);
  if (parameter == "musicVolume") musicSrc.setVolume(volume);
  if (parameter == "gameMusicVolume") gameMusicSrc.setVolume(volume);
  if (parameter == "audioVolume") audioSrc.setVolume(volume);
}

}  // namespace velmora
