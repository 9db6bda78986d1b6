#include "base/md5.h"

#include <openssl/evp.h>

namespace base {

std::string md5(std::string_view text) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), bytes, &size, EVP_md5(), nullptr);

    std::string digest;
    for (unsigned i = 0; i < size; ++i) {
        digest += "0123456789abcdef"[bytes[i] >> 4];
        digest += "0123456789abcdef"[bytes[i] & 15];
    }
    return digest;
}

}  // namespace base
