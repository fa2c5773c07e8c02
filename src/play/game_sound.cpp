/*
 * Plays the game's music and the sound of audio questions, and switches all sound on or off. The
 * music is a short effect that a timer on the layer starts again and again. A question's sound
 * stops this timer and saves the volumes, and stopQuestionAudio() restores them.
 */
#include "play/game_sound.h"

#include "controller/base/downloads.h"
#include "platform/settings_keys.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kPitchTimer[] = "increasePitchforBGMusic";
constexpr float kMusicSeconds = 8;
constexpr float kFullMusicVolume = 0.8f;

bool wantsMusic() { return settings().getBool(keys::kMusic); }

void setVolumes(bool on) {
    setEffectsVolume(on ? 1 : 0);
    setMusicVolume(on ? kFullMusicVolume : 0);
}

}  // namespace

GameSound::GameSound(Node& layer) : layer_(layer), soundSwitchedOn_(effectsVolume() != 0) {
    preloadEffect(sounds::kMusic);
}

// Plays the music as a sound effect, because only effects can be played at a different pitch.
void GameSound::startMusic() {
    if (!wantsMusic()) return;
    stopEffect(bgMusicSoundId_);
    bgMusicSoundId_ = playEffect(sounds::kMusic);
    layer_.schedule(kPitchTimer, kMusicSeconds, [this] { increasePitchforBGMusic(); });
}

void GameSound::stopMusic() {
    stopEffect(std::exchange(bgMusicSoundId_, 0));
    layer_.unschedule(kPitchTimer);
}

void GameSound::increasePitchforBGMusic() {
    // The timer keeps running while music is switched off, so the music returns within 8 seconds
    // after it is switched on.
    if (!wantsMusic()) return;
    // Each restart adds 0.01, from 1 to 1.01, 1.02 and so on, until the pitch has reached 1.06.
    if (bgMusicPitch_ < 1.06) bgMusicPitch_ = static_cast<float>(bgMusicPitch_ + 0.01);
    bgMusicSoundId_ = playEffect(sounds::kMusic, false, bgMusicPitch_);
}

void GameSound::startQuestionMusic() {
    startMusic();
    if (soundSwitchedOn_) setVolumes(true);
}

void GameSound::playQuestionAudio(std::string_view bytes) {
    const std::string name = "questionaudio.mp3" + std::to_string(randomInt(1, 100));
    if (!roles::Downloads::saveFileToDisk(name, bytes)) return;
    savedVolumes_ = {effectsVolume(), musicVolume()};
    // Also ends the timer, which would otherwise start the music over the question.
    stopMusic();
    stopAllEffects();
    audioQuestionSoundId_ = playEffect(writableFolder() + name, true);
}

void GameSound::stopQuestionAudio() {
    stopEffect(std::exchange(audioQuestionSoundId_, 0));
    if (const auto saved = std::exchange(savedVolumes_, std::nullopt)) {
        setEffectsVolume(saved->effects);
        setMusicVolume(saved->music);
    }
}

bool GameSound::soundCallback() {
    playTapSound();
    // The volume that is really set decides, not the flag: a volume of 0 means that this tap
    // switches the sound on.
    soundSwitchedOn_ = effectsVolume() == 0;
    savedVolumes_.reset();
    setVolumes(soundSwitchedOn_);
    settings().setBool(keys::kEffect, soundSwitchedOn_);
    settings().setBool(keys::kMusic, soundSwitchedOn_);
    return soundSwitchedOn_;
}
