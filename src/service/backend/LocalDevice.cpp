#include "service/backend/LocalDevice.h"

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/resources/Json.h"
#include "engine/storage/Preferences.h"

namespace {
constexpr std::string_view vendorIdKey = "vendor_id", credentialsKey = "credentials";  // preferences
constexpr int allGamesOfTheMaker = 2;
}  // namespace

Task<VendorId> LocalDevice::vendorId() {
    std::string id = Preferences::getText(vendorIdKey);
    if (id.empty()) {
        id = toHex(Crypto::randomBytes(16));
        Preferences::setText(vendorIdKey, id);
        Preferences::flush();
    }
    return succeeded(VendorId{.id = id, .scope = allGamesOfTheMaker});
}

std::string LocalDevice::credentials() const { return Preferences::getText(credentialsKey); }

void LocalDevice::writeCredentials(std::string_view email, std::string_view encryptedPassword,
                                   std::string_view timestamp) {
    const Json record = Json::Map{{"username", email}, {"password", encryptedPassword}, {"timestamp", timestamp}};
    Preferences::setText(credentialsKey, record.write());
    Preferences::flush();
}
