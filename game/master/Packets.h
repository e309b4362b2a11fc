#pragma once

#include <cstdint>
#include <string>

#include "platform/core/TypeOf.h"

/// What a game and the master server say to each other. A packet's properties travel in the order in which
/// they are described, and its kind is the NameNumber of its full name, "MasterServer.AuthRequestPacket":
/// neither may change.
namespace MasterServer {

using platform::TypeBuilder;

enum class AuthRequestType : uint8_t { AccountCreation, Authorization };
void DescribeType(TypeBuilder<AuthRequestType>& type);

/// Answers of AuthResponsePacket. 100 and 101 are a success, everything else is none.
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
    int32_t ClientVersion = 0;  ///< "1.2.3" is 123
    AuthRequestType Type = AuthRequestType::Authorization;
    std::string Username, Email;
    std::string EncryptedPassword;  ///< 40 capital hexadecimal digits
};

struct AuthResponsePacket {
    static void Describe(TypeBuilder<AuthResponsePacket>& type);
    uint8_t Code = 0;
    std::string Token;
};

/// A host asks who somebody is that shows him a token. The answer names nobody (Id 0) unless that player is
/// signed in and last asked for the way to one of this host's instances.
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

/// A world that somebody hosts, for others to join.
struct InstanceInfo {
    static void Describe(TypeBuilder<InstanceInfo>& type);
    std::string uniqueName;
    int32_t numberOfPlayers = 0;
    int32_t ping = 0;  ///< ms
};

/// {"Items":[{"uniqueName":"Harbour","numberOfPlayers":3,"ping":20}]}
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
    std::string Address;  ///< "10.0.0.2:7777"; empty or "full" when nobody can join
};

// What players have built and carry. No game sends these, and the master server answers none.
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
