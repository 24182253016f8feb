#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/controls/button.h"
#include "engine/mixer.h"

namespace velmora {

// All sound of the game: music for the menus, music for play, and effects by their kind, which is also the
// name of their clip: click, timer, timerRunningOut, outOfTime, correctAnswer, wrongAnswer,
// questionAppearing, challenge, levelUp, catBoom. Lives above the scenes. Players turn effects and music off
// with the preferences "audioStatus" and "musicStatus".
class SoundManager : public Component {
 public:
  static constexpr const char* CHALLENGE_SOUND = "challenge";
  static constexpr const char* LEVEL_UP_SOUND = "levelUp";
  static constexpr const char* Category_ANIMATION_SOUND = "catBoom";

  // Loops; stopped and played by whatever screen is open.
  SoundSource musicSrc, gameMusicSrc;
  // Effects that loop, and clicks over them. Disabled while effects are off.
  SoundSource audioSrc;

  static SoundManager& Instance();

  // One in place of the other, unless the player wants none.
  void PlayMenuMusic() { switchMusic(gameMusicSrc, musicSrc); }
  void PlayGameMusic() { switchMusic(musicSrc, gameMusicSrc); }

  void PlayPauseAudioOnLoop(const std::string& kind,
                            bool pause);        // "timer" and "timerRunningOut": one at a time
  void PlayAudioOnce(const std::string& kind);  // ends the loop
  void AddAudio(const std::string& kind);       // over everything else, as a click
  // Each of the buttons makes that sound from now on.
  void AddAudioListeners(const std::vector<Ref<Button>>& buttons, Ref<Button> button,
                         const std::string& kind);
  // "musicVolume", "gameMusicVolume" or "audioVolume" in decibels: 0 as recorded, -80 silent.
  void ChangeVolume(std::string_view parameter, int value);

  void created() override;

 private:
  void switchMusic(SoundSource& from, SoundSource& to);
  Routine StopAndRemoveAudio(std::shared_ptr<SoundSource> source);
};

}  // namespace velmora
