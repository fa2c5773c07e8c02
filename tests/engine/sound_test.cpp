/*
 * Tests sound from the single reader up to the global playing functions, without listening to
 * anything. Tones of known pitch and loudness are written to files, opened as readers and given to
 * a mixer with silent output. Mixing a stretch of time both moves the sounds forward and yields
 * the samples to measure. The reader tests hand whole and broken contents straight to
 * SoundReader::open, while the Audio tests ask a SoundRecorder what was requested and what still
 * plays.
 */
#include "engine/device/files.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_mixer.h"
#include "fresh_data_folder.h"

#include <chrono>
#include <cmath>
#include <numbers>
#include <thread>

namespace {

using engine::SoundMixer;
using Kind = SoundMixer::Kind;

// Writes a sound file with a constant tone of 441 Hz. Returns its path.
std::string writeToneFile(const std::string& path, double seconds, int format = SF_FORMAT_WAV | SF_FORMAT_PCM_16) {
    SF_INFO info{};
    info.samplerate = 44100;
    info.channels = 2;
    info.format = format;
    // The two channels are interleaved: 0.25 seconds give 11025 frames and so 22050 samples.
    std::vector<float> samples(static_cast<std::size_t>(seconds * info.samplerate) * 2);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // The whole-number division i / 2 gives the frame, so both channels get the same value.
        // One period takes 44100 / 441 = 100 frames.
        samples[i] = 0.5F * static_cast<float>(std::sin(i / 2 * 2 * std::numbers::pi * 441 / info.samplerate));
    }
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    EXPECT_TRUE(file) << sf_strerror(nullptr);
    sf_write_float(file, samples.data(), samples.size());
    // Closing completes the header and writes out the data, so it must happen before the file is
    // read.
    sf_close(file);
    return path;
}

// Returns a WAV file with ten sample frames.
std::string makeWav(int channels, int rate) {
    // Takes the lowest bytes of the value as they lie in memory: 0x4000 in two bytes becomes 00
    // 40.
    const auto number = [](int value, int bytes) {
        return std::string(reinterpret_cast<const char*>(&value), bytes);  // little-endian
    };
    std::string samples;
    // 0x4000 is 16384, half of the full scale of 32768, so it is read back as 0.5.
    for (int i = 0; i < 10 * channels; ++i) samples += number(0x4000, 2);
    // The fields add up to 2 + 2 + 4 + 4 + 2 + 2 = 16 bytes, the size announced in front of them.
    const std::string format =
        number(1, 2) + number(channels, 2) + number(rate, 4) + number(0, 4) + number(2 * channels, 2) + number(16, 2);
    const std::string chunks =
        "WAVEfmt " + number(16, 4) + format + "data" + number(static_cast<int>(samples.size()), 4) + samples;
    // The RIFF size leaves out the eight bytes before the chunks. With one channel it is 56, and
    // the file has 64 bytes.
    return "RIFF" + number(static_cast<int>(chunks.size()), 4) + chunks;
}

// The reader gets the contents alone, so it cannot go by the name of the file.
std::unique_ptr<engine::SoundReader> openSound(const std::string& path) {
    return engine::SoundReader::open(std::make_shared<std::string>(engine::readFile(path)));
}

struct SoundMeasurement {
    double loudness;  // the largest absolute sample
    double pitch;     // in Hz, measured by counting zero crossings
};

// Mixing moves the sounds forward, so a call continues where the last one ended. Some tests drop
// the result and just let time pass.
SoundMeasurement measureSound(SoundMixer& mixer, double seconds) {
    const auto samples = mixer.mixSamples(seconds);
    SoundMeasurement measured{0, 0};
    // Looks at one of the two interleaved channels; i - 2 is the same channel one frame earlier.
    for (std::size_t i = 2; i < samples.size(); i += 2) {
        measured.loudness = std::max<double>(measured.loudness, std::abs(samples[i]));
        // A sine rises through zero once per period, so these rises divided by the seconds give
        // the frequency.
        measured.pitch += samples[i - 2] < 0 && samples[i] >= 0;
    }
    measured.pitch /= seconds;
    return measured;
}

