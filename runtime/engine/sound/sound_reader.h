#pragma once

#include <sndfile.h>

#include <memory>
#include <span>
#include <string>

// Decodes a sound file from memory, piece by piece. The format is recognised by the content.
namespace engine {

class SoundReader {
public:
    // Returns null if the data is not a sound. Also rejects sounds with an unusual number of channels or an unusual
    // sample rate.
    static std::unique_ptr<SoundReader> open(std::shared_ptr<const std::string> bytes);

    // Returns 1 or 2. A sound with more channels is mixed down to one.
    int channelCount() const { return info_.channels > 2 ? 1 : info_.channels; }
    int sampleRate() const { return info_.samplerate; }

    // Decodes samples, with the channels interleaved, until `samples` is full or the sound ends. Returns the number of
    // decoded samples.
    std::size_t read(std::span<float> samples);
    void rewind();

private:
    explicit SoundReader(std::shared_ptr<const std::string> bytes) : fileBytes_(std::move(bytes)) {}

    static SF_VIRTUAL_IO makeMemoryIo();
    bool tryOpen(std::string_view soundData);

    std::shared_ptr<const std::string> fileBytes_;
    std::string_view soundData_;  // the part of fileBytes_ that is decoded
    sf_count_t readPosition_ = 0;
    SF_INFO info_{};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> file_{nullptr, sf_close};
};

}  // namespace engine
