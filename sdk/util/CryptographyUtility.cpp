/*
 * Computes an MD5 digest with OpenSSL and returns it as hexadecimal text.
 */
#include "sdk/util/CryptographyUtility.h"

#include <openssl/evp.h>
#include <stdexcept>

#include "platform/core/Text.h"

namespace Veltrane::Utility {

std::string CryptographyUtility::MD5(std::string_view data) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(data.data(), data.size(), digest, &size, EVP_md5(), nullptr)) {
        throw std::runtime_error("MD5 is not available.");
    }
    std::string text;
    // Pads each byte to two digits, so 10 becomes "0a" and the text's length stays fixed.
    for (unsigned int i = 0; i < size; ++i) text += Format("{0:x2}", digest[i]);
    return text;
}

}  // namespace Veltrane::Utility
