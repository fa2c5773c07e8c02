#pragma once

#include <optional>
#include <string_view>

#include "engine/scene/node.h"

// The sound of a game. A timer on the scene's layer restarts the music every few seconds, at first with a slightly
// higher pitch each time. The sound of an audio question replaces the music.
class GameSound {
public:
    explicit GameSound(engine::Node& layer);

    // Starts the music from the beginning, unless the player has switched music off.
    void startMusic();
    void stopMusic();
    void startQuestionMusic();

    // Repeats the sound until stopQuestionAudio() is called.
    void playQuestionAudio(std::string_view bytes);
    void stopQuestionAudio();

    // Switches all sound off if effects can be heard, otherwise on. Returns whether the sound is on afterwards.
    bool soundCallback();
    bool isSoundOn() const { return soundSwitchedOn_; }

private:
    struct Volumes {
        float effects;
        float music;
    };

    void increasePitchforBGMusic();

    engine::Node& layer_;
    bool soundSwitchedOn_;
    int bgMusicSoundId_ = 0;
    float bgMusicPitch_ = 1;
    int audioQuestionSoundId_ = 0;
    // The volumes to restore after an audio question. Deleted if the player taps the sound switch during the question,
    // because the new volumes must stay.
    std::optional<Volumes> savedVolumes_;
};
