/*
 * Decodes a sound held in memory with libsndfile, which fetches the bytes through callbacks
 * instead of from disk. Opening tries the data as it is and, if that fails, tries again from the
 * first run of MP3 frames. Each attempt resets the view, the read position and the format. The
 * callbacks reach this state through the reader's address, so the reader must not move while the
 * file is open. Reading delivers mono or stereo floats.
 */
#include "engine/sound/sound_reader.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <numeric>
#include <vector>

namespace engine {
namespace {

constexpr int kMaxChannels = 8;
constexpr int kMinSampleRate = 8'000;
constexpr int kMaxSampleRate = 192'000;

// Returns the length of the MP3 frame at the start of `bytes`, or 0 if there is none.
std::size_t mp3FrameLength(std::string_view bytes) {
    constexpr int kKilobits[2][15] = {{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
                                      {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
    constexpr int kRates[] = {44100, 48000, 32000};
    constexpr int kRateDivisors[] = {4, 0, 2, 1};  // for MPEG 2.5, reserved, MPEG 2 and MPEG 1
    if (bytes.size() < 4) return 0;
    const auto byte = [&](int i) { return static_cast<unsigned char>(bytes[i]); };
    const int divisor = kRateDivisors[byte(1) >> 3 & 3];
    const int bitrate = byte(2) >> 4;
    const int rate = byte(2) >> 2 & 3;
    const bool isLayerThree = byte(0) == 0xff && (byte(1) & 0xe6) == 0xe2;
    // Bitrate 0 means that the header names no bitrate, so no length can be computed. Without this
    // check, bitrate 15 and rate 3 would read past the tables, and the reserved version would
    // divide by zero.
    if (!isLayerThree || divisor == 0 || bitrate == 0 || bitrate == 15 || rate == 3) return 0;
    const bool isFirstVersion = divisor == 1;
    const int padding = byte(2) >> 1 & 1;
    // For example, ff fb 90 00 is MPEG 1 with 128 kbit/s at 44,100 Hz: 144,000 * 128 / 44,100 =
    // 417 bytes, without padding.
    return (isFirstVersion ? 144'000 : 72'000) * kKilobits[isFirstVersion][bitrate] / (kRates[rate] / divisor) +
           padding;
}

// Skips everything before the first MP3 frame. Requires three frames in a row, because other data, such as a picture in
// the ID3 tag, may look like the start of one frame.
std::string_view skipToFirstMp3Frame(std::string_view bytes) {
    const auto beginsFrames = [](std::string_view rest) {
        for (int frames = 0; frames < 3; ++frames) {
            const std::size_t length = mp3FrameLength(rest);
            // A frame cut off by the end of the data does not count. Without three whole frames in
            // a row, the loop below drops everything and the result is empty.
            if (length == 0 || length > rest.size()) return false;
            rest.remove_prefix(length);
        }
        return true;
    };
    while (!bytes.empty() && !beginsFrames(bytes)) bytes.remove_prefix(1);
    return bytes;
}

}  // namespace

SF_VIRTUAL_IO SoundReader::makeMemoryIo() {
    static constexpr auto self = [](void* data) -> SoundReader& { return *static_cast<SoundReader*>(data); };
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* data) { return static_cast<sf_count_t>(self(data).soundData_.size()); };
    io.tell = [](void* data) { return self(data).readPosition_; };
    io.seek = [](sf_count_t offset, int origin, void* data) {
        auto& reader = self(data);
        const auto size = static_cast<sf_count_t>(reader.soundData_.size());
        const auto start = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? reader.readPosition_ : size;
        // Keeps the position between 0 and the size, so that the read callback never computes a
        // negative count. With 100 bytes, seeking to 20 past the end gives 100.
        reader.readPosition_ = std::clamp<sf_count_t>(start + offset, 0, size);
        return reader.readPosition_;
    };
    io.read = [](void* target, sf_count_t count, void* data) {
        auto& reader = self(data);
        count = std::min(count, static_cast<sf_count_t>(reader.soundData_.size()) - reader.readPosition_);
        std::memcpy(target, reader.soundData_.data() + reader.readPosition_, count);
        reader.readPosition_ += count;
        return count;
    };
    return io;
}

std::unique_ptr<SoundReader> SoundReader::open(std::shared_ptr<const std::string> bytes) {
    std::unique_ptr<SoundReader> reader(new SoundReader(std::move(bytes)));
    // libsndfile finds the first MP3 frame only at the start of the file or right after the ID3 tag. So the second
    // attempt skips everything before the first frame.
    if (!reader->tryOpen(*reader->fileBytes_)) reader->tryOpen(skipToFirstMp3Frame(*reader->fileBytes_));
    const SF_INFO& info = reader->info_;
    // Requiring at least one channel also keeps read() from dividing by zero.
    const bool isUsual = info.channels >= 1 && info.channels <= kMaxChannels && info.samplerate >= kMinSampleRate &&
                         info.samplerate <= kMaxSampleRate;
    return reader->file_ && isUsual ? std::move(reader) : nullptr;
}

bool SoundReader::tryOpen(std::string_view soundData) {
    soundData_ = soundData;
    readPosition_ = 0;
    // Clears what a failed attempt left behind. libsndfile expects the format field to be 0 when
    // it opens a file for reading.
    info_ = {};
    auto io = makeMemoryIo();
    file_.reset(sf_open_virtual(&io, SFM_READ, &info_, this));
    return file_ != nullptr;
}

std::size_t SoundReader::read(std::span<float> samples) {
    // Rounds down to whole frames: 1,001 stereo samples give 500 frames, and the last sample stays
    // untouched.
    const auto frames = static_cast<sf_count_t>(samples.size()) / channelCount();
    const auto readInto = [&](float* target) {
        return std::max<sf_count_t>(0, sf_readf_float(file_.get(), target, frames));
    };
    if (info_.channels == channelCount()) return readInto(samples.data()) * channelCount();

    // With six channels and room for 100 samples, this holds 600 values, and each group of six
    // becomes its average. A sum could exceed the range of a single channel.
    std::vector<float> all(frames * info_.channels);
    const sf_count_t count = readInto(all.data());
    for (sf_count_t frame = 0; frame < count; ++frame) {
        const auto first = all.begin() + frame * info_.channels;
        samples[frame] = std::accumulate(first, first + info_.channels, 0.0F) / static_cast<float>(info_.channels);
    }
    return count;
}

void SoundReader::rewind() { sf_seek(file_.get(), 0, SEEK_SET); }

}  // namespace engine
