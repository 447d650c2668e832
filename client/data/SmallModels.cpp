/*
 * Remembers in the client preferences what the player has already used or viewed. A used hint is a
 * flag of its own, while the viewed academy missions are one XML list, read by Initialize and
 * rewritten whole at each new mark. Their set in memory answers the questions, and asking before
 * Initialize throws.
 */
#include "client/data/SmallModels.h"

#include "client/app/config/ClientPrefsUtils.h"

namespace zarn {
namespace {

// The names here are part of the stored format, "<ArrayOfInt><int>4</int></ArrayOfInt>", so
// changing them cuts off lists that are already stored.
struct StoredIds {
    static constexpr const char* XmlName = "ArrayOfInt";
    void XmlParts(auto& xml) { xml.Repeated("int", Ids); }

    std::vector<int> Ids;
};

}  // namespace

void SingleUseActivityRepository::SetActivityUsed(SingleUseActivityType activityType) {
    m_prefs->SetKey(KeyOf(activityType), true);
    m_prefs->Save();
}

void PersistentAcademyNewSystemRepository::Initialize() {
    try {
        const auto stored = DeserializeFromPrefKeyXml<StoredIds>(*m_prefs, PrefKeysS::ViewedAcademyMissions);
        for (const int id : stored.value_or(StoredIds()).Ids) m_viewedMissionsIds.Add(id);
    } catch (const FormatException&) {
        HVLogger::Exception(
            "Exception while trying to deserialize viewed academy missions from "
            "IClientPrefsService",
            std::current_exception());
    }
    // Outside the try, so a damaged list still leaves the repository usable, with no mission
    // viewed.
    SetDataReady();
}

bool PersistentAcademyNewSystemRepository::IsMissionIdNew(int missionId) const {
    ThrowIfDataNotReady();
    return !m_viewedMissionsIds.Contains(missionId);
}

void PersistentAcademyNewSystemRepository::MarkMissionAsViewed(int missionId) {
    ThrowIfDataNotReady();
    // Comes before the write, so a mission counts as viewed for this run even if storing it fails.
    m_viewedMissionsIds.Add(missionId);
    try {
        SerializeToPrefKeyXml(*m_prefs, PrefKeysS::ViewedAcademyMissions,
                              StoredIds{{m_viewedMissionsIds.begin(), m_viewedMissionsIds.end()}});
        m_prefs->Save();
    } catch (const Exception&) {
        HVLogger::Exception(
            "Exception while trying to serialize viewed academy missions to "
            "IClientPrefsService",
            std::current_exception());
    }
}

}  // namespace zarn
