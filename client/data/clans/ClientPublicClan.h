#pragma once
#include <memory>
#include <vector>

#include "platform/reactive/ReactiveDictionary.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/protocol/clans/Clan.h"

namespace zarn {

struct ClientClanEmblem {
    ClientClanEmblem() = default;
    explicit ClientClanEmblem(const ClanIcon& icon) { Update(icon); }

    ReactiveProperty<int> FlagId, FlagColorId, IconId, IconColorId;

    void Update(const ClanIcon& icon);
    /// All four are 0 again, and nobody who followed them is told, now or later.
    void Reset();
};

/// A clan for the screens, which follow its members. How much of it is known depends on the record that it
/// was made from.
struct ClientPublicClan {
    ClientPublicClan() = default;
    explicit ClientPublicClan(const PublicClanInfo& info);
    explicit ClientPublicClan(const PublicClanSettingsInfo& info);
    explicit ClientPublicClan(const PublicClanDetailedInfo& info);

    int Id = 0;
    ReactiveProperty<Text> Name;
    ReactiveProperty<std::shared_ptr<ClientClanEmblem>> Emblem;

    // From the settings on. Until then the clan counts as full.

    Ref<PublicAccount> Leader;
    ReactiveProperty<int> ParticipantsAmount, MaxParticipantsNumber;
    ReactiveProperty<int>
        MinJoinDivision;  // the normalized id of the lowest division from which one may apply
    ReactiveProperty<LocaleEngineEnum> Language;
    ReactiveProperty<bool> AvailableToJoin;  // players may apply

    // From the details on.

    ReactiveProperty<Text> Description;
    ReactiveDictionary<FactionEnum, List<Ref<PlateStatistics>>> Statistics;
    ReactiveProperty<bool> IsMaxCallsInClan;  // it takes no more applications for now

    bool IsClanFull() const { return ParticipantsAmount.Value() >= MaxParticipantsNumber.Value(); }
    /// Tells only what differs. The first leader that was known stays, with a new name or face.
    void Update(const PublicClanDetailedInfo& info);

 private:
    void Update(const PublicClanSettingsInfo& info);
};

namespace ClientPublicClanUtils {

std::vector<std::shared_ptr<ClientPublicClan>> ConvertToClientPublicClanList(
    const List<Ref<PublicClanSettingsInfo>>& clans);

}  // namespace ClientPublicClanUtils
}  // namespace zarn