TEST(SoundMixer, AppliesPitchGainVolumeAndLooping) {
    const FreshDataFolder folder;
    const auto tone = writeToneFile(folder.path() + "/tone", 0.25);
    SoundMixer mixer(SoundMixer::Output::Silence);

    // The values are id, kind, looping, pitch and gain. One second plays the tone of 0.25 seconds
    // four times, and 110 full periods per round make about 440 rises, close enough to 441.
    mixer.play({1, Kind::Effect, true, 1, 1}, openSound(tone));
    auto measured = measureSound(mixer, 1);
    EXPECT_NEAR(measured.pitch, 441, 5) << "the loop must have no gap";
    EXPECT_NEAR(measured.loudness, 0.5, 0.03);

    // The tone's 0.5 times the volume of 0.5 makes 0.25. The music volume must not touch an
    // effect.
    mixer.setVolume(Kind::Effect, 0.5);
    mixer.setVolume(Kind::Music, 0);
    // Lets the change of volume pass before the measurement.
    measureSound(mixer, 0.1);
    EXPECT_NEAR(measureSound(mixer, 0.5).loudness, 0.25, 0.02);

    mixer.pause(Kind::Effect);
    measureSound(mixer, 0.1);
    EXPECT_EQ(measureSound(mixer, 0.5).loudness, 0);
    // A paused sound is silent but still counts as playing.
    EXPECT_EQ(mixer.playingSounds(Kind::Effect), std::vector{1});
    mixer.resume(Kind::Effect);
    EXPECT_NEAR(measureSound(mixer, 0.5).loudness, 0.25, 0.02);
    mixer.stop(1);
    mixer.setVolume(Kind::Effect, 1);
    measureSound(mixer, 0.1);  // Newer versions of OpenAL fade out a stopped sound.

    // Expected are 441 * 1.07 = 471.87 Hz and a loudness of 0.5 * 0.2 = 0.1.
    mixer.play({2, Kind::Effect, true, 1.07F, 0.2F}, openSound(tone));
    measured = measureSound(mixer, 1);
    EXPECT_NEAR(measured.pitch, 441 * 1.07, 5);
    EXPECT_NEAR(measured.loudness, 0.1, 0.02);
    mixer.stop(Kind::Effect);

    // Without looping, the sound is still there after 0.2 of its 0.25 seconds and gone after 0.4.
    mixer.play({3, Kind::Effect, false, 1, 1}, openSound(tone));
    measureSound(mixer, 0.2);
    EXPECT_EQ(mixer.playingSounds(Kind::Effect), std::vector{3});
    measureSound(mixer, 0.2);
    EXPECT_TRUE(mixer.playingSounds(Kind::Effect).empty());
}

TEST(SoundMixer, CanPlayOverlappingLongSounds) {
    const FreshDataFolder folder;
    const auto music = writeToneFile(folder.path() + "/music", 10);
    SoundMixer mixer(SoundMixer::Output::Silence);
    mixer.play({1, Kind::Effect, false, 1, 0.5}, openSound(music));
    // The second sound starts at 8 seconds, so the first ends at 10 and the second at 18. The
    // checks fall at 8, 11 and 19 seconds.
    measureSound(mixer, 8);
    mixer.play({2, Kind::Effect, false, 1, 0.5}, openSound(music));
    EXPECT_EQ(mixer.playingSounds(Kind::Effect), (std::vector{1, 2}));
    measureSound(mixer, 3);
    EXPECT_EQ(mixer.playingSounds(Kind::Effect), std::vector{2});
    measureSound(mixer, 8);
    EXPECT_TRUE(mixer.playingSounds(Kind::Effect).empty());
}

