/*
 * Turns texts into hexadecimal digits with AES-256-GCM and back again, through OpenSSL. seal()
 * lays out head and text in one buffer, which transform() encrypts in place; unseal() reads the
 * digits into the same layout and has transform() decrypt and check it. Failure shows as an empty
 * string.
 */
#include "engine/system/sealing.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <array>
#include <memory>
#include <vector>

#include "base/files.h"

namespace engine {
namespace {

// A sealed text is nonce, tag and cipher text of AES-256-GCM.
constexpr int nonceSize = 12;
constexpr int tagSize = 16;
constexpr int headSize = nonceSize + tagSize;

using Bytes = std::vector<unsigned char>;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

std::string toDigits(const Bytes& bytes) {
    std::vector<char> digits(2 * bytes.size() + 1);
    OPENSSL_buf2hexstr_ex(digits.data(), digits.size(), nullptr, bytes.data(), bytes.size(), '\0');
    return digits.data();
}

// An odd number of digits or a strange letter gives no bytes, which unseal() refuses as too short.
Bytes fromDigits(const std::string& digits) {
    Bytes bytes(digits.size() / 2);
    return OPENSSL_hexstr2buf_ex(bytes.data(), bytes.size(), nullptr, digits.c_str(), '\0') ? bytes : Bytes();
}

// Changes what follows the head in place. Encrypting writes the tag; decrypting checks it.
bool transform(const std::string& key, Bytes& message, bool encrypt) {
    // Hashing makes the 32 bytes that AES-256 needs from a key of whatever length.
    const std::string bound = key + base::Files::get().readText("/etc/machine-id");
    std::array<unsigned char, SHA256_DIGEST_LENGTH> secret;
    SHA256(reinterpret_cast<const unsigned char*>(bound.data()), bound.size(), secret.data());

    const Cipher owner(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* cipher = owner.get();
    unsigned char* tag = message.data() + nonceSize;
    unsigned char* text = message.data() + headSize;
    int size = static_cast<int>(message.size()) - headSize;
    // The order matters: decrypting needs the tag before the final step, which checks it, and
    // encrypting has it only after that step. When the check fails, the text is already
    // overwritten, so the caller must drop the message.
    return cipher && EVP_CipherInit(cipher, EVP_aes_256_gcm(), secret.data(), message.data(), encrypt) &&
           EVP_CipherUpdate(cipher, text, &size, text, size) &&
           (encrypt || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, tagSize, tag)) &&
           EVP_CipherFinal(cipher, text + size, &size) &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, tagSize, tag));
}

}  // namespace

std::string newSealingKey() {
    Bytes key(32);
    return RAND_bytes(key.data(), static_cast<int>(key.size())) == 1 ? toDigits(key) : "";
}

std::string seal(const std::string& key, const std::string& text) {
    // A text of 5 bytes makes 12 + 16 + 5 = 33 bytes, so 66 digits. The nonce is drawn anew each
    // time, because GCM must not use one twice with the same key.
    Bytes message(headSize + text.size());
    std::copy(text.begin(), text.end(), message.begin() + headSize);
    const bool sealed = !key.empty() && RAND_bytes(message.data(), nonceSize) == 1 && transform(key, message, true);
    return sealed ? toDigits(message) : "";
}

std::string unseal(const std::string& key, const std::string& sealed) {
    Bytes message = fromDigits(sealed);
    if (message.size() < headSize || !transform(key, message, false)) return "";
    return {message.begin() + headSize, message.end()};
}

}  // namespace engine
