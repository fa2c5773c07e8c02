/*
 * Downloads the files of a page in parallel through one curl multi handle and keeps each result by
 * its address. get() enters a file in the map and starts its transfer. wait() then drives all
 * transfers to their end, and Transfer::end settles each PageFile. Transfers write straight into
 * the map's entries, which works because a std::map never moves them. All of them share one byte
 * budget and one deadline.
 */
#include "page_files.h"

#include <algorithm>
#include <utility>

#include "engine/device/links.h"
#include "engine/device/safe_transfer.h"
#include "engine/pictures/image.h"

namespace engine {
namespace {

constexpr std::size_t kMostFiles = 64;
constexpr long kMostConnectionsToAServer = 6;
constexpr std::chrono::seconds kLongestWait(30);  // for all files together

}  // namespace

struct PageFiles::Transfer : SafeTransfer {
    Transfer(const std::string& address, PageFile& target, std::size_t& bytesLeft)
        : SafeTransfer(address, bytesLeft), file(target), bytesLeft(bytesLeft) {
        curl_easy_setopt(handle(), CURLOPT_FORBID_REUSE, 0L);  // the page is here before the phone has moved on
        curl_easy_setopt(handle(), CURLOPT_WRITEFUNCTION, &takeBytes);
        curl_easy_setopt(handle(), CURLOPT_WRITEDATA, this);
        curl_easy_setopt(handle(), CURLOPT_PRIVATE, this);
    }

    // Returning less than `count` makes curl abort the transfer, so a file that exceeds the shared
    // budget fails as a whole.
    static std::size_t takeBytes(const char* bytes, std::size_t, std::size_t count, Transfer* self) {
        if (count > self->bytesLeft) return 0;
        self->bytesLeft -= count;
        self->file.content.append(bytes, count);
        return count;
    }

    // A redirection such as 302 fills movedTo but is not a success, so isHere stays false. Partial
    // content of a failed file is dropped.
    void end(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(handle(), CURLINFO_RESPONSE_CODE, &status);
        const char* movedTo = nullptr;
        curl_easy_getinfo(handle(), CURLINFO_REDIRECT_URL, &movedTo);
        if (movedTo) file.movedTo = movedTo;
        file.isHere = outcome(result) == CURLE_OK && status >= 200 && status <= 299;
        if (!file.isHere) file.content.clear();
    }

    PageFile& file;
    std::size_t& bytesLeft;  // of all files
};

PageFiles::PageFiles(Offline offline, int mostPixelsAcross)
    : offline_(std::move(offline)), mostPixelsAcross_(mostPixelsAcross), deadline_(Clock::now() + kLongestWait) {
    curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, kMostConnectionsToAServer);
}

PageFiles::~PageFiles() = default;

// A known address is returned in whatever state it is, so a failed file is not requested again.
PageFile& PageFiles::get(const std::string& address) {
    static PageFile none;
    if (const auto known = files_.find(address); known != files_.end()) return known->second;
    if (!isWebAddress(address) || files_.size() == kMostFiles) return none;
    PageFile& file = files_[address];
    if (offline_) {
        file.isHere = true;
        file.content = (*offline_)[address];
    } else {
        transfers_.push_back(std::make_unique<Transfer>(address, file, bytesLeft_));
        // Each transfer gets what remains of the common time: 12 seconds after construction, that
        // is 18000 ms. The minimum is 1, because curl takes 0 as no limit.
        const auto left = duration_cast<std::chrono::milliseconds>(deadline_ - Clock::now()).count();
        curl_easy_setopt(transfers_.back()->handle(), CURLOPT_TIMEOUT_MS, std::max<long>(left, 1));
        curl_multi_add_handle(multi_, transfers_.back()->handle());
        goOn();
    }
    return file;
}

// Decoding takes the encoded bytes out of `content`. Width and height keep the original size,
// although the stored picture may be smaller.
const PageFile& PageFiles::getPicture(const std::string& address) {
    PageFile& file = get(address);
    if (Image::pixelsOf(file.content) == 0) return file;
    auto image = Image::decode(std::exchange(file.content, {}));
    if (!image) return file;
    file.width = image->width();
    file.height = image->height();
    const float scale = static_cast<float>(mostPixelsAcross_) / static_cast<float>(file.width);
    if (scale < 1) image = resized(*image, scale);
    file.picture = cairoSurfaceOf(*image);
    return file;
}

bool PageFiles::goOn() {
    int running = 0;
    curl_multi_perform(multi_, &running);
    return running > 0;
}

bool PageFiles::wait() {
    if (transfers_.empty()) return false;
    while (goOn()) curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // This must come before the handles are removed, which would invalidate curl's messages.
        transfer->end(message->data.result);
    }
    for (const auto& transfer : transfers_) curl_multi_remove_handle(multi_, transfer->handle());
    transfers_.clear();
    return true;
}

}  // namespace engine
