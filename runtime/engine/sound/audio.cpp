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
        auto done = job.get_future();
        const std::lock_guard lock(mutex_);
        jobs_.push_back(std::move(job));
        woken_.notify_one();
        return done;
    }

    // Stops all sounds. Later sounds are played on `output`.
    void restart(Output output) {
        stop();
        output_ = output;
        stopping_ = false;
        thread_ = std::thread([this] { run(); });
    }

    void stop() {
        {
            const std::lock_guard lock(mutex_);
            stopping_ = true;
            woken_.notify_one();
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
                const auto woken = [this] { return stopping_ || !jobs_.empty(); };
                if (mixer) {
                    woken_.wait_for(lock, std::chrono::milliseconds(50), woken);
                } else {
                    woken_.wait(lock, woken);
                }
                if (stopping_) return jobs_.clear();
                jobs.swap(jobs_);
            }
            if (!mixer) {
                mixer.emplace(output_);
                last = Clock::now();
            }
            // Limits the step to one second. Otherwise the sounds would skip the time during which the process was
            // suspended.
            const auto now = Clock::now();
            mixer->advance(std::min(1.0, std::chrono::duration<double>(now - last).count()));
            last = now;
            for (auto& job : jobs) job(*mixer);
        }
    }

    std::mutex mutex_;
    std::condition_variable woken_;
    std::vector<Job> jobs_;
    bool stopping_ = false;
    Output output_ = Output::Device;
    std::thread thread_;
};

struct Audio {
    SoundThread thread;
    std::map<std::string, std::shared_ptr<const std::string>> shipped;
    int last_id = 0;
    float effects_volume = 1;
    float music_volume = 1;
    std::string music;
    std::optional<std::vector<SoundPlay>> plays;

    void restart(Output output) {
        thread.restart(output);
        effects_volume = music_volume = 1;
        music.clear();
    }
};

Audio& audio() {
    static auto* audio = [] {
        std::atexit([] { engine::audio().thread.stop(); });
        return new Audio;
    }();
    return *audio;
}

std::shared_ptr<const std::string> bytesOf(std::string_view file) {
    const auto path = fullPath(file);
    if (path.empty() || file.starts_with('/')) return std::make_shared<std::string>(readFile(path));
    auto& kept = audio().shipped[path];
    if (!kept) kept = std::make_shared<std::string>(readFile(path));
    return kept;
}

// Returns the id of the sound, or 0 if the file is missing or not a sound.
int play(std::string_view file, Kind kind, bool loop, float pitch, float gain) {
    auto reader = SoundReader::open(bytesOf(file));
    if (!reader) {
        if (file.starts_with('/')) {
            writeDeviceLog(LogPriority::Warning, "sound", "missing or no sound: " + std::string(file));
        } else {
            noteMissingFile(file);
        }
        return 0;
    }
    const SoundMixer::Sound sound{++audio().last_id, kind, loop, pitch, gain};
    audio().thread.post(SoundThread::Job(
        [sound, reader = std::move(reader)](SoundMixer& mixer) mutable { mixer.play(sound, std::move(reader)); }));
    return sound.id;
}

template <typename Function>
void tell(Function&& job) {
    audio().thread.post(SoundThread::Job(std::forward<Function>(job)));
}

float volumeFrom(float volume) { return volume > 0 ? std::min(volume, 1.0F) : 0; }

}  // namespace

int playEffect(std::string_view file, bool loop, float pitch, float pan, float gain) {
    const int id = play(file, Kind::Effect, loop, pitch, gain);
    if (audio().plays) audio().plays->push_back({std::string(file), loop, pitch, pan, gain, id});
    return id;
}

void stopEffect(int id) {
    tell([id](SoundMixer& mixer) { mixer.stop(id); });
}

void stopAllEffects() {
    tell([](SoundMixer& mixer) { mixer.stop(Kind::Effect); });
}

void preloadEffect(std::string_view file) { bytesOf(file); }

void playMusic(std::string_view file) {
    stopMusic();
    play(file, Kind::Music, true, 1, 1);
    audio().music = file;
}

void stopMusic() {
    tell([](SoundMixer& mixer) { mixer.stop(Kind::Music); });
    audio().music.clear();
}

void pauseMusic() {
    tell([](SoundMixer& mixer) { mixer.pause(Kind::Music); });
}

void resumeMusic() {
    tell([](SoundMixer& mixer) { mixer.resume(Kind::Music); });
}

void setEffectsVolume(float volume) {
    audio().effects_volume = volumeFrom(volume);
    tell([volume = effectsVolume()](SoundMixer& mixer) { mixer.setVolume(Kind::Effect, volume); });
}

float effectsVolume() { return audio().effects_volume; }

void setMusicVolume(float volume) {
    audio().music_volume = volumeFrom(volume);
    tell([volume = musicVolume()](SoundMixer& mixer) { mixer.setVolume(Kind::Music, volume); });
}

float musicVolume() { return audio().music_volume; }

SoundRecorder::SoundRecorder() {
    audio().restart(Output::Silence);
    audio().plays.emplace();
}

SoundRecorder::~SoundRecorder() {
    audio().restart(Output::Device);
    audio().plays.reset();
}

std::vector<SoundPlay> SoundRecorder::plays() const { return *audio().plays; }

bool SoundRecorder::runs(int id) const { return std::ranges::count(running(), id) > 0; }

std::vector<int> SoundRecorder::running() const {
    std::vector<int> ids;
    audio().thread.post(SoundThread::Job([&](SoundMixer& mixer) { ids = mixer.running(Kind::Effect); })).get();
    return ids;
}

std::string SoundRecorder::music() const { return audio().music; }

}  // namespace engine
