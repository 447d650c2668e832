/*
 * Picks a random loading screen tip for a faction and a level out of the localized texts. The
 * first request after a Localize reads a range of ids from the header text, parses the text of
 * each id and keeps the list in m_allTips, which later requests filter. A tip that cannot be
 * parsed is logged and left out, while a bad range throws.
 */
#include "client/data/LoadingScreenTips.h"

#include <boost/algorithm/string/split.hpp>

#include "client/data/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/values/RandomChoice.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

constexpr int kHeaderId = static_cast<int>(LocalizationStringIds::TIP_HEADER_STRING);
// The length of "range:", which stands before the ids in a header such as "range:9001-9009".
constexpr std::size_t kHeaderTitleLength = 6;
/// Every id of the range is looked up, so a damaged header must not name millions.
constexpr int kMostTips = 10'000;

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    return boost::split(pieces, text, [separator](char letter) { return letter == separator; });
}

int NumberOf(std::string_view text) { return ParseNumber<int>(Trim(text)).value(); }

std::pair<int, int> ReadRange(Localization& texts) {
    try {
        // A missing header, one shorter than the title and one without a second end all throw here
        // or on the next line.
        const auto ends = Split(texts.TryGetString(kHeaderId).value().substr(kHeaderTitleLength), '-');
        return {NumberOf(ends.at(0)), NumberOf(ends.at(1))};
    } catch (const std::exception&) {
        throw TipLoaderException("Can not get tips range", {{CEParamNameI::StringId, kHeaderId}},
                                 std::current_exception());
    }
}

// Parts may come in any order and absent ones keep their defaults, but a part without "=" throws
// at pieces.at(1) and costs the whole tip.
Tip ParseTip(const std::string& text, Localization& texts) {
    Tip tip;
    for (const std::string& part : Split(text, ';')) {
        const std::vector<std::string> pieces = Split(part, '=');
        const std::string &key = pieces.at(0), &value = pieces.at(1);
        if (key == "fr") tip.Faction = EnumFromText<FactionEnum>(Trim(value)).value();
        if (key == "lvl") tip.League = NumberOf(value);
        if (key == "img") tip.ImageName = value;
        if (key == "txt") tip.Text = texts.ParseLocalizationString(value);
    }
    return tip;
}

std::vector<Tip> LoadTips(Localization& texts) {
    const auto [first, last] = ReadRange(texts);
    // The split cuts at every minus sign, so neither end is negative and the difference cannot
    // overflow.
    if (last < first || last - first >= kMostTips) {
        throw TipLoaderException("Invalid tips range",
                                 {{CEParamNameS::Range, fmt::format("{0}-{1}", first, last)}});
    }
    std::vector<Tip> tips;
    // Counting places rather than ids lets the loop end even where last is the largest int.
    for (int place = 0; place <= last - first; ++place) {
        const int id = first + place;
        try {
            if (const std::optional<std::string> text = texts.TryGetString(id))
                tips.push_back(ParseTip(*text, texts));
        } catch (const std::exception&) {
            HVLogger::Exception("Can not parse tip", {{CEParamNameI::StringId, id}},
                                std::current_exception());
        }
    }
    return tips;
}

}  // namespace

std::optional<Tip> TipLoader::GetRandomTip(FactionEnum faction, int normalizedLeagueId) {
    // Stays unset where LoadTips throws, so the next request tries again.
    if (!m_allTips) m_allTips = LoadTips(Localization::Instance());
    std::vector<std::optional<Tip>> candidates;
    for (const Tip& tip : *m_allTips) {
        if (tip.Faction == faction && tip.League <= normalizedLeagueId) candidates.push_back(tip);
    }
    return EngineUtils::RandomObject(candidates);
}

void PersistentTipModel::SetNewTip(FactionEnum faction, int normalizedLeagueId) {
    // Cleared first, so that a failed request does not leave the former tip in place.
    m_currentTip.reset();
    HVSafeInvoke([&] { m_currentTip = m_loader->GetRandomTip(faction, normalizedLeagueId); });
}

}  // namespace zarn
