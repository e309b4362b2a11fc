#pragma once

#include <cstdint>
#include <string>

#include "platform/core/TypeOf.h"

/// The packets that a game and the master server send to each other. Each begins with the hash of its full
/// type name, for example "MasterServer.AuthRequestPacket", see NameNumber(). Its fields follow in the order
/// of Describe(). Neither the order nor the names may change: older versions of the game use them, too.
namespace MasterServer {

using platform::TypeBuilder;

enum class AuthRequestType : uint8_t { AccountCreation, Authorization };
void DescribeType(TypeBuilder<AuthRequestType>& type);

/// The codes of AuthResponsePacket. 100 and 101 mean success, all others failure.
enum class AuthCode : uint8_t {
    SignedIn = 100,
    Created = 101,
    OutdatedVersion = 202,
    WrongCredentials = 203,
    InUse = 205,
    NameTaken = 207,
    BadEmail = 212,
    BadPassword = 213,
    BadUsername = 214,
};

struct AuthRequestPacket {
    static void Describe(TypeBuilder<AuthRequestPacket>& type);
    int32_t ClientVersion = 0;  ///< the version without its dots: 123 for "1.2.3"
    AuthRequestType Type = AuthRequestType::Authorization;
    std::string Username, Email;
    std::string EncryptedPassword;  ///< result of Tools::PBKDF2Hash()
};

struct AuthResponsePacket {
    static void Describe(TypeBuilder<AuthResponsePacket>& type);
    uint8_t Code = 0;   ///< an AuthCode
    std::string Token;  ///< identifies the player to hosts until he signs out; empty after a failure
};

/// Sent by a host to find out which player the token of a guest belongs to. The Id in the answer is 0 unless
/// this player is signed in and his last GetConnectionInfoPacket was for an island of this host.
struct AccountDataRequestPacket {
    static void Describe(TypeBuilder<AccountDataRequestPacket>& type);
    std::string Token;
};

struct AccountDataResponsePacket {
    static void Describe(TypeBuilder<AccountDataResponsePacket>& type);
    std::string Token;
    int32_t Id = 0;
    std::string Username;
    uint8_t Status = 0;
    int32_t Funds = 0;
    bool OwnsProperty = false;
    int32_t Nutrition = 0, ExperiencePoints = 0;
};

struct GetInstancesPacket {
    static void Describe(TypeBuilder<GetInstancesPacket>&) {}
};

/// A hosted world that other players can join, for example an island.
struct InstanceInfo {
    static void Describe(TypeBuilder<InstanceInfo>& type);
    std::string uniqueName;
    int32_t numberOfPlayers = 0;
    int32_t ping = 0;  ///< milliseconds from the host to the master server, one way
};

/// A list of InstanceInfo: {"Items":[{"uniqueName":"Harbour","numberOfPlayers":3,"ping":20}]}. A host
/// sends those that it hosts, and the master server sends those of all hosts.
struct InstancesPacket {
    static void Describe(TypeBuilder<InstancesPacket>& type);
    std::string JSON;
};

struct GetConnectionInfoPacket {
    static void Describe(TypeBuilder<GetConnectionInfoPacket>& type);
    std::string InstanceUniqueName;
};

struct ConnectionInfoPacket {
    static void Describe(TypeBuilder<ConnectionInfoPacket>& type);
    /// The host's address, for example "10.0.0.2:7777". It is "full" if the instance has no room for another
    /// player, and empty if there is no such instance.
    std::string Address;
};

// For the things that players have built, and for their inventory. Not used yet: the game doesn't send these
// packets, and the master server can't read them.
template <class Packet>
struct OfOwner {
    static void Describe(TypeBuilder<Packet>& type) { type.template Field<&Packet::OwnerId>(); }
    int32_t OwnerId = 0;
};
template <class Packet>
struct ThingsOfOwner {
    static void Describe(TypeBuilder<Packet>& type) {
        type.template Field<&Packet::OwnerId>().template Field<&Packet::JSON>();
    }
    int32_t OwnerId = 0;
    std::string JSON;
};
struct GetPlacedObjectsPacket : OfOwner<GetPlacedObjectsPacket> {};
struct PlacedObjectsPacket : ThingsOfOwner<PlacedObjectsPacket> {};
struct SavePlacedObjectsPacket : ThingsOfOwner<SavePlacedObjectsPacket> {};
struct GetInventoryPacket : OfOwner<GetInventoryPacket> {};
struct InventoryPacket : ThingsOfOwner<InventoryPacket> {};
struct SaveInventoryPacket : ThingsOfOwner<SaveInventoryPacket> {};

void RegisterPackets();

}  // namespace MasterServer
