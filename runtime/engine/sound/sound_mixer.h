#pragma once

#include "engine/sound/sound_reader.h"

#include <AL/alc.h>

#include <array>
#include <map>
#include <memory>
#include <vector>

// Plays sounds, with or without a sound device. If the device is lost, for example because the sound server has
// restarted, the next sound opens one again. Only one mixer may exist, and only the thread that created it uses it.
namespace engine {

class SoundMixer {
public:
    enum class Output { Device, Silence };
    enum class Kind { Effect, Music };

    struct Sound {
        int id;
        Kind kind;
        bool isLooping;
        float pitch;
        float gain;
    };

    // Uses Output::Silence if there is no sound device.
    explicit SoundMixer(Output output);
    ~SoundMixer();
    SoundMixer(const SoundMixer&) = delete;
    SoundMixer& operator=(const SoundMixer&) = delete;

    void play(const Sound& sound, std::unique_ptr<SoundReader> reader);
    void stop(int id);
    void stop(Kind kind);
    void pause(Kind kind);
    void resume(Kind kind);
    void setVolume(Kind kind, float volume);
    std::vector<int> playingSounds(Kind kind) const;
    // Closes the sound device and opens the current default device. All sounds continue there.
    void reopenDevice();

    // Decodes the next samples and removes the sounds that have ended. Call this function about every 50 ms. `seconds`
    // is the time since the last call. With a sound device, the sounds play in real time, and the result is empty.
    // Otherwise they advance by that time, and the function returns the mixed samples (stereo, 44,100 Hz).
    std::vector<float> mixSamples(double seconds);

private:
    class Voice;

    float volume(Kind kind) const { return volumes_[static_cast<int>(kind)]; }
    void openDevice();
    void closeDevice();
    bool isDeviceLost() const;

    const Output output_;
    bool hadDevice_ = false;  // true once a sound device has been opened
    double secondsSinceOpening_ = 0;
    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    bool silent_ = false;
    std::array<float, 2> volumes_{1, 1};
    std::map<int, std::unique_ptr<Voice>> voices_;
};

}  // namespace engine
