#pragma once

#include "engine/sound/sound_reader.h"

#include <AL/alc.h>

#include <array>
#include <map>
#include <memory>
#include <vector>

// The sounds that run and the device they are heard on. Belongs to the thread that made it; only one may
// live at a time.
namespace engine {

class SoundMixer {
public:
    enum class Output { Device, Silence };
    enum class Kind { Effect, Music };

    struct Sound {
        int id;
        Kind kind;
        bool loop;
        float pitch;
        float gain;
    };

    // Falls back to silence when there is no device.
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
    std::vector<int> running(Kind kind) const;

    // Decodes ahead and drops what has ended. To be called every 50 ms or so. A device keeps its own time;
    // in silence sounds run on by `seconds`, and what would have been heard comes back: stereo, 44,100 Hz.
    std::vector<float> advance(double seconds);

private:
    class Voice;

    float volume(Kind kind) const { return volumes_[static_cast<int>(kind)]; }

    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    bool silent_ = false;
    std::array<float, 2> volumes_{1, 1};
    std::map<int, std::unique_ptr<Voice>> voices_;
};

}  // namespace engine
