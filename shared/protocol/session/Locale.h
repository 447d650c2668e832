#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct Stub;

struct Country : Entity {
    RECORD_CLASS(Country)
    Text Code2;  // of two letters
    Text Code3;  // of three
    int Name{};  // of the localized text
};

/// A language that the game speaks.
struct HolmvikLocale : IObject {
    RECORD_CLASS(HolmvikLocale)
    Text Name;  // as players see it
    LocaleEngineEnum Language{};
    Text NameIso639;
    Ref<Stub> Resource;
    List<Ref<Country>> Countries;
};

struct LocaleLanguage : Entity {
    RECORD_CLASS(LocaleLanguage)
    Text Code;
    Text Name;
    int Chat{};
};

}  // namespace zarn
