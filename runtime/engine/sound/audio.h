#pragma once

#include <string>
#include <string_view>
#include <vector>

// Sound: engine::playEffect("sounds/tap.mp3"). Main thread only; decoding runs on a thread of its own.
// The kind of a sound file is told by its content, not by its name. Without a sound device everything
// behaves the same, unheard.
namespace engine {

// Gives an id above 0 that is never used twice, or 0 when the file is missing or no sound. `pan` is only
// noted: everybody plays in the middle.
int playEffect(std::string_view file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
void stopEffect(int id);  // 0 or ended: nothing
void stopAllEffects();

// Keeps a shipped file ready in memory. Absolute paths are read anew at each play: they come again with
// other contents.
void preloadEffect(std::string_view file);

// One background music at a time, looping; a new one replaces the old.
void playMusic(std::string_view file);
void stopMusic();
void pauseMusic();
void resumeMusic();

// 0 to 1; what is larger counts as 1. Heard at once, also on running sounds.
void setEffectsVolume(float volume);
float effectsVolume();
void setMusicVolume(float volume);
float musicVolume();

struct SoundPlay {
    std::string file;
    bool loop;
    float pitch;
    float pan;
    float gain;
    int id;  // 0: the file was missing or no sound
};

// While one lives, sound stays silent and plays are noted. For tests; one at a time. It starts with
// nothing playing and full volumes.
class SoundRecorder {
public:
    SoundRecorder();
    ~SoundRecorder();
    SoundRecorder(const SoundRecorder&) = delete;
    SoundRecorder& operator=(const SoundRecorder&) = delete;

    std::vector<SoundPlay> plays() const;
    bool runs(int id) const;           // paused effects count as running
    std::vector<int> running() const;  // the ids of effects, oldest first
    std::string music() const;         // asked for last and not stopped since, "" when none
};

}  // namespace engine
