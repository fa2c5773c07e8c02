#include "session/guest_id.h"

#include <array>
#include <random>

#include "engine/device/protected_store.h"
#include "platform/text/hex_text.h"

std::string GuestId(const std::string& device_id) {
    constexpr char kKey[] = "GuestDeviceId";
    if (!device_id.empty()) return device_id;
    std::string id = engine::protectedStore().get(kKey);
    if (id.empty()) {
        std::random_device random;
        std::array<unsigned char, 16> bytes;
        for (unsigned char& byte : bytes) byte = static_cast<unsigned char>(random());
        id = quobi::hexText(bytes);
        engine::protectedStore().set(kKey, id);
    }
    return id;
}
