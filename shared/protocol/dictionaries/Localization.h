#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct ResourceDescription;

/// The texts of one language.
struct LocalizationDictionary : IObject {
    RECORD_CLASS(LocalizationDictionary)
    Map<int, zarn::Text> Text;

    LocalizationDictionary() = default;
    explicit LocalizationDictionary(Map<int, zarn::Text> text) : Text(std::move(text)) {}
};

/// There are new files of texts.
struct LocalizationDictionaryUpdateNotification : OutgoingMessage {
    RECORD_CLASS(LocalizationDictionaryUpdateNotification)
    Map<LocaleEngineEnum, Ref<ResourceDescription>> Locales;

    LocalizationDictionaryUpdateNotification() = default;
    explicit LocalizationDictionaryUpdateNotification(Map<LocaleEngineEnum, Ref<ResourceDescription>> locales)
        : Locales(std::move(locales)) {}
};

}  // namespace zarn
