#pragma once

#include <sndfile.h>

#include <memory>
#include <span>
#include <string>

// Decodes a sound file that lies in memory, piece by piece. Its kind is told by its content.
namespace engine {

class SoundReader {
public:
    // Null when the bytes are no sound, or one that nobody would make: the header alone tells what memory it takes.
    static std::unique_ptr<SoundReader> open(std::shared_ptr<const std::string> bytes);

    // One or two. More of them are heard as one.
    int channels() const { return info_.channels > 2 ? 1 : info_.channels; }
    int rate() const { return info_.samplerate; }

    // Fills whole frames of interleaved samples and gives their number of samples; fewer at the end.
    std::size_t read(std::span<float> samples);
    void rewind();

private:
    explicit SoundReader(std::shared_ptr<const std::string> bytes) : bytes_(std::move(bytes)) {}

    static SF_VIRTUAL_IO memory();
    bool openAt(std::string_view sound);

    std::shared_ptr<const std::string> bytes_;
    std::string_view sound_;  // of those bytes
    sf_count_t position_ = 0;
    SF_INFO info_{};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> file_{nullptr, sf_close};
};

}  // namespace engine
