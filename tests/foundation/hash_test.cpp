#include <gtest/gtest.h>

#include "foundation/hash_service.h"

TEST(Hash, DigestsAreWhatOthersCompute) {
    EXPECT_EQ(HashService().Hash(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(HashService().Hash(HashType::MD5, "abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(HMacService().HMac(HMacType::HMAC_MD5, "wick", "Licht"), "d66b434330f5693af66626c84f696a4e");
}

TEST(Hash, EncryptedTextsComeBackOrFail) {
    const EncryptionService service;
    const std::string secret = service.Encrypt("lamp", "wick-and-oil", "Licht für alle");
    EXPECT_EQ(secret, "N+u2Q9qSfjPGUWLMwd3p9g==");
    EXPECT_EQ(service.Decrypt("lamp", "wick-and-oil", secret), "Licht für alle");
    EXPECT_ANY_THROW(service.Decrypt("lamp", "wick-and-oil", "not Base64"));
    EXPECT_ANY_THROW(service.Encrypt("lamp", "short", "x"));
    std::string signedText = service.Encrypt(EncryptionType::AES_CBC_SHA_256, "lamp", "wick-and-oil", "oil");
    EXPECT_EQ(service.Decrypt(EncryptionType::AES_CBC_SHA_256, "lamp", "wick-and-oil", signedText), "oil");
    signedText[0] = signedText[0] == 'a' ? 'b' : 'a';
    EXPECT_EQ(service.Decrypt(EncryptionType::AES_CBC_SHA_256, "lamp", "wick-and-oil", signedText), std::nullopt);
}

TEST(Hash, CompressedTextsComeBackOrFail) {
    const CompressService service;
    for (const std::string& text : {std::string(), std::string("Öl"), std::string(200'000, 'x')})
        EXPECT_EQ(service.Decompress(service.Compress(text)), text);
    const std::string whole = service.Compress("a lamp in the window");
    EXPECT_ANY_THROW(service.Decompress(whole.substr(0, 24))) << "cut short";
    EXPECT_ANY_THROW(service.Decompress("bm90IGd6aXA="));
}

TEST(Hash, BitsWrapAtTheirWidth) {
    EXPECT_EQ(BitwiseService::TurnOn<uint32_t>(0, 33), 2u);
    EXPECT_EQ(BitwiseService::TurnOn<uint64_t>(0, 33), uint64_t{1} << 33);
    EXPECT_EQ(BitwiseService::GetPart<uint32_t>(0xff, 4, 8), 0xf0u);
    EXPECT_EQ(BitwiseService::CopyBit<uint32_t>(0b1011, 0, 0, 3, 4), 0b0110000u);
}
