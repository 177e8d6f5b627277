/*
 * Wraps libcrypto's digests, HMAC, AES and random generator so that callers deal only in texts
 * full of bytes. Output buffers start at the largest size a result can have and are then cut to
 * the length that libcrypto reports. Both directions of the cipher share one function. A libcrypto
 * call that fails throws through insist, while input that does not decrypt comes back as nothing.
 */
#include "engine/crypto/Crypto.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace {

unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// Short of memory, or of a library that deserves its name.
void insist(bool hasWorked) {
    if (!hasWorked) throw std::runtime_error("libcrypto has failed");
}

std::string digest(const EVP_MD* kind, std::string_view bytes) {
    std::string result(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    insist(EVP_Digest(bytes.data(), bytes.size(), bytesOf(result), &size, kind, nullptr) == 1);
    result.resize(size);
    return result;
}

std::optional<std::string> runAes(bool encrypts, std::string_view key, std::string_view start, std::string_view input) {
    // libcrypto gets bare pointers and reads 16 bytes from each, so a shorter text would be read
    // past its end.
    insist(key.size() == Crypto::aesBlock && start.size() == Crypto::aesBlock);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    insist(EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, bytesOf(key), bytesOf(start), encrypts) == 1);
    // Padding adds 1 to 16 bytes: 20 bytes of input become 32, and 16 become 32 too. One block
    // more than the input is therefore enough.
    std::string output(input.size() + Crypto::aesBlock, '\0');
    int size = 0, lastSize = 0;
    insist(EVP_CipherUpdate(cipher.get(), bytesOf(output), &size, bytesOf(input), static_cast<int>(input.size())) == 1);
    // Decrypting ends here if the length is no multiple of 16 or the padding is wrong.
    if (EVP_CipherFinal_ex(cipher.get(), bytesOf(output) + size, &lastSize) != 1) return std::nullopt;
    output.resize(static_cast<size_t>(size + lastSize));
    return output;
}

}  // namespace

namespace Crypto {

std::string md5(std::string_view bytes) { return digest(EVP_md5(), bytes); }
std::string sha256(std::string_view bytes) { return digest(EVP_sha256(), bytes); }

std::string hmacSha256(std::string_view key, std::string_view bytes) {
    std::string result(EVP_MAX_MD_SIZE, '\0');
    unsigned int size = 0;
    insist(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytesOf(bytes), bytes.size(), bytesOf(result),
                &size) != nullptr);
    result.resize(size);
    return result;
}

std::string encryptAes(std::string_view key, std::string_view start, std::string_view plain) {
    return runAes(true, key, start, plain).value();
}

std::optional<std::string> decryptAes(std::string_view key, std::string_view start, std::string_view cipher) {
    return runAes(false, key, start, cipher);
}

std::string randomBytes(size_t count) {
    std::string bytes(count, '\0');
    insist(RAND_bytes(bytesOf(bytes), static_cast<int>(count)) == 1);
    return bytes;
}

}  // namespace Crypto
