#include "engine/sound/sound_reader.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace engine {

SF_VIRTUAL_IO SoundReader::memory() {
    static constexpr auto self = [](void* data) -> SoundReader& { return *static_cast<SoundReader*>(data); };
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* data) { return static_cast<sf_count_t>(self(data).bytes_->size()); };
    io.tell = [](void* data) { return self(data).position_; };
    io.seek = [](sf_count_t offset, int origin, void* data) {
        auto& reader = self(data);
        const auto size = static_cast<sf_count_t>(reader.bytes_->size());
        const auto start = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? reader.position_ : size;
        reader.position_ = std::clamp<sf_count_t>(start + offset, 0, size);
        return reader.position_;
    };
    io.read = [](void* target, sf_count_t count, void* data) {
        auto& reader = self(data);
        count = std::min(count, static_cast<sf_count_t>(reader.bytes_->size()) - reader.position_);
        std::memcpy(target, reader.bytes_->data() + reader.position_, count);
        reader.position_ += count;
        return count;
    };
    return io;
}

std::unique_ptr<SoundReader> SoundReader::open(std::shared_ptr<const std::string> bytes) {
    std::unique_ptr<SoundReader> reader(new SoundReader(std::move(bytes)));
    auto io = memory();
    reader->file_.reset(sf_open_virtual(&io, SFM_READ, &reader->info_, reader.get()));
    const bool playable = reader->file_ && reader->channels() >= 1 && reader->channels() <= 2 && reader->rate() > 0;
    return playable ? std::move(reader) : nullptr;
}

std::size_t SoundReader::read(std::span<float> samples) {
    const auto frames = static_cast<sf_count_t>(samples.size()) / channels();
    return std::max<sf_count_t>(0, sf_readf_float(file_.get(), samples.data(), frames)) * channels();
}

void SoundReader::rewind() { sf_seek(file_.get(), 0, SEEK_SET); }

}  // namespace engine
