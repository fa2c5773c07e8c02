/*
 * Keeps the settings and the sound cache on the calling thread and sends the work on the mixer as
 * jobs to a second thread, which creates, uses and destroys the mixer alone. A file is loaded and
 * opened before its job is posted, so a failure is known at once and gives the id 0. Jobs run in
 * the order of posting, which lets a stop follow a play without waiting. The recorder replaces the
 * thread with one that has a silent output, and later switches back.
 */
#include "engine/sound/audio.h"

#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/missing_files.h"
#include "engine/sound/sound_mixer.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <future>
#include <optional>
#include <thread>

namespace engine {
namespace {

using Kind = SoundMixer::Kind;
using Output = SoundMixer::Output;

// The thread that owns the mixer. It runs the posted jobs in order.
class SoundThread {
public:
    using Job = std::packaged_task<void(SoundMixer&)>;

    SoundThread() : thread_([this] { run(); }) {}

    std::future<void> post(Job job) {
        // The future must be taken before the job is moved. Callers may ignore it, because the
        // future of a packaged task does not block when it is destroyed.
        auto done = job.get_future();
        const std::lock_guard lock(mutex_);
        jobs_.push_back(std::move(job));
        wakeCondition_.notify_one();
        return done;
    }

    // Stops all sounds. Later sounds are played on `output`.
    void restart(Output output) {
        // Once the old thread is joined, nothing else reads these fields, so they are set without
        // the lock.
        stop();
        output_ = output;
        stopping_ = false;
        thread_ = std::thread([this] { run(); });
    }

    void stop() {
        {
            const std::lock_guard lock(mutex_);
            stopping_ = true;
            wakeCondition_.notify_one();
        }
        thread_.join();
    }

private:
    using Clock = std::chrono::steady_clock;

    void run() {
        std::optional<SoundMixer> mixer;  // created with the first job, because opening a device takes time
        auto last = Clock::now();
        while (true) {
            std::vector<Job> jobs;
            {
                std::unique_lock lock(mutex_);
                const auto hasWork = [this] { return stopping_ || !jobs_.empty(); };
                if (mixer) {
                    // Wakes up even without a job, because playing sounds need new samples. A
                    // voice queues up to 0.4 s, so a pause of 50 ms leaves a wide margin.
                    wakeCondition_.wait_for(lock, std::chrono::milliseconds(50), hasWork);
                } else {
                    wakeCondition_.wait(lock, hasWork);
                }
                // Jobs that are still waiting are dropped. The mixer is destroyed on return, still
                // on its own thread.
                if (stopping_) return jobs_.clear();
                // Takes the whole batch, so that the jobs run without the lock and post() does not
                // have to wait for them.
                jobs.swap(jobs_);
            }
            if (!mixer) {
                mixer.emplace(output_);
                // Keeps the wait for the first job and the opening of the device out of the first
                // step.
                last = Clock::now();
            }
            // Limits the step to one second. Otherwise, after the process was suspended, silent sounds would advance by
            // the whole time of the suspension.
            const auto now = Clock::now();
            mixer->mixSamples(std::min(1.0, std::chrono::duration<double>(now - last).count()));
            last = now;
            // Comes after the mixing, so that the time that has passed does not advance a sound
            // started by this batch. An exception from a job is stored in its future and does not
            // end the thread.
            for (auto& job : jobs) job(*mixer);
        }
    }

    std::mutex mutex_;
    std::condition_variable wakeCondition_;
    std::vector<Job> jobs_;
    bool stopping_ = false;
    Output output_ = Output::Device;
    // Declared last, because the thread starts at once and run() uses the members above.
    std::thread thread_;
};

struct Audio {
    SoundThread thread;
    std::map<std::string, std::shared_ptr<const std::string>> assetCache;
    int lastId = 0;
    float effectsVolume = 1;
    float musicVolume = 1;
    bool isMuted = false;
    std::string currentMusicFile;
    // Has a value only while a SoundRecorder exists, and playEffect() records only then.
    std::optional<std::vector<PlayedSound>> playedSounds;

