#pragma once

#include <optional>
#include <string_view>

#include "engine/scene/node.h"

// The music of a game, which starts again a little higher every few seconds; the sound of an audio question, which
// takes its place; and the switch for all sound. Its timer runs on the scene's layer.
class PlaySound {
public:
    explicit PlaySound(engine::Node& layer);

    // From the beginning, if the player wants music.
    void startMusic();
    void stopMusic();
    void beginQuestion();

    // Loops until it is stopped.
    void playQuestionAudio(std::string_view bytes);
    void stopQuestionAudio();

    // Off when anything can be heard, else on. Tells which it is now.
    bool soundCallback();
    bool isSwitchedOn() const { return soundSwitchedOn_; }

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
    std::optional<Volumes> savedVolumes_;  // from before the question's audio, unless the player has switched since
};
