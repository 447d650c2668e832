/*
 * Keeps a list of timed notices and the settings that shape it. The AddMessage overloads and
 * AddMessageFmt all end in the overload that takes finished text, which does the adding. OnUpdate
 * later retires the notices and, once the list is empty, carries out a requested move up.
 */
#pragma once
#include <vector>

#include "client/texts/Localization.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/View.h"

namespace zarn {

class DataFields;
class Image;
class TextLabel;

// The icons below select their sprite by position, so a new one needs its sprite at the matching
// place in GetIcon.
ENUM(InfoFeedColor, White, Blue, Green, Yellow, Orange, Red)
ENUM(InfoFeedIcon, None, Army, Attack, AttackWorker, Building, BuildingDestroyed, Corpse, Food, Lumber,
     GoldMine, GoldMineDepleted, Occupied, NoWorker, CommandAttack, CommandDefense, CommandMove, Scroll, Flag,
     ClosedBox, OpenedBox, SummonStone)
FLAGS(GUIInfoFeedOptions, None = 0, TripleTime = 1, Blink = 2)

class UIInfoFeedMessage;

/// Short notices at the top of the screen, the newest first: `UI::InfoFeed().AddMessage(...)`.
class UIInfoFeed final : public Component {
 public:
    static constexpr int START_MESSAGE_ID = 0xFFFFF;
    using Options = GUIInfoFeedOptions;

    // Applied by OnUpdate, not on adding, so the list can exceed it until the next update.
    int MessageLimit = 3;
    /// Meanwhile nothing is added.
    bool IsSuppress = false;

    void AddMessage(LocalizationStringIds stringId, InfoFeedColor color,
                    InfoFeedIcon icon = InfoFeedIcon::None, Options options = Options::None) {
        AddMessage(Localized(stringId), stringId, color, icon, options);
    }
    template <class... Arguments>
    void AddMessageFmt(LocalizationStringIds stringId, InfoFeedColor color, InfoFeedIcon icon,
                       const Arguments&... arguments) {
        // The id is counted whatever the arguments, so notices that differ only in a number still
        // count as repeats.
        AddMessage(Localized(stringId, arguments...), stringId, color, icon);
    }
    /// No more than three notices with the same `counterId` are shown, unless that is INVALID_STRING.
    void AddMessage(std::string_view message, LocalizationStringIds counterId, InfoFeedColor color,
                    InfoFeedIcon icon = InfoFeedIcon::None, Options options = Options::None);

    void MoveDown(float offset) const;
    void MoveUp() const { MoveDown(0); }
    /// As soon as the last notice has gone.
    void AttemptToMoveUp() { m_tryToMoveUp = true; }
    void RecalculateTopLayout() const;

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override { RecalculateTopLayout(); }
    void OnDisabled() override { RecalculateTopLayout(); }
    void OnUpdate() override;

 private:
    bool IsRepeatedTooOften(LocalizationStringIds counterId) const;
    void Remove(int index);

    Live<SceneObject> m_itemTemplate;
    float m_subScale = 0.9f;
    // Newest first. OnUpdate depends on this order.
    NotCopied<std::vector<Live<UIInfoFeedMessage>>> m_items;
    // Cleared when OnUpdate acts on it, so one request moves the feed once.
    bool m_tryToMoveUp = false;
    int m_nextMessageId = START_MESSAGE_ID;
};

}  // namespace zarn
