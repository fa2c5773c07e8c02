/*
 * Supplies the guest's id from the protected store, or creates and saves it there.
 */
#include "session/guest_id.h"

#include <array>
#include <random>

#include "engine/device/protected_store.h"
#include "platform/text/hex_text.h"

namespace {

std::string RandomId() {
    std::random_device random;
    std::array<unsigned char, 16> bytes;
    // Keeps the low 8 bits of each random number. The 16 bytes give a text of 32 hex digits.
    for (unsigned char& byte : bytes) byte = static_cast<unsigned char>(random());
    return quobi::toHex(bytes);
}

}  // namespace

std::string LoadOrCreateGuestId(const std::string& device_id) {
    constexpr char kKey[] = "GuestId";
    std::string id = engine::protectedStore().get(kKey);
    if (!id.empty()) return id;
    id = device_id.empty() ? RandomId() : device_id;
    engine::protectedStore().set(kKey, id);
    return id;
}
