/*
 * Registers countries, the languages of the game and their codes, with a text for each.
 * HolmvikLocale holds its Country records as a list; LocaleLanguage refers to neither of them.
 */
#include "shared/protocol/session/Locale.h"

#include "shared/wire/records/ProxyEntity.h"

namespace zarn {

// Name is unquoted because it is the number of a text here. The two Entity types skip field number
// 3; HolmvikLocale, which is no Entity, does not.
RECORD(Country, Meta, "com.holmvik.zarn.entities.device", 37,
       {
           FIELD(1, Code2),
           FIELD(2, Code3),
           FIELD(4, Name),
           TEXT("Country{code2='<Code2>', code3='<Code3>', name=<Name>} <Entity>"),
       })

RECORD(HolmvikLocale, Meta, "com.holmvik.zarn.entities.device", 11001,
       {
           FIELD(1, Countries),
           FIELD(2, Language),
           FIELD(3, Name),
           FIELD(4, NameIso639),
           FIELD(5, Resource),
           TEXT("HolmvikLocale{name='<Name>', language=<Language:enum>, nameIso639='<NameIso639>', "
                "resource=<Resource>, countries=<Countries>}"),
       })

RECORD(LocaleLanguage, PlayerMessages, "com.holmvik.zarn.entities.device", 120,
       {
           FIELD(1, Chat),
           FIELD(2, Code),
           FIELD(4, Name),
           TEXT("LocaleLanguage{code='<Code>', name='<Name>', chat=<Chat>} <Entity>"),
       })

}  // namespace zarn
