#include "foundation/hash_service.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zlib.h>

#include <memory>
#include <stdexcept>

#include <fmt/format.h>

static const EVP_MD* Digest(int type) {
    switch (type) {
        case 0: return EVP_md5();
        case 1: return EVP_sha256();
        case 2: return EVP_sha512();
        default: throw std::invalid_argument("there is no such digest");
    }
}

static const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
static unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

static std::string Hex(const unsigned char* bytes, size_t count) {
    std::string out;
    for (size_t i = 0; i < count; ++i) fmt::format_to(std::back_inserter(out), "{:02x}", bytes[i]);
    return out;
}

std::string HashService::Hash(HashType type, std::string_view input) const {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(input.data(), input.size(), digest, &size, Digest(static_cast<int>(type)), nullptr))
        throw std::runtime_error("the digest failed");
    return Hex(digest, size);
}

std::string HMacService::HMac(HMacType type, std::string_view key, std::string_view input) const {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!::HMAC(Digest(static_cast<int>(type)), key.data(), static_cast<int>(key.size()), Bytes(input), input.size(), digest, &size))
        throw std::runtime_error("the keyed digest failed");
    return Hex(digest, size);
}

static std::string ToBase64(std::string_view bytes) {
    std::string out((bytes.size() + 2) / 3 * 4 + 1, '\0');
    out.resize(static_cast<size_t>(EVP_EncodeBlock(Bytes(out), Bytes(bytes), static_cast<int>(bytes.size()))));
    return out;
}

static std::string FromBase64(std::string_view text) {
    std::string out(text.size() / 4 * 3 + 3, '\0');
    const int size = text.size() % 4 ? -1 : EVP_DecodeBlock(Bytes(out), Bytes(text), static_cast<int>(text.size()));
    if (size < 0) throw std::invalid_argument("the text is not Base64");
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    out.resize(static_cast<size_t>(size) - padding);
    return out;
}

AesCbcAlgorithm::AesCbcAlgorithm(std::string_view secretKey, std::string_view saltKey) : _secret(secretKey), _salt(saltKey) {
    if (_salt.size() < 8) throw std::invalid_argument("the salt needs at least 8 bytes");
}

std::string AesCbcAlgorithm::NextKey() {
    std::string stream(_usedKeyBytes + 32, '\0');
    if (!PKCS5_PBKDF2_HMAC_SHA1(_secret.data(), static_cast<int>(_secret.size()), Bytes(std::string_view(_salt)),
            static_cast<int>(_salt.size()), KEY_ITERATIONS, static_cast<int>(stream.size()), Bytes(stream)))
        throw std::runtime_error("the keys yield nothing");
    return stream.substr(std::exchange(_usedKeyBytes, _usedKeyBytes + 32));
}

static std::string RunCipher(const std::string& key, std::string_view input, bool encrypt) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    std::string out(input.size() + 32, '\0');
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(
            context.get(), EVP_aes_128_cbc(), nullptr, Bytes(std::string_view(key)), Bytes(std::string_view(key)) + 16, encrypt) ||
        !EVP_CipherUpdate(context.get(), Bytes(out), &size, Bytes(input), static_cast<int>(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), Bytes(out) + size, &rest))
        throw std::runtime_error("the text cannot be decrypted with these keys");
    out.resize(static_cast<size_t>(size + rest));
    return out;
}

std::string AesCbcAlgorithm::Encrypt(std::string_view input) { return ToBase64(RunCipher(NextKey(), input, true)); }
std::string AesCbcAlgorithm::Decrypt(std::string_view input) { return RunCipher(NextKey(), FromBase64(input), false); }

std::string AesCbcSha256Algorithm::Encrypt(std::string_view input) { return _hashService.Hash(input) + DELIMITER + _aes.Encrypt(input); }

std::optional<std::string> AesCbcSha256Algorithm::Decrypt(std::string_view input) {
    std::vector<std::string_view> pieces;
    while (!input.empty()) {
        const size_t end = std::min(input.find(DELIMITER), input.size());
        if (end > 0) pieces.push_back(input.substr(0, end));
        input.remove_prefix(std::min(end + 1, input.size()));
    }
    if (pieces.size() < 2) throw std::invalid_argument("the text has no digest before it");
    std::string text = _aes.Decrypt(pieces[1]);
    if (_hashService.Hash(text) != pieces[0]) return std::nullopt;
    return text;
}

std::string EncryptionService::Encrypt(
    EncryptionType type, std::string_view secretKey, std::string_view saltKey, std::string_view input) const {
    switch (type) {
        case EncryptionType::AES_CBC: return AesCbcAlgorithm(secretKey, saltKey).Encrypt(input);
        case EncryptionType::AES_CBC_SHA_256: return AesCbcSha256Algorithm(secretKey, saltKey).Encrypt(input);
    }
    throw std::invalid_argument("there is no such encryption");
}

std::optional<std::string> EncryptionService::Decrypt(
    EncryptionType type, std::string_view secretKey, std::string_view saltKey, std::string_view input) const {
    switch (type) {
        case EncryptionType::AES_CBC: return AesCbcAlgorithm(secretKey, saltKey).Decrypt(input);
        case EncryptionType::AES_CBC_SHA_256: return AesCbcSha256Algorithm(secretKey, saltKey).Decrypt(input);
    }
    throw std::invalid_argument("there is no such encryption");
}

static constexpr int kGzipWindowBits = 15 + 16;  // 15: the largest window; 16 more make zlib use the gzip format

std::string CompressService::Compress(CompressType type, std::string_view input) const {
    if (type != CompressType::GZIP) throw std::invalid_argument("there is no such compression");
    z_stream z{};
    if (deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindowBits, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("the compression failed");
    std::string out(deflateBound(&z, input.size()), '\0');
    z.next_in = const_cast<unsigned char*>(Bytes(input));
    z.avail_in = static_cast<unsigned>(input.size());
    z.next_out = Bytes(out);
    z.avail_out = static_cast<unsigned>(out.size());
    const int end = deflate(&z, Z_FINISH);
    out.resize(z.total_out);
    deflateEnd(&z);
    if (end != Z_STREAM_END) throw std::runtime_error("the compression failed");
    return ToBase64(out);
}

std::string CompressService::Decompress(CompressType type, std::string_view input) const {
    if (type != CompressType::GZIP) throw std::invalid_argument("there is no such compression");
    const std::string bytes = FromBase64(input);
    z_stream z{};
    if (inflateInit2(&z, kGzipWindowBits) != Z_OK) throw std::runtime_error("the decompression failed");
    z.next_in = const_cast<unsigned char*>(Bytes(std::string_view(bytes)));
    z.avail_in = static_cast<unsigned>(bytes.size());
    std::string out;
    char part[65536];
    int state = Z_OK;
    while (state == Z_OK) {
        z.next_out = reinterpret_cast<unsigned char*>(part);
        z.avail_out = sizeof part;
        state = inflate(&z, Z_NO_FLUSH);
        out.append(part, sizeof part - z.avail_out);
        if (out.size() > 256 << 20) state = Z_MEM_ERROR;
    }
    inflateEnd(&z);
    if (state != Z_STREAM_END) throw std::runtime_error("the text is not compressed");
    return out;
}
