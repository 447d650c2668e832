#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/texts/Localizators.h"
#include "core/logging/HVException.h"
#include "platform/injection/Container.h"
#include "platform/values/Ambient.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

HV_EXCEPTION(TipLoaderException, HVException, "TipLoaderException");

struct Tip {
    FactionEnum Faction = FactionEnum::NONE;
    int League = 0;  // the lowest level that it is meant for
    std::string ImageName, Text;
};

/// Tips stand among the texts of the language, as "fr=LIGHT;lvl=3;txt=Scout early". A further text names the
/// range of their ids.
class TipLoader : public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;

    /// None where no tip suits. Throws TipLoaderException where the texts name no range.
    std::optional<Tip> GetRandomTip(FactionEnum faction, int normalizedLeagueId);
    void Localize() override { m_allTips.reset(); }

 private:
    std::optional<std::vector<Tip>> m_allTips;
};

/// The tip for the next loading screen.
class PersistentTipModel : public Ambient<PersistentTipModel> {
 public:
    static constexpr const char* AmbientName = "model of tips";
    static constexpr int kEveryLeague = 20;
    explicit PersistentTipModel(std::shared_ptr<TipLoader> loader) : m_loader(std::move(loader)) {}

    const std::optional<Tip>& CurrentTip() const { return m_currentTip; }
    /// Tips that cannot be loaded are logged, and the screen goes without.
    void SetNewTip(FactionEnum faction, int normalizedLeagueId = kEveryLeague);

 private:
    const std::shared_ptr<TipLoader> m_loader;
    std::optional<Tip> m_currentTip;
};

}  // namespace zarn