TEST(SoundMixer, ContinuesAllSoundsAfterOpeningTheDeviceAgain) {
    const FreshDataFolder folder;
    const auto tone = writeToneFile(folder.path() + "/tone", 0.25);
    SoundMixer mixer(SoundMixer::Output::Silence);
    mixer.setVolume(Kind::Music, 0.5);
    mixer.play({1, Kind::Music, true, 1.07F, 1}, openSound(tone));
    mixer.play({2, Kind::Effect, true, 1, 1}, openSound(tone));
    mixer.pause(Kind::Effect);
    // Pitch, volume, looping and pause must survive this. The music alone gives 0.5 * 0.5 = 0.25,
    // with nothing heard of the paused effect.
    mixer.reopenDevice();
    const auto measured = measureSound(mixer, 1);
    EXPECT_NEAR(measured.pitch, 441 * 1.07, 5);
    EXPECT_NEAR(measured.loudness, 0.25, 0.02);
    mixer.resume(Kind::Effect);
    // Where the peaks of both tones meet, 0.25 and 0.5 add up to more than either reaches alone.
    EXPECT_GT(measureSound(mixer, 0.5).loudness, 0.5);
}

TEST(SoundReader, RecognizesTheFormatByTheContent) {
    const FreshDataFolder folder;
    const auto path = folder.path() + "/questionaudio.mp357";
    for (const int format : {SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, SF_FORMAT_OGG | SF_FORMAT_VORBIS}) {
        writeToneFile(path, 0.5, format);
        auto reader = openSound(path);
        ASSERT_TRUE(reader) << format;
        // Has room for one second, twice the sound's 22050 frames or 44100 samples. The tolerance
        // allows for the padding of MP3 encoders.
        std::vector<float> samples(2 * 44100);
        EXPECT_NEAR(static_cast<double>(reader->read(samples)), 44100, 5000) << format;
    }
    auto tagged = engine::readFile(writeToneFile(path, 0.5, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III));
    // The header ends with the size of the ten bytes behind it. The literal needs its explicit
    // length, or the string would end at the first zero byte.
    tagged.insert(0, std::string("ID3\x04\0\0\0\0\0\x0a", 10) + std::string(10, '\0'));
    EXPECT_TRUE(engine::SoundReader::open(std::make_shared<std::string>(tagged)));

    for (const std::string broken : {"", "no sound at all, just a text", "RIFF", "ID3"}) {
        EXPECT_FALSE(engine::SoundReader::open(std::make_shared<std::string>(broken))) << broken;
    }
}

