/*
 * Keeps the player's reminders in a list and mirrors it as XML in the device's preferences.
 * Initialize loads what was saved and then reports readiness; Schedule and CancelSchedule change
 * the list and write it out whole again. Reminders whose time has come are left out both on
 * reading and on writing, so one that fell due while the game was closed is dropped and not shown
 * late.
 */
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"

#include "client/data/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/xml/XmlUtils.h"

namespace zarn::lobby {
namespace {

constexpr const char* kDocument = "CachedScheduledMatchingNotifyDatas";
constexpr const char* kReminder = "ScheduledMatchingNotifyData";

// A mode is written as ModeInfo, with its CompetitionId present but marked nil; competition 42
// gets no ModeInfo and the text 42 in CompetitionId. Read tells the two apart by this.
void Write(pugi::xml_node node, const ScheduledMatchingNotifyData& reminder) {
    if (const auto* mode = std::get_if<ModeInfo>(&reminder.Target)) {
        XmlWriter parts(node.append_child("ModeInfo"));
        parts.Element("MultiplayerMissionType", mode->MultiplayerMissionType);
        parts.Element("MissionPlayersConfig", mode->MissionPlayersConfig);
    }
    XmlWriter(node).Element("Time", reminder.Time);
    pugi::xml_node competition = node.append_child("CompetitionId");
    if (const auto* id = std::get_if<int>(&reminder.Target)) {
        competition.text() = *id;
    } else {
        competition.append_attribute("xsi:nil") = "true";
        competition.append_attribute("xmlns:xsi") = "http://www.w3.org/2001/XMLSchema-instance";
    }
}

/// None for one that is of no use.
std::optional<ScheduledMatchingNotifyData> Read(pugi::xml_node node) {
    ScheduledMatchingNotifyData reminder;
    XmlReader(node).Element("Time", reminder.Time);
    // ModeInfo is tried first and decides. A CompetitionId without text, as Write leaves it for a
    // mode, does not count, so a node with neither gives none.
    if (const pugi::xml_node parts = node.child("ModeInfo")) {
        ModeInfo& mode = reminder.Target.emplace<ModeInfo>();
        XmlReader(parts).Element("MultiplayerMissionType", mode.MultiplayerMissionType);
        XmlReader(parts).Element("MissionPlayersConfig", mode.MissionPlayersConfig);
    } else if (const pugi::xml_node competition = node.child("CompetitionId"); competition.text()) {
        XmlValues::Read(competition.text().get(), reminder.Target.emplace<int>());
    } else {
        return {};
    }
    return reminder;
}

}  // namespace

void MatchingNotifyRepository::Initialize() {
    HVSafeInvoke([this] { Load(); });
    // Reached also when nothing was stored, so that those who wait for the list are not held up.
    SetDataReady();
}

void MatchingNotifyRepository::Load() {
    const std::string stored = m_prefs->GetKey(PrefKeysS::CachedScheduledMatchingNotify);
    if (stored.empty()) return;
    std::vector<ScheduledMatchingNotifyData> reminders;
    pugi::xml_document document;
    for (const pugi::xml_node node :
         XmlUtils::Parse(document, stored, kDocument).child("Datas").children(kReminder)) {
        const auto reminder = Read(node);
        if (reminder && reminder->Time > m_time->GetDateTimeNow()) reminders.push_back(*reminder);
    }
    // Scheduling starts only after the reading, since each call stores the list as it stands and
    // so overwrites the saved text, at first with one reminder alone.
    for (const ScheduledMatchingNotifyData& reminder : reminders) Schedule(reminder.Target, reminder.Time);
}

void MatchingNotifyRepository::Store() const {
    pugi::xml_document document;
    pugi::xml_node list = document.append_child(kDocument).append_child("Datas");
    for (const ScheduledMatchingNotifyData& reminder : ScheduledMatchingNotifyDatas) {
        if (reminder.Time > m_time->GetDateTimeNow()) Write(list.append_child(kReminder), reminder);
    }
    m_prefs->SetKey(PrefKeysS::CachedScheduledMatchingNotify,
                    XmlUtils::TextOf(document, XmlUtils::SettingsCompactly));
}

int MatchingNotifyRepository::IndexOf(const MatchingTarget& target) const {
    const auto& reminders = ScheduledMatchingNotifyDatas.Items();
    // Compares the target alone, so a mode with a reminder for 11:50 is found again whatever time
    // is asked for next.
    const auto found = std::ranges::find(reminders, target, &ScheduledMatchingNotifyData::Target);
    return found == reminders.end() ? -1 : static_cast<int>(found - reminders.begin());
}

void MatchingNotifyRepository::Schedule(MatchingTarget target, DateTime time) {
    if (!IsModeScheduled(target)) {
        ScheduledMatchingNotifyDatas.Add({target, time});
        return Store();
    }
    if (const auto* mode = std::get_if<ModeInfo>(&target)) {
        HVLogger::Error("Tried to scheduled for mode twice",
                        {{"MissionPlayersConfig", mode->MissionPlayersConfig},
                         {"MultiplayerMissionType", mode->MultiplayerMissionType}});
    } else {
        HVLogger::Error("Tried to scheduled for competition twice",
                        {{CEParamNameI::CompetitionId, std::get<int>(target)}});
    }
}

void MatchingNotifyRepository::CancelSchedule(const MatchingTarget& target) {
    const int index = IndexOf(target);
    if (index < 0) return;
    ScheduledMatchingNotifyDatas.RemoveAt(index);
    Store();
}

}  // namespace zarn::lobby
