/*
 * Streams each sound through its own OpenAL source, with a voice that decodes small chunks and
 * queues them. If no device can be opened, or silence is wanted, a loopback device takes its place
 * and mixSamples() draws the samples from it, so that sounds still advance and end in time.
 * mixSamples() must be called regularly: it refills the queues, removes ended voices and counts
 * the time until a lost device may be replaced. The replacement happens in play(), and the voices
 * then get new sources but keep their readers.
 */
#include "engine/sound/sound_mixer.h"

#include "engine/device/device_log.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>

namespace engine {
namespace {

constexpr int kSilentSampleRate = 44100;
constexpr int kChunksPerSecond = 10;
constexpr double kSecondsBetweenOpenings = 5;  // The search for a device takes time, even if there is none.

template <typename Function>
Function loadExtension(const char* name) {
    // The null device asks for a function that is not tied to one device. The loopback function
    // needs this, because it is what creates the device.
    return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name));
}

}  // namespace

// Plays one sound on an OpenAL source. Decodes four chunks ahead.
class SoundMixer::Voice {
public:
    Voice(const Sound& sound, std::unique_ptr<SoundReader> reader) : sound_(sound), reader_(std::move(reader)) {
        createSource();
    }
    ~Voice() { deleteSource(); }

    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    // The source belongs to the sound device. After a change of the device, it must be created again.
    void createSource() {
        // Clears older errors, for example from setVolume() on a voice without a source, so that
        // the check below sees just the result of alGenSources.
        alGetError();
        alGenSources(1, &source_);
        if (alGetError() != AL_NO_ERROR) return;  // too many sounds at once, so this one is not played
        alGenBuffers(buffers_.size(), buffers_.data());
        alSourcef(source_, AL_PITCH, sound_.pitch);
        // The reader goes on from its current position. After a change of the device, chunks that
        // were still queued in the old source are therefore not heard.
        for (const ALuint buffer : buffers_) refillBuffer(buffer);
    }
    void deleteSource() {
        if (source_ == 0) return;
        // The source goes first, because OpenAL does not delete buffers that are still queued in a
        // source.
        alDeleteSources(1, &source_);
        alDeleteBuffers(buffers_.size(), buffers_.data());
        // Lets the destructor run after reopenDevice() has already deleted the source.
        source_ = 0;
    }

    Kind kind() const { return sound_.kind; }
    void setVolume(float volume) { alSourcef(source_, AL_GAIN, sound_.gain * volume); }

    void pause() {
        paused_ = true;
        alSourcePause(source_);
    }

    // Queues the next samples and plays them, unless the sound is paused. Returns false if the sound has ended.
    bool update() {
        if (source_ == 0) return false;
        // A paused voice counts as not ended, so the mixer keeps it.
        if (paused_) return true;
        ALint played = 0;
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(source_, 1, &buffer);
            refillBuffer(buffer);
        }
        ALint queued = 0;
        alGetSourcei(source_, AL_BUFFERS_QUEUED, &queued);
        ALint state = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        // A source does not play when it is new, was paused, or ran out of buffers before this
        // refill. In the last case the sound would stay stopped although new samples are queued.
        if (queued > 0 && state != AL_PLAYING) alSourcePlay(source_);
        return queued > 0;
    }

    void resume() {
        paused_ = false;
        update();
    }

private:
    void refillBuffer(ALuint buffer) {
        const auto samples = decodeChunk();
        // At the end of the sound the buffer stays out of the queue. The queue shrinks with each
        // played chunk, and update() reports the end when it is empty.
        if (samples.empty()) return;
        const auto format = reader_->channelCount() == 1 ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32;
        alBufferData(buffer, format, samples.data(), samples.size() * sizeof(float), reader_->sampleRate());
        alSourceQueueBuffers(source_, 1, &buffer);
    }

    std::vector<float> decodeChunk() {
        // Holds a tenth of a second: at 44100 Hz in stereo, 4410 frames or 8820 floats. The
        // minimum of 1 keeps the chunk from being empty at rates below 10.
        std::vector<float> samples(std::max(1, reader_->sampleRate() / kChunksPerSecond) * reader_->channelCount());
        std::size_t filled = 0;
        bool rewound = false;
        while (filled < samples.size()) {
            const auto count = reader_->read(std::span(samples).subspan(filled));
            filled += count;
            if (count > 0) {
                rewound = false;
            } else if (sound_.isLooping && !rewound) {
                reader_->rewind();
                rewound = true;
            } else {
                break;
            }
        }
        // The last chunk of a sound may be shorter. Without this, it would end in added silence.
        samples.resize(filled);
        return samples;
    }

    Sound sound_;
    std::unique_ptr<SoundReader> reader_;
    ALuint source_ = 0;
    std::array<ALuint, 4> buffers_{};
    bool paused_ = false;
};

