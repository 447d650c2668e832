#pragma once
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/results/PostCombatData.h"

namespace zarn {
enum class LocalizationStringIds : int;
class PersistentFeatureToggleRepository;
}  // namespace zarn

namespace zarn::results {

/// What is known of a kind of medals before any is won.
struct MedalInfo {
    MedalTypeEnum Type;
    MedalGradeEnum MinGrade;
    LocalizationStringIds NameStringId, HintStringID;
    bool IsPremium, IsGoldShown;

    static const MedalInfo& Of(MedalTypeEnum type);
};

/// The kinds that the window has a place for, in their order.
std::span<const MedalTypeEnum> MedalTypesOf(bool isArena);

/// Lock: the bonus needs something that the player has not bought. NotIssued: the battle has not brought it.
ENUM(MedalState, Open, Lock, NotIssued)

struct MedalData {
    LocalizationStringIds NameStringId{};
    MedalState State = MedalState::Open;
    std::string Hint;
    MedalGradeEnum Grade{};
    /// From then on the bonus counts again; absent while it does.
    std::optional<DateTime> ExpiredTimer;
    int CoinsCount = 0, BpPointsCount = 0, ArenaPoints = 0;
    /// What the sum so far is multiplied by, after the counts; 0 and 1 leave it.
    float CoinsModifier = 0, BpPointsModifier = 0;
};

/// What it adds, or multiplies, as the player reads it: "+5" crowns and "x1.5" points.
struct MedalTexts {
    std::string Gold, Points;

    static MedalTexts Of(MedalTypeEnum type, const MedalData& medal);
};

/// Says for each kind of medals how it stands after a battle.
class MedalDataFactory {
 public:
    struct Needs {
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PostCombatRepository> Results;
    };

    explicit MedalDataFactory(Needs needs) : m(std::move(needs)) {}

    MedalData GetMedalData(MedalTypeEnum type) const;

 private:
    std::optional<MedalData> OfWonMedal(const Medal& medal) const;
    MedalData OfArenaBonus(MedalData data, const Medal& medal) const;
    std::optional<MedalData> OfDailyBonus(MedalData data, const Medal& medal) const;
    std::optional<MedalData> OfBoost(MedalData data, const Medal& medal) const;
    MedalData OfMissingMedal(const MedalInfo& info) const;

    const Needs m;
};

}  // namespace zarn::results
