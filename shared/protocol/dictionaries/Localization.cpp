#include "shared/protocol/dictionaries/Localization.h"

#include "shared/protocol/dictionaries/Resources.h"

namespace zarn {

RECORD(LocalizationDictionary, Entities, "com.holmvik.zarn.entities.dictionary", 6008,
       {
           FIELD(1, Text),
           TEXT("LocalizationDictionary{text.size=<Text:size>}"),
       })

RECORD(LocalizationDictionaryUpdateNotification, PlayerMessages, "com.holmvik.zarn.messages.resource", 1414,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Locales),
           FIELD(3, ServerSequenceNumber),
           TEXT("LocalizationDictionaryUpdateNotification{locales=<Locales>}"),
       })

}  // namespace zarn
