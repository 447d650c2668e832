#pragma once
#include <array>
#include <memory>
#include <string>

#include "client/app/shell/LocationType.h"

namespace zarn {

/// Tells a screen or a window what to show. Each kind of place has its own class of these; see
/// locations/DataToGo.h.
struct IDataToGo {
    virtual ~IDataToGo() = default;
};

/// A place of the user interface to go to.
struct ScreenLocationData {
    zarn::LocationType LocationType{};
    std::shared_ptr<const IDataToGo> DataToGo;

    /// Null where there is none, or one of another class.
    template <class T>
    const T* As() const {
        return dynamic_cast<const T*>(DataToGo.get());
    }
};

/// A place inside a screen, as the tutorial names it.
struct SubLocationData {
    static constexpr std::array SubLocations{"",
                                             "Chapter",
                                             "Mission",
                                             "EntityType",
                                             "EntityId",
                                             "EntityInfoTab",
                                             "PanelNewLvl",
                                             "Equipment",
                                             "Hero",
                                             "Unit",
                                             "Building",
                                             "Scroll",
                                             "Faction",
                                             "Rewards",
                                             "Quests",
                                             "TalentsIsOnCurrentLeague",
                                             "TalentsTree",
                                             "TalentsList"};

    std::string Type;
    int Id = 0;

    std::string ToString() const { return fmt::format("{0}={1}", Type, Id); }
    friend bool operator==(const SubLocationData&, const SubLocationData&) = default;
};

struct UrlDataToGo : IDataToGo {
    explicit UrlDataToGo(std::string url) : Url(std::move(url)) {}
    std::string Url;
};

}  // namespace zarn
