#pragma once
#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/Text.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::clans {

/// What an emblem consists of. Nobody chooses the colour of the icon.
struct ClanEmblemParts {
    int FlagId = 0, FlagColorId = 0, IconId = 0, IconColorId = 0;

    bool operator==(const ClanEmblemParts&) const = default;
};

/// The clan that is being founded, or changed, as its windows have it so far.
struct ClanEditWindowModel {
    /// Whether it is there already.
    bool IsEditMode = false;

    ReactiveProperty<Text> Name, Description;
    ReactiveProperty<ClanEmblemParts> Emblem;
    ReactiveProperty<LocaleEngineEnum> Language;
    ReactiveProperty<int> MinJoinDivision;
    ReactiveProperty<bool> ClanIsOpenedForJoin;
};

}  // namespace zarn::clans
