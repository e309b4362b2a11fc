#include "game/master/Tools.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <regex>
#include <stdexcept>

#include "platform/core/Text.h"

namespace MasterServer::Tools {
namespace {

constexpr int Rounds = 32;

/// Players can create an account only with an e-mail address whose domain begins with one of these.
constexpr std::string_view _commonEmailDomains[] = {
    "gmail.",    "yahoo.", "outlook.", "hotmail.",    "live.", "icloud.", "aol.",
    "mail.",     "gmx.",   "web.",     "yandex.",     "zoho.", "proton.", "protonmail.",
    "fastmail.", "msn.",   "me.",      "rocketmail.", "mac.",  "ymail.",  "inbox."};

/// Digits and letters without those that look alike, such as 0 and O.
constexpr std::string_view _recoveryCodeSourceStr = "23456789QWERTYUPASDFGHKZXCVBNM";

std::string AtRandom(size_t length) {
    // Random bytes of `Fair` or more are discarded. They would make some letters more likely than others.
    constexpr auto Fair = 256 - 256 % _recoveryCodeSourceStr.size();
    std::string text(length, ' ');
    for (auto& letter : text) {
        uint8_t chance;
        do {
            if (RAND_bytes(&chance, 1) != 1) throw std::runtime_error("There is no secure chance.");
        } while (chance >= Fair);
        letter = _recoveryCodeSourceStr[chance % _recoveryCodeSourceStr.size()];
    }
    return text;
}

}  // namespace

std::string TrimMultipleSpaces(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r\n\v\f";
    std::string result;
    for (auto letter : platform::Trim(text)) {
        if (Blanks.find(letter) == std::string_view::npos) {
            result += letter;
        } else if (!result.ends_with(' ')) {
            result += ' ';
        }
    }
    return result;
}

bool IsValidStr(const std::string& text, size_t minLength, size_t maxLength, const std::string& pattern) {
    if (text.size() / 4 > maxLength) return false;  // a character has at most 4 bytes
    auto length = platform::ToUtf16(text).size();
    if (length < minLength || length > maxLength) return false;
    // By default, libstdc++ matches recursively, one call per character: long texts overflow the stack.
    constexpr auto WithoutRecursion = std::regex::ECMAScript | std::regex_constants::__polynomial;
    return std::regex_search(text, std::regex(pattern, WithoutRecursion));
}

bool IsValidEmail(const std::string& text) {
    if (!IsValidStr(text, 6, 60, "^[a-z0-9._-]+@[a-z]+\\.[a-z]+$")) return false;
    auto domain = std::string_view(text).substr(text.find('@') + 1);
    return std::ranges::any_of(_commonEmailDomains,
                               [&](auto provider) { return domain.starts_with(provider); });
}

bool IsValidPassword(const std::string& text) { return IsValidStr(text, 6, 24, "^[A-z0-9~!#$%^&*()_+=@]+$"); }

bool IsValidUsername(const std::string& text) { return IsValidStr(text, 4, 12, "^[A-Za-z0-9_]+$"); }
bool IsValidRecoveryCode(const std::string& text) { return IsValidStr(text, 6, 6, "^[A-Z0-9]+$"); }

std::string GenRecoveryCode() { return AtRandom(6); }
std::string GetToken() { return AtRandom(32); }

std::string PBKDF2Hash(std::string_view password, std::string_view salt) {
    std::array<uint8_t, 20> hash;
    if (PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()),
                               reinterpret_cast<const uint8_t*>(salt.data()), static_cast<int>(salt.size()),
                               Rounds, hash.size(), hash.data()) != 1)
        throw std::runtime_error("A password can't be hashed.");
    std::string text;
    for (auto byte : hash) text += {"0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    return text;
}

}  // namespace MasterServer::Tools
