#include "client/data/clans/ClientPublicClan.h"

#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

void ClientClanEmblem::Update(const ClanIcon& icon) {
    FlagId = icon.BackgroundId;
    FlagColorId = icon.BackgroundColorId;
    IconId = icon.IconId;
    IconColorId = icon.IconColorId;
}

void ClientClanEmblem::Reset() {
    for (ReactiveProperty<int>* const id : {&FlagId, &FlagColorId, &IconId, &IconColorId}) {
        std::destroy_at(id);
        std::construct_at(id);
    }
}

ClientPublicClan::ClientPublicClan(const PublicClanInfo& info)
    : Id(info.Id), Name(info.Name), Emblem(std::make_shared<ClientClanEmblem>()) {
    if (info.Emblem) Emblem.Value()->Update(*info.Emblem);
}

ClientPublicClan::ClientPublicClan(const PublicClanSettingsInfo& info)
    : ClientPublicClan(*info.PublicClanInfo) {
    Update(info);
}

ClientPublicClan::ClientPublicClan(const PublicClanDetailedInfo& info)
    : ClientPublicClan(*info.PublicClanInfo->PublicClanInfo) {
    Update(info);
}

void ClientPublicClan::Update(const PublicClanSettingsInfo& info) {
    MaxParticipantsNumber = info.MaxParticipantsNumber;
    if (!Leader || (info.Leader && info.Leader->Id == Leader->Id)) Leader = info.Leader;
    MinJoinDivision = info.MinJoinDivision;
    ParticipantsAmount = info.ParticipantsAmount;
    Name = info.PublicClanInfo->Name;
    Language = info.Language;
    AvailableToJoin = info.AvailableToJoin;
    if (info.PublicClanInfo->Emblem) Emblem.Value()->Update(*info.PublicClanInfo->Emblem);
}

void ClientPublicClan::Update(const PublicClanDetailedInfo& info) {
    Update(*info.PublicClanInfo);
    Description = info.Description;
    IsMaxCallsInClan = info.MaxCallsInClan;
    for (const auto& [faction, statistics] : info.ModeStatisticsByFaction)
        Statistics.Set(faction, statistics);
}

std::vector<std::shared_ptr<ClientPublicClan>> ClientPublicClanUtils::ConvertToClientPublicClanList(
    const List<Ref<PublicClanSettingsInfo>>& clans) {
    std::vector<std::shared_ptr<ClientPublicClan>> converted;
    for (const Ref<PublicClanSettingsInfo>& clan : clans)
        converted.push_back(std::make_shared<ClientPublicClan>(*clan));
    return converted;
}

}  // namespace zarn
