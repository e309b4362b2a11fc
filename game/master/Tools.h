#pragma once

#include <string>
#include <string_view>

/// The rules that games and the master server share.
namespace MasterServer::Tools {

std::string TrimMultipleSpaces(std::string_view text);  ///< none at the ends, one in place of several
/// Whether it is that many characters long and the regular expression is found in it.
bool IsValidStr(const std::string& text, size_t minLength, size_t maxLength, const std::string& pattern);
bool IsValidEmail(const std::string& text);  ///< small letters, and a provider that many people use
bool IsValidPassword(const std::string& text);
bool IsValidUsername(const std::string& text);
bool IsValidRecoveryCode(const std::string& text);

// From the secure generator: who guesses them is somebody else
std::string GenRecoveryCode();
std::string GetToken();

constexpr std::string_view Salt = "W~r0ad~gr33n~b1rd~sky~U~owl~m4ps~f0g~???";

/// What stands for a password on its way to the master server: 40 capital hexadecimal digits. It opens the
/// account as the password does, so it is as secret. The salt is one for all; the server adds one of its own.
std::string PBKDF2Hash(std::string_view password, std::string_view salt = Salt);

template <class Map, class Predicate>
void RemoveAll(Map& map, Predicate predicate) {
    std::erase_if(map, predicate);
}

}  // namespace MasterServer::Tools
