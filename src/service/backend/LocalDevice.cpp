/*
 * Keeps the device's id and the last credentials in the preferences, each flushed as soon as it is
 * written.
 */
#include "service/backend/LocalDevice.h"

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/resources/Json.h"
#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"

namespace {
constexpr int allGamesOfTheMaker = 2;
}  // namespace

Task<VendorId> LocalDevice::vendorId() {
    std::string id = Preferences::getText(storedKeys.vendorId);
    if (id.empty()) {
        // 16 bytes become 32 hex digits. Only an empty entry leads here, so later calls return the
        // same id.
        id = toHex(Crypto::randomBytes(16));
        Preferences::setText(storedKeys.vendorId, id);
        Preferences::flush();
    }
    return succeeded(VendorId{.id = id, .scope = allGamesOfTheMaker});
}

std::string LocalDevice::credentials() const { return Preferences::getText(storedKeys.credentials); }

// Replaces the whole record; credentials() returns it as the JSON text written here, not as single
// fields.
void LocalDevice::writeCredentials(std::string_view email, std::string_view encryptedPassword,
                                   std::string_view timestamp) {
    const Json record = Json::Map{{"username", email}, {"password", encryptedPassword}, {"timestamp", timestamp}};
    Preferences::setText(storedKeys.credentials, record.write());
    Preferences::flush();
}
