#include "game/master/Packets.h"

#include "platform/core/TypeRegistry.h"

namespace MasterServer {

void DescribeType(TypeBuilder<AuthRequestType>& type) {
    type.Row("AccountCreation", AuthRequestType::AccountCreation)
        .Row("Authorization", AuthRequestType::Authorization);
}

void AuthRequestPacket::Describe(TypeBuilder<AuthRequestPacket>& type) {
    type.Field<&AuthRequestPacket::ClientVersion>()
        .Field<&AuthRequestPacket::Type>()
        .Field<&AuthRequestPacket::Username>()
        .Field<&AuthRequestPacket::Email>()
        .Field<&AuthRequestPacket::EncryptedPassword>();
}

void AuthResponsePacket::Describe(TypeBuilder<AuthResponsePacket>& type) {
    type.Field<&AuthResponsePacket::Code>().Field<&AuthResponsePacket::Token>();
}

void AccountDataRequestPacket::Describe(TypeBuilder<AccountDataRequestPacket>& type) {
    type.Field<&AccountDataRequestPacket::Token>();
}

void AccountDataResponsePacket::Describe(TypeBuilder<AccountDataResponsePacket>& type) {
    type.Field<&AccountDataResponsePacket::Token>()
        .Field<&AccountDataResponsePacket::Id>()
        .Field<&AccountDataResponsePacket::Username>()
        .Field<&AccountDataResponsePacket::Status>()
        .Field<&AccountDataResponsePacket::Funds>()
        .Field<&AccountDataResponsePacket::OwnsProperty>()
        .Field<&AccountDataResponsePacket::Nutrition>()
        .Field<&AccountDataResponsePacket::ExperiencePoints>();
}

void InstanceInfo::Describe(TypeBuilder<InstanceInfo>& type) {
    type.Field<&InstanceInfo::uniqueName>()
        .Field<&InstanceInfo::numberOfPlayers>()
        .Field<&InstanceInfo::ping>();
}

void InstancesPacket::Describe(TypeBuilder<InstancesPacket>& type) { type.Field<&InstancesPacket::JSON>(); }

void GetConnectionInfoPacket::Describe(TypeBuilder<GetConnectionInfoPacket>& type) {
    type.Field<&GetConnectionInfoPacket::InstanceUniqueName>();
}

void ConnectionInfoPacket::Describe(TypeBuilder<ConnectionInfoPacket>& type) {
    type.Field<&ConnectionInfoPacket::Address>();
}

void RegisterPackets() {
    auto& types = platform::TypeRegistry::Instance();
    types.InAssembly("Game");
    types.Add<AuthRequestType>("MasterServer.AuthRequestType");
    types.Add<AuthRequestPacket>("MasterServer.AuthRequestPacket");
    types.Add<AuthResponsePacket>("MasterServer.AuthResponsePacket");
    types.Add<AccountDataRequestPacket>("MasterServer.AccountDataRequestPacket");
    types.Add<AccountDataResponsePacket>("MasterServer.AccountDataResponsePacket");
    types.Add<InstanceInfo>("MasterServer.InstanceInfo");
    types.Add<GetInstancesPacket>("MasterServer.GetInstancesPacket");
    types.Add<InstancesPacket>("MasterServer.InstancesPacket");
    types.Add<GetConnectionInfoPacket>("MasterServer.GetConnectionInfoPacket");
    types.Add<ConnectionInfoPacket>("MasterServer.ConnectionInfoPacket");
    types.Add<GetPlacedObjectsPacket>("MasterServer.GetPlacedObjectsPacket");
    types.Add<PlacedObjectsPacket>("MasterServer.PlacedObjectsPacket");
    types.Add<SavePlacedObjectsPacket>("MasterServer.SavePlacedObjectsPacket");
    types.Add<GetInventoryPacket>("MasterServer.GetInventoryPacket");
    types.Add<InventoryPacket>("MasterServer.InventoryPacket");
    types.Add<SaveInventoryPacket>("MasterServer.SaveInventoryPacket");
}

}  // namespace MasterServer