TEST(SoundReader, RejectsUnusualChannelCountsAndSampleRates) {
    // The cases lie on both sides of the limits: 8 and 9 channels, 7999 and 8000 Hz, 192000 and
    // 192001 Hz.
    const struct {
        int channels;
        int rate;
        bool isTaken;
    } cases[] = {{1, 8'000, true},  {2, 192'000, true},  {8, 44'100, true},        {9, 44'100, false},
                 {1, 7'999, false}, {1, 192'001, false}, {1, 2'000'000'000, false}};
    for (const auto& [channels, rate, isTaken] : cases) {
        const auto reader = engine::SoundReader::open(std::make_shared<std::string>(makeWav(channels, rate)));
        ASSERT_EQ(reader != nullptr, isTaken) << channels << " channels, " << rate << " Hz";
        if (!reader) continue;
        // All zeros and longer than ten frames of eight channels, so that a sample written past
        // the end shows.
        std::vector<float> samples(100);
        const std::size_t read = reader->read(samples);
        EXPECT_EQ(read, 10 * reader->channelCount());
        EXPECT_NEAR(samples[read - 1], 0.5, 0.01);
        EXPECT_EQ(samples[read], 0) << channels << " channels: a sample was written after the last one";
    }
}

TEST(SoundReader, FindsTheFirstMp3FrameAfterOtherData) {
    const FreshDataFolder folder;
    const auto mp3 =
        engine::readFile(writeToneFile(folder.path() + "/tone", 1, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III));
    const std::string tag = std::string("ID3\x04\0\0\0\0\0\x0a", 10) + std::string(10, '\0');
    const std::string noFrame = "..\xff\xfb\x90 is no frame";
    // The reader must search past padding after a tag, a start that lacks 500 bytes, and bytes
    // that look like a frame header but are followed by text.
    for (const auto& bytes : {tag + std::string(700, '\0') + mp3, mp3.substr(500), noFrame + mp3}) {
        const auto reader = engine::SoundReader::open(std::make_shared<std::string>(bytes));
        ASSERT_TRUE(reader) << bytes.size();
        std::vector<float> samples(4 * 44100);
        EXPECT_NEAR(static_cast<double>(reader->read(samples)), 2 * 44100, 15000) << bytes.size();
    }
}

TEST(Audio, PlayEffectReturnsAnIdThatCanStopTheSoundEffect) {
    const FreshDataFolder folder;
    engine::setAssetsFolder(folder.path());
    writeToneFile(folder.path() + "/tap.mp3", 0.1);
    const auto question = writeToneFile(engine::writableFolder() + "question", 0.1);
    const engine::SoundRecorder sounds;

    const int tap = engine::playEffect("tap.mp3", true, 1.07F, 0, 0.5F);
    // A file that cannot be opened gives the id 0, yet the request is recorded and counts among
    // the three below.
    const int missing = engine::playEffect("none.mp3");
    const int asked = engine::playEffect(question, true);
    EXPECT_GT(tap, 0);
    EXPECT_EQ(missing, 0);
    EXPECT_GT(asked, tap);
    EXPECT_EQ(sounds.playingEffects(), (std::vector{tap, asked}));

    ASSERT_EQ(sounds.playedSounds().size(), 3U);
    const auto play = sounds.playedSounds().front();
    EXPECT_EQ(play.file, "tap.mp3");
    EXPECT_TRUE(play.isLooping);
    EXPECT_EQ(play.pitch, 1.07F);
    EXPECT_EQ(play.gain, 0.5F);
    EXPECT_EQ(sounds.playedSounds()[1].file, "none.mp3");

    // The id of a failed call may be passed on without stopping another sound.
    engine::stopEffect(0);
    engine::stopEffect(tap);
    EXPECT_FALSE(sounds.isPlaying(tap));
    EXPECT_TRUE(sounds.isPlaying(asked));

    // This path has been played before. Now that it holds no sound, the call must fail rather than
    // play what was read earlier.
    ASSERT_TRUE(engine::writeFile(question, "the next question brings other contents"));
    EXPECT_EQ(engine::playEffect(question), 0);

    const int once = engine::playEffect("tap.mp3");
    // Waits at most 500 * 10 ms of sleep, 5 seconds, for a sound of 0.1 seconds.
    for (int i = 0; i < 500 && sounds.isPlaying(once); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(sounds.isPlaying(once)) << "sounds must also end without an audio device";
    engine::stopAllEffects();
    EXPECT_TRUE(sounds.playingEffects().empty());
}

TEST(Audio, PlaysOneMusicFileAtATimeIndependentlyOfSoundEffects) {
    const FreshDataFolder folder;
    const auto lobby = writeToneFile(folder.path() + "/lobby", 0.1);
    const engine::SoundRecorder sounds;
    engine::playMusic(lobby);
    engine::stopAllEffects();
    EXPECT_EQ(sounds.currentMusicFile(), lobby);
    EXPECT_TRUE(sounds.playingEffects().empty());
    engine::playMusic("other.mp3");
    EXPECT_EQ(sounds.currentMusicFile(), "other.mp3");
    engine::stopMusic();
    EXPECT_EQ(sounds.currentMusicFile(), "");
}

TEST(Audio, StoresVolumesExactlyAndLimitsThemToOne) {
    const engine::SoundRecorder sounds;
    EXPECT_EQ(engine::effectsVolume(), 1);
    engine::setEffectsVolume(100);
    engine::setMusicVolume(0.8F);
    EXPECT_EQ(engine::effectsVolume(), 1);
    // 0.8F is slightly more than the double 0.8, so a volume that was rounded down while being
    // stored would fail here.
    EXPECT_FALSE(engine::musicVolume() < 0.8);
    engine::setEffectsVolume(0);
    EXPECT_EQ(engine::effectsVolume(), 0);
}

}  // namespace
