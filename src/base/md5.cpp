/*
 * Lets OpenSSL digest the whole text in one call and writes the bytes as hexadecimal digits.
 */
#include "base/md5.h"

#include <openssl/evp.h>

#include "base/text.h"

namespace base {

std::string md5(std::string_view text) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), bytes, &size, EVP_md5(), nullptr);

    return inHex({bytes, size});
}

}  // namespace base
