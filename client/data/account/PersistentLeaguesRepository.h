#pragma once
#include <vector>

#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "platform/math/Math.h"
#include "shared/protocol/account/League.h"

namespace zarn {

class AccountDataSource;
struct AccountFactionInfo;
enum class CommonFeature : int;
struct ProductItem;
struct SetAccountRating;

struct CardInfo {
    static constexpr int NO_LEVEL = -1;

    Ref<zarn::CardType> CardType;
    int CardLevel = NO_LEVEL;  // of a building, from 0
};

/// A division as the screens show it.
struct DivisionInfo {
    DivisionInfo(Ref<zarn::Division> division, std::vector<CardInfo> cards);

    Ref<zarn::Division> Division;
    std::vector<CardInfo> Cards;  // what reaching it opens
    Text IconBig, IconSmall, Description;
    Color HintColor;
    int NormalizedId;  // the same for both factions
};

namespace LeagueExtension {

int GetLevel(const League& league);
/// Of a league or a division.
int GetNormalizedId(const Entity& entity);
/// Such as "Copper II (Dark)": both armies have the same names, so whoever lacks one has to read whose it is.
std::string GetNameWithFaction(const League& league);
std::string GetNameWithFaction(const Division& division);

}  // namespace LeagueExtension

/// The player's rating and division with each faction, and all divisions with what they open.
class PersistentLeaguesRepository : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Info = std::shared_ptr<const DivisionInfo>;

    PersistentLeaguesRepository(std::shared_ptr<MetaDictionaryDataSource> meta,
                                std::shared_ptr<BattleDictionaryDataSource> entities,
                                std::shared_ptr<AccountDataSource> account)
        : m_meta(std::move(meta)), m_entities(std::move(entities)), m_account(std::move(account)) {}

    void Initialize() override;

    IReadOnlyReactiveProperty<int>& LightRating() const { return m_light.Rating; }
    IReadOnlyReactiveProperty<int>& DarkRating() const { return m_dark.Rating; }
    IReadOnlyReactiveProperty<Info>& LightDivisionInfo() const { return m_light.Division; }
    IReadOnlyReactiveProperty<Info>& DarkDivisionInfo() const { return m_dark.Division; }
    void SetAccountRating(const zarn::SetAccountRating& message);

    const Map<int, Info>& DivisionInfos() const { return m_divisionInfos; }
    std::vector<Info> GetDivisionInfos(FactionEnum faction) const;
    // These two throw HVException for an unknown id.
    Ref<League> GetLeagueByIdUnsafe(int id) const;
    Info GetDivisionByIdUnsafe(int id) const;

    /// An id of 0 stands for the player's league; without a faction it is the lower of the two.
    Ref<League> GetLeagueForReward(int leagueDarkId, int leagueLightId, FactionEnum faction) const;
    /// From 0 to 1; in the top division it goes beyond 1.
    float GetNormalizedProgressOfDivision(int divisionId, FactionEnum faction) const;
    bool IsDivisionCurrent(int divisionId, FactionEnum faction) const;
    /// With both factions. Throws until the repository is ready.
    bool IsPlayerDivisionLessThenMinimalDivision(int minimalNormalizedDivisionId) const;
    /// Of what the card stands for; a feature that does not exist where the rules lack that.
    CommonFeature GetCardFeatureToggleByCardType(const CardType& cardType) const;

    // From the handler of the reward to the window that shows the promotion.

    void SetLeaguesTransferData(Ref<Division> nextDivision, List<Ref<ProductItem>> rewards);
    const Ref<Division>& LeaguesTransferNextDivision() const { return m_leaguesTransferNextDivision; }
    const List<Ref<ProductItem>>& LeaguesTransferRewards() const { return m_leaguesTransferRewards; }

 private:
    struct Standing {
        ReactiveProperty<int> Rating;
        ReactiveProperty<Info> Division;
    };

    void OnDataReady();
    void Place(Standing& standing, const AccountFactionInfo& info) const;
    int RatingOf(FactionEnum faction) const;
    const Division* FindDivision(int id) const;

    const std::shared_ptr<MetaDictionaryDataSource> m_meta;
    const std::shared_ptr<BattleDictionaryDataSource> m_entities;
    const std::shared_ptr<AccountDataSource> m_account;
    Standing m_light, m_dark;
    Map<int, Info> m_divisionInfos;
    Ref<Division> m_leaguesTransferNextDivision;
    List<Ref<ProductItem>> m_leaguesTransferRewards;
};

}  // namespace zarn
