#pragma once
#include "platform/scene/DataFields.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// Colours by a key, with one for all the others:
///
///     "Header": {"Default": "$Steel", "Colors": {"LIGHT": "$LightFaction", "DARK": "$DarkFaction"}}
template <class Key>
class ColorScheme {
 public:
    const Color& GetColorOrDefault(Key key) const {
        const Color* color = m_colors.Find(key);
        return color ? *color : m_defaultColor;
    }
    void DataParts(DataFields& data) {
        data("Default", m_defaultColor);
        data("Colors", m_colors);
    }

 private:
    Color m_defaultColor;
    Map<Key, Color> m_colors;
};

using FactionColorScheme = ColorScheme<FactionEnum>;
using RarityColorScheme = ColorScheme<RarityEnum>;
using IntColorScheme = ColorScheme<int>;

}  // namespace zarn
