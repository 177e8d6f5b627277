// Digests, a cipher and safe random bytes. Bytes are kept in texts; Encoding.h makes them readable.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace Crypto {

std::string md5(std::string_view bytes);     // 16 bytes; for names of files, never for secrets
std::string sha256(std::string_view bytes);  // 32 bytes
std::string hmacSha256(std::string_view key, std::string_view bytes);

// AES-128-CBC, padded as PKCS#7 has it. Key and start each have 16 bytes; every message needs a start of its own.
constexpr size_t aesBlock = 16;
std::string encryptAes(std::string_view key, std::string_view start, std::string_view plain);
std::optional<std::string> decryptAes(std::string_view key, std::string_view start, std::string_view cipher);

std::string randomBytes(size_t count);  // nobody can guess them

}  // namespace Crypto
