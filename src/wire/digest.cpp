#include "wire/digest.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <array>
#include <fstream>
#include <memory>

#include "base/text.h"

std::string sha256OfFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> sum(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!file || !sum || !EVP_DigestInit(sum.get(), EVP_sha256())) return "";
    std::array<char, 1 << 16> piece;
    while (file.read(piece.data(), piece.size()).gcount() > 0) EVP_DigestUpdate(sum.get(), piece.data(), file.gcount());

    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    if (file.bad() || !EVP_DigestFinal(sum.get(), digest.data(), nullptr)) return "";
    return base::inHex(digest);
}