SoundMixer::SoundMixer(Output output) : output_(output) { openDevice(); }

SoundMixer::~SoundMixer() {
    // The sources must be deleted while their context is still current.
    voices_.clear();
    closeDevice();
}

void SoundMixer::openDevice() {
    secondsSinceOpening_ = 0;
    device_ = output_ == Output::Device ? alcOpenDevice(nullptr) : nullptr;
    context_ = device_ ? alcCreateContext(device_, nullptr) : nullptr;
    if (context_) {
        hadDevice_ = true;
        silent_ = false;
    } else {
        if (device_) alcCloseDevice(device_);
        // `silent_` still has its value from before this attempt, so a failure that follows
        // another one is not logged again.
        if (output_ == Output::Device && !silent_) writeDeviceLog(LogPriority::Warning, "sound", "no sound device");
        const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                                 ALC_STEREO_SOFT,
                                 ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,
                                 ALC_FREQUENCY,
                                 kSilentSampleRate,
                                 0};
        silent_ = true;
        // Stereo floats are requested above because mixSamples() reserves two floats for each
        // frame.
        device_ = loadExtension<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
        context_ = alcCreateContext(device_, format);
    }
    alcMakeContextCurrent(context_);
}

void SoundMixer::closeDevice() {
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
    alcCloseDevice(device_);
}

// Returns false if there has never been a device. The mixer then does not search for one with each new sound.
bool SoundMixer::isDeviceLost() const {
    if (silent_) return hadDevice_;
    // If the query fails and writes nothing, the device counts as connected.
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(device_, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

void SoundMixer::reopenDevice() {
    // Must happen before the old context is destroyed, since the source names belong to it.
    for (auto& [id, voice] : voices_) voice->deleteSource();
    closeDevice();
    openDevice();
    for (auto& [id, voice] : voices_) {
        voice->createSource();
        // A new source starts at full gain. A voice that got no source is removed by the next
        // mixSamples().
        voice->setVolume(volume(voice->kind()));
    }
}

void SoundMixer::play(const Sound& sound, std::unique_ptr<SoundReader> reader) {
    // Opening resets the counter, so attempts are at least five seconds apart, measured in the
    // time passed to mixSamples().
    if (secondsSinceOpening_ >= kSecondsBetweenOpenings && isDeviceLost()) reopenDevice();
    auto voice = std::make_unique<Voice>(sound, std::move(reader));
    voice->setVolume(volume(sound.kind));
    // The first update starts the playback. A voice without a source or without samples returns
    // false and is destroyed here.
    if (voice->update()) voices_.emplace(sound.id, std::move(voice));
}

void SoundMixer::stop(int id) { voices_.erase(id); }

void SoundMixer::stop(Kind kind) {
    std::erase_if(voices_, [&](const auto& entry) { return entry.second->kind() == kind; });
}

void SoundMixer::pause(Kind kind) {
    for (auto& [id, voice] : voices_) {
        if (voice->kind() == kind) voice->pause();
    }
}

void SoundMixer::resume(Kind kind) {
    for (auto& [id, voice] : voices_) {
        if (voice->kind() == kind) voice->resume();
    }
}

void SoundMixer::setVolume(Kind kind, float volume) {
    // Stored as well, because play() and reopenDevice() read it for new sources.
    volumes_[static_cast<int>(kind)] = volume;
    for (auto& [id, voice] : voices_) {
        if (voice->kind() == kind) voice->setVolume(volume);
    }
}

std::vector<int> SoundMixer::playingSounds(Kind kind) const {
    std::vector<int> ids;
    for (const auto& [id, voice] : voices_) {
        if (voice->kind() == kind) ids.push_back(id);
    }
    return ids;
}

std::vector<float> SoundMixer::mixSamples(double seconds) {
    static const auto render = loadExtension<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    secondsSinceOpening_ += seconds;
    std::vector<float> mixedSamples;
    const auto refill = [this] { std::erase_if(voices_, [](const auto& entry) { return !entry.second->update(); }); };
    refill();
    // Example: 0.25 s of silence needs 11025 frames, rendered as 4410, 4410 and 2205. The refill
    // after each part is needed because a voice has just four chunks queued and would run dry in a
    // longer step. With a real device nothing is rendered and the result is empty.
    for (auto left = silent_ ? static_cast<int>(seconds * kSilentSampleRate) : 0; left > 0;) {
        const int frames = std::min(left, kSilentSampleRate / kChunksPerSecond);
        mixedSamples.resize(mixedSamples.size() + 2 * frames);
        render(device_, mixedSamples.data() + mixedSamples.size() - 2 * frames, frames);
        left -= frames;
        refill();
    }
    return mixedSamples;
}

}  // namespace engine
