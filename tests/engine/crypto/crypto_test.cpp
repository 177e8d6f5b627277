/*
 * Checks the digests, the AES functions and the hex and Base64 conversions, partly against
 * published values and partly by a round trip. The functions that read or decrypt return an
 * optional, so the tests tell a refusal (nullopt) from a wrong result. fromHex also supplies the
 * binary key, start and block of the first test, so a mistake in it shows up there as well.
 */
#include "engine/crypto/Crypto.h"

#include <gtest/gtest.h>

#include "engine/crypto/Encoding.h"

namespace {

// From RFC 1321, FIPS 180, RFC 4231 and NIST SP 800-38A.
TEST(Crypto, AgreesWithTheStandards) {
    EXPECT_EQ(toHex(Crypto::md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(toHex(Crypto::sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(toHex(Crypto::hmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    const std::string key = *fromHex("2b7e151628aed2a6abf7158809cf4f3c"),
                      start = *fromHex("000102030405060708090a0b0c0d0e0f"),
                      block = *fromHex("6bc1bee22e409f96e93d7e117393172a");
    // The first cipher block depends only on the key, the start and the first 16 plain bytes, so
    // its 32 hex digits can be compared whatever padding follows.
    EXPECT_EQ(toHex(Crypto::encryptAes(key, start, block)).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
}

TEST(Crypto, OnlyTheRightKeyOpensAMessage) {
    const std::string key = Crypto::randomBytes(16), start = Crypto::randomBytes(16);
    // The lengths 0, 6, 16 and 18 lie below, exactly on and beyond a block of 16 bytes.
    for (const std::string plain : {"", "secret", "sixteen bytes ok", "seventeen bytes ok"}) {
        const std::string cipher = Crypto::encryptAes(key, start, plain);
        EXPECT_EQ(cipher.size() % 16, 0U);
        EXPECT_EQ(Crypto::decryptAes(key, start, cipher), plain);
        // A wrong key may yield nullopt or other bytes; both count as unequal here.
        EXPECT_NE(Crypto::decryptAes(Crypto::randomBytes(16), start, cipher), plain);
        EXPECT_EQ(Crypto::decryptAes(key, start, cipher.substr(1)), std::nullopt);
    }
}

TEST(Encoding, ReadsWhatItWrites) {
    // The length is given because the text starts with a zero byte, where a plain C string would
    // end.
    const std::string bytes("\x00\xff\xfe foobar", 10);
    const struct {
        size_t length;
        const char *hex, *base64, *base64Url;
    } cases[] = {{0, "", "", ""},
                 {1, "00", "AA==", "AA"},
                 {2, "00ff", "AP8=", "AP8"},
                 {3, "00fffe", "AP/+", "AP_-"},
                 {10, "00fffe20666f6f626172", "AP/+IGZvb2Jhcg==", "AP_-IGZvb2Jhcg"}};
    // Prefixes of 1, 2 and 3 bytes need two, one and no padding signs; the third byte also brings
    // in "/" and "+", which the URL form writes as "_" and "-".
    for (const auto& [length, hex, base64, base64Url] : cases) {
        const std::string plain = bytes.substr(0, length);
        EXPECT_EQ(toHex(plain), hex);
        EXPECT_EQ(toBase64(plain), base64);
        EXPECT_EQ(toBase64Url(plain), base64Url);
        EXPECT_EQ(fromHex(hex), plain);
        EXPECT_EQ(fromBase64(base64), plain);
    }
}

TEST(Encoding, RefusesNonsense) {
    // "AB==" is refused because B sets a bit below the single byte that two digits can hold.
    for (const char* text : {"abc", "=", "====", "A===", "AB==", "AA=A", "A A=", "AP_-"})
        EXPECT_EQ(fromBase64(text), std::nullopt) << text;
    for (const char* text : {"0", "0g", "0x12"}) EXPECT_EQ(fromHex(text), std::nullopt) << text;
    EXPECT_EQ(fromHex("AbCd"), "\xab\xcd");
}

}  // namespace
