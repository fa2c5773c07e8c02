#pragma once

#include <string>
#include <string_view>
#include <vector>

// Sound: engine::playEffect("sounds/tap.mp3"). Main thread only; decoding runs on another thread. The format of a sound
// file is recognised by its content, not by its name. Without a sound device the functions behave the same, but nothing
// is heard.
namespace engine {

// Returns a unique id above 0, or 0 if the file is missing or not a sound. `pan` is only recorded for tests and does
// not change the sound.
int playEffect(std::string_view file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
void stopEffect(int id);  // does nothing for 0 or an effect that has ended
void stopAllEffects();

// Loads an asset into memory, so that it can be played without delay. Has no effect for an absolute path: such a file
// is read again each time, because its content may have changed.
void preloadEffect(std::string_view file);

// Plays music in a loop, in place of the previous music.
void playMusic(std::string_view file);
void stopMusic();
void pauseMusic();
void resumeMusic();

// Volumes range from 0 to 1, and larger values become 1. A change also applies to the sounds that are playing.
void setEffectsVolume(float volume);
float effectsVolume();
void setMusicVolume(float volume);
float musicVolume();
// Silences all sounds, for example while a video plays. The volumes and the sounds stay as they are.
void setMuted(bool muted);

struct PlayedSound {
    std::string file;
    bool isLooping;
    float pitch;
    float pan;
    float gain;
    int id;  // 0 if the file was missing or not a sound
};

// For tests: records the played effects and makes no noise, as long as the recorder exists. Only one may exist at a
// time. At its creation and at its destruction, all sounds stop and both volumes become 1.
class SoundRecorder {
public:
    SoundRecorder();
    ~SoundRecorder();
    SoundRecorder(const SoundRecorder&) = delete;
    SoundRecorder& operator=(const SoundRecorder&) = delete;

    std::vector<PlayedSound> playedSounds() const;
    bool isPlaying(int id) const;
    std::vector<int> playingEffects() const;  // ids of the effects that are playing, oldest first
    std::string currentMusicFile() const;     // the last file passed to playMusic(), or "" after stopMusic()
    bool isMuted() const;
};

}  // namespace engine
