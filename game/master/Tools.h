#pragma once

#include <string>
#include <string_view>

/// Functions that the game and the master server share, for example to check names and passwords.
namespace MasterServer::Tools {

std::string TrimMultipleSpaces(std::string_view text);  ///< also removes spaces at both ends
/// True if the text has `minLength` to `maxLength` UTF-16 units, and contains a match of the regular
/// expression `pattern`.
bool IsValidStr(const std::string& text, size_t minLength, size_t maxLength, const std::string& pattern);
bool IsValidEmail(const std::string& text);  ///< true for lower-case addresses of well-known providers
bool IsValidPassword(const std::string& text);
bool IsValidUsername(const std::string& text);
bool IsValidRecoveryCode(const std::string& text);

// Random texts from a secure generator: somebody who could guess a code or token could use another player's
// account.
std::string GenRecoveryCode();
std::string GetToken();

constexpr std::string_view Salt = "W~r0ad~gr33n~b1rd~sky~U~owl~m4ps~f0g~???";

/// The hash that the game sends instead of a password: 40 upper-case hexadecimal digits. Keep it as
/// secret as the password, because it is enough to sign in. The salt is the same for all players. The
/// server hashes the result again, with another salt for each account.
std::string PBKDF2Hash(std::string_view password, std::string_view salt = Salt);

template <class Map, class Predicate>
void RemoveAll(Map& map, Predicate predicate) {
    std::erase_if(map, predicate);
}

}  // namespace MasterServer::Tools
