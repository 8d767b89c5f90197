#pragma once
// Digests, keyed digests, encryption and compression of texts, and work with single bits. Failures are thrown as exceptions.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/describe.h"

ENUM(HashType, MD5, SHA_256, SHA_512)
ENUM(HMacType, HMAC_MD5, HMAC_SHA_256, HMAC_SHA_512)
ENUM(EncryptionType, AES_CBC_SHA_256, AES_CBC)
ENUM(CompressType, GZIP)

class HashService {
public:
    std::string Hash(std::string_view input) const { return Hash(HashType::SHA_256, input); }
    std::string Hash(HashType type, std::string_view input) const;  // lowercase hexadecimal
};

class HMacService {
public:
    std::string HMac(std::string_view key, std::string_view input) const { return HMac(HMacType::HMAC_SHA_256, key, input); }
    std::string HMac(HMacType type, std::string_view key, std::string_view input) const;
};

// Encrypts texts to Base64. A stream of bytes is derived from the secret key and the salt. Each operation uses the next 32 of them: 16 as its
// key, and 16 as its initial vector.
class AesCbcAlgorithm {
public:
    static constexpr int KEY_ITERATIONS = 100;
    AesCbcAlgorithm(std::string_view secretKey, std::string_view saltKey);  // the salt has at least 8 bytes
    std::string Encrypt(std::string_view input);
    std::string Decrypt(std::string_view input);

private:
    std::string NextKey();  // the next 32 bytes of the stream: a key and an initial vector
    std::string _secret, _salt;
    size_t _usedKeyBytes = 0;  // how many bytes of the stream earlier operations have used
};

// Like AesCbcAlgorithm, but puts the SHA-256 of the text and a DELIMITER before the encrypted text. Decrypt returns nothing if the two
// don't match.
class AesCbcSha256Algorithm {
public:
    static constexpr char DELIMITER = '.';
    AesCbcSha256Algorithm(std::string_view secretKey, std::string_view saltKey) : _aes(secretKey, saltKey) {}
    std::string Encrypt(std::string_view input);
    std::optional<std::string> Decrypt(std::string_view input);

private:
    AesCbcAlgorithm _aes;
    HashService _hashService;
};

class EncryptionService {
public:
    std::string Encrypt(std::string_view secretKey, std::string_view saltKey, std::string_view input) const {
        return Encrypt(EncryptionType::AES_CBC, secretKey, saltKey, input);
    }
    std::string Encrypt(EncryptionType type, std::string_view secretKey, std::string_view saltKey, std::string_view input) const;
    std::optional<std::string> Decrypt(std::string_view secretKey, std::string_view saltKey, std::string_view input) const {
        return Decrypt(EncryptionType::AES_CBC, secretKey, saltKey, input);
    }
    std::optional<std::string> Decrypt(
        EncryptionType type, std::string_view secretKey, std::string_view saltKey, std::string_view input) const;
};

class CompressService {
public:
    std::string Compress(std::string_view input) const { return Compress(CompressType::GZIP, input); }
    std::string Compress(CompressType type, std::string_view input) const;  // returns the compressed bytes as Base64
    std::string Decompress(std::string_view input) const { return Decompress(CompressType::GZIP, input); }
    std::string Decompress(CompressType type, std::string_view input) const;
};

// Bits count from 0 at the lowest and wrap at the width of the type (uint32_t or uint64_t).
class BitwiseService {
public:
    template <class T>
    static T TurnOn(T data, int bit) {
        return data | Bit<T>(bit);
    }
    template <class T>
    static T TurnOff(T data, int bit) {
        return data & ~Bit<T>(bit);
    }
    template <class T>
    static bool IsOn(T data, int bit) {
        return (data & Bit<T>(bit)) != 0;
    }
    template <class T>
    static bool IsEven(T data) {
        return !IsOn(data, 0);
    }
    template <class T>
    static bool IsOdd(T data) {
        return IsOn(data, 0);
    }
    // Returns toData with the bits startFrom to endFrom - 1 of fromData written into it, from bit startTo on.
    template <class T>
    static T CopyBit(T fromData, T toData, int startFrom, int endFrom, int startTo) {
        for (int i = startFrom; i < endFrom; ++i, ++startTo)
            toData = IsOn(fromData, i) ? TurnOn(toData, startTo) : TurnOff(toData, startTo);
        return toData;
    }
    // The bits from `start` up to, but without, `end`. They keep their places; all others are 0.
    template <class T>
    static T GetPart(T data, int start, int end) {
        return CopyBit<T>(data, 0, start, end, start);
    }

private:
    template <class T>
    static T Bit(int bit) {
        return static_cast<T>(1) << (static_cast<unsigned>(bit) % (sizeof(T) * 8));
    }
};