    // The new thread creates a new mixer, so the settings sent to the old one are reset. `lastId`
    // continues, so an id from before the restart is not given to a later sound.
    void restart(Output output) {
        thread.restart(output);
        effectsVolume = musicVolume = 1;
        isMuted = false;
        currentMusicFile.clear();
    }
};

Audio& audio() {
    static auto* audio = [] {
        // Joins the thread at exit. The object itself is never deleted, so that destructors that
        // run late can still use it.
        std::atexit([] { engine::audio().thread.stop(); });
        return new Audio;
    }();
    return *audio;
}

std::shared_ptr<const std::string> loadSoundFile(std::string_view file) {
    const auto path = fullPath(file);
    // A path that was not resolved is not cached either, so a later call tries again.
    if (path.empty() || file.starts_with('/')) return std::make_shared<std::string>(readFile(path));
    auto& kept = audio().assetCache[path];
    if (!kept) kept = std::make_shared<std::string>(readFile(path));
    return kept;
}

// Returns the id of the sound, or 0 if the file is missing or not a sound.
int play(std::string_view file, Kind kind, bool loop, float pitch, float gain) {
    auto reader = SoundReader::open(loadSoundFile(file));
    if (!reader) {
        if (file.starts_with('/')) {
            writeDeviceLog(LogPriority::Warning, "sound", "missing or no sound: " + std::string(file));
        } else {
            reportMissingFile(file);
        }
        return 0;
    }
    const SoundMixer::Sound sound{++audio().lastId, kind, loop, pitch, gain};
    // The lambda owns the reader and is mutable so that it can hand it on to the mixer. The id is
    // returned before the sound starts.
    audio().thread.post(SoundThread::Job(
        [sound, reader = std::move(reader)](SoundMixer& mixer) mutable { mixer.play(sound, std::move(reader)); }));
    return sound.id;
}

template <typename Function>
void postJob(Function&& job) {
    audio().thread.post(SoundThread::Job(std::forward<Function>(job)));
}

// Example: 1.5 gives 1 and -0.5 gives 0. NaN also gives 0, because it fails the comparison.
float clampVolume(float volume) { return volume > 0 ? std::min(volume, 1.0F) : 0; }

// Muting changes just the values that are sent. With an effects volume of 0.8, the mixer gets 0
// while muted and 0.8 again afterwards, because the stored volume is not touched.
void updateMixerVolumes() {
    const float factor = audio().isMuted ? 0 : 1;
    postJob([effects = factor * audio().effectsVolume, music = factor * audio().musicVolume](SoundMixer& mixer) {
        mixer.setVolume(Kind::Effect, effects);
        mixer.setVolume(Kind::Music, music);
    });
}

}  // namespace

int playEffect(std::string_view file, bool loop, float pitch, float pan, float gain) {
    const int id = play(file, Kind::Effect, loop, pitch, gain);
    // Failed sounds are recorded too, with the id 0.
    if (audio().playedSounds) audio().playedSounds->push_back({std::string(file), loop, pitch, pan, gain, id});
    return id;
}

void stopEffect(int id) {
    postJob([id](SoundMixer& mixer) { mixer.stop(id); });
}

void stopAllEffects() {
    postJob([](SoundMixer& mixer) { mixer.stop(Kind::Effect); });
}

void preloadEffect(std::string_view file) { loadSoundFile(file); }

void playMusic(std::string_view file) {
    stopMusic();
    play(file, Kind::Music, true, 1, 1);
    // Must follow stopMusic(), which clears the name. It is set even if the file could not be
    // played.
    audio().currentMusicFile = file;
}

void stopMusic() {
    postJob([](SoundMixer& mixer) { mixer.stop(Kind::Music); });
    audio().currentMusicFile.clear();
}

void pauseMusic() {
    postJob([](SoundMixer& mixer) { mixer.pause(Kind::Music); });
}

void resumeMusic() {
    postJob([](SoundMixer& mixer) { mixer.resume(Kind::Music); });
}

void setEffectsVolume(float volume) {
    audio().effectsVolume = clampVolume(volume);
    updateMixerVolumes();
}

float effectsVolume() { return audio().effectsVolume; }

void setMusicVolume(float volume) {
    audio().musicVolume = clampVolume(volume);
    updateMixerVolumes();
}

float musicVolume() { return audio().musicVolume; }

void setMuted(bool muted) {
    audio().isMuted = muted;
    updateMixerVolumes();
}

SoundRecorder::SoundRecorder() {
    audio().restart(Output::Silence);
    audio().playedSounds.emplace();
}

SoundRecorder::~SoundRecorder() {
    audio().restart(Output::Device);
    audio().playedSounds.reset();
}

std::vector<PlayedSound> SoundRecorder::playedSounds() const { return *audio().playedSounds; }

bool SoundRecorder::isPlaying(int id) const { return std::ranges::count(playingEffects(), id) > 0; }

std::vector<int> SoundRecorder::playingEffects() const {
    std::vector<int> ids;
    // Waits for the job, which writes to the local `ids` by reference. All plays and stops posted
    // earlier have then been carried out as well, so the answer includes them.
    audio().thread.post(SoundThread::Job([&](SoundMixer& mixer) { ids = mixer.playingSounds(Kind::Effect); })).get();
    return ids;
}

std::string SoundRecorder::currentMusicFile() const { return audio().currentMusicFile; }

bool SoundRecorder::isMuted() const { return audio().isMuted; }

}  // namespace engine
