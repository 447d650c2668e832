/*
 * Builds a notice for each accepted AddMessage by copying the item template, and puts it at the
 * front of m_items, so index 0 is the newest and the last index the oldest. Initiate then stamps
 * the notice with the two times at which it fades and goes. OnUpdate reads those times from the
 * oldest end, starts fades and removes what has expired or exceeds the limit. Adding and removing
 * both end in a fresh layout, because the notices share the space around the feed.
 */
#include "client/gui/widgets/UIInfoFeed.h"

#include "client/gui/ParamNames.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

constexpr int kMostOfAKind = 3;
// Fixed, while MessageHideTime comes from the template. The fade starts at ShowTime and the object
// is destroyed at LifeTime, so a hide time under two seconds cuts the fade short.
constexpr Seconds kFadeTime{2};

struct InfoFeedColorData {
    Color BackgroundColor, TextTopColor, TextBottomColor;

    void DataParts(DataFields& data) {
        data("BackgroundColor", BackgroundColor);
        data("TextTopColor", TextTopColor);
        data("TextBottomColor", TextBottomColor);
    }
};

struct InfoFeedSettings {
    Map<InfoFeedColor, InfoFeedColorData> InfoFeedColors;

    // A colour absent from the map is logged and replaced by a black background with default text
    // colours, so the notice still appears.
    InfoFeedColorData GetColorData(InfoFeedColor color) const {
        if (const InfoFeedColorData* colors = InfoFeedColors.Find(color)) return *colors;
        HVLogger::Error("InfoFeedSettings.GetColorData::ColorData not found",
                        {{CEParamNameS::Identifier, color}});
        return {.BackgroundColor = {0, 0, 0}};
    }
    // Uses the position of the icon in its enum, less one for None, which relies on None being 0.
    // Army is 1 and takes entry 0; SummonStone is 20 and takes entry 19. The list and the enum
    // must change together. A value past the end throws.
    static std::shared_ptr<const Sprite> GetIcon(InfoFeedIcon icon) {
        constexpr const char* kSprites[] = {"icon_army",
                                            "icon_attack",
                                            "icon_attack_worker",
                                            "icon_building",
                                            "icon_building_destroyed",
                                            "icon_corpse",
                                            "icon_food",
                                            "icon_lumber",
                                            "icon_goldmine",
                                            "icon_goldmine_depleted",
                                            "icon_occupied",
                                            "icon_worker",
                                            "icon_com_attack",
                                            "icon_com_defense",
                                            "icon_com_move",
                                            "icon_scroll",
                                            "icon_flag",
                                            "icon_box_found",
                                            "icon_box_collected",
                                            "icon_summon_stone"};
        if (icon == InfoFeedIcon::None) return nullptr;
        const int index = static_cast<int>(icon) - 1;
        if (index < 0 || index >= std::ssize(kSprites)) throw ArgumentOutOfRangeException("icon");
        return Sprite::Named(kSprites[index]);
    }
    void DataParts(DataFields& data) { data("InfoFeedColors", InfoFeedColors); }
};

}  // namespace

class UIInfoFeedMessage final : public View {
 public:
    LocalizationStringIds CounterId = kNoTextId;
    /// When it begins to fade, and when it goes.
    Seconds ShowTime{0}, LifeTime{0};

    // Both times are absolute. With the defaults, a notice added at second 10 fades from 14 and
    // goes at 16; with TripleTime it fades from 22 and goes at 28.
    void Initiate(std::string_view message, InfoFeedColor color, InfoFeedIcon icon,
                  LocalizationStringIds counterId, GUIInfoFeedOptions options) {
        const int times = HasFlag(options, GUIInfoFeedOptions::TripleTime) ? 3 : 1;
        CounterId = counterId;
        ShowTime = RealTime() + times * m_messageShowTime;
        LifeTime = ShowTime + times * m_messageHideTime;

        m_labelMessage->SetText(message);
        m_icon->Sprite = InfoFeedSettings::GetIcon(icon);
        m_icon->Object().SetActive(icon != InfoFeedIcon::None);
        const InfoFeedColorData colors = m_infoFeedSettings.GetColorData(color);
        m_icon->Gradient = m_labelMessage->Gradient = {colors.TextTopColor, colors.TextBottomColor};
        if (m_background) m_background->Color = colors.BackgroundColor;
    }
    // Taking the smaller alpha keeps a notice that is already fading from becoming brighter: 0.3
    // stays 0.3, while 1 drops to 0.5.
    void Darken() const { CanvasGroupOf(*this).Alpha = std::min(CanvasGroupOf(*this).Alpha, m_darkenAlpha); }
    // OnUpdate calls this on every frame between ShowTime and LifeTime. The flag lets the first
    // call alone start the fade.
    void Hide() {
        if (!std::exchange(m_isHiding, true)) FadeTo(CanvasGroupOf(*this), 0, kFadeTime);
    }

    void DataParts(DataFields& data) {
        m_infoFeedSettings.DataParts(data);
        data("MessageShowTime", m_messageShowTime);
        data("MessageHideTime", m_messageHideTime);
        data("DarkenAlpha", m_darkenAlpha);
    }

 private:
    Part<TextLabel> m_labelMessage{this, "Text"};
    Part<Image> m_icon{this, "Icon"};
    OptionalPart<Image> m_background{this, "Background"};
    InfoFeedSettings m_infoFeedSettings;
    Seconds m_messageShowTime{4}, m_messageHideTime{2};
    float m_darkenAlpha = 0.5f;
    bool m_isHiding = false;
};

namespace {

const TemplateClass<UIInfoFeed> kUIInfoFeed;
const TemplateClass<UIInfoFeedMessage> kUIInfoFeedMessage;

}  // namespace

void UIInfoFeed::DataParts(DataFields& data) {
    data("ItemTemplate", m_itemTemplate);
    data("MessageLimit", MessageLimit);
    data("SubScale", m_subScale);
}

// Fading notices count too, since they stay in m_items until Remove. With three of an id present a
// fourth is refused; kNoTextId is exempt.
bool UIInfoFeed::IsRepeatedTooOften(LocalizationStringIds counterId) const {
    const auto isSame = [counterId](const Live<UIInfoFeedMessage>& item) {
        return item->CounterId == counterId;
    };
    return counterId != kNoTextId && std::ranges::count_if(m_items, isSame) >= kMostOfAKind;
}

// A refused notice is dropped, not kept for later.
void UIInfoFeed::AddMessage(std::string_view message, LocalizationStringIds counterId, InfoFeedColor color,
                            InfoFeedIcon icon, Options options) {
    if (IsSuppress || IsRepeatedTooOften(counterId)) return;
    SceneObject& object = SceneObject::Copy(*m_itemTemplate, {.Parent = &GetTransform()});
    auto* item = object.GetComponent<UIInfoFeedMessage>();
    HVLogger::AssertIsNotNull(item);
    // The number counts down from START_MESSAGE_ID, giving item_fffff, then item_ffffe, so a newer
    // notice has the lower name.
    object.Name = fmt::format("item_{:05x}", m_nextMessageId--);
    object.GetTransform().SetAsFirstSibling();

    // Runs before the insertion, so the new notice keeps its full size and brightness. The scale
    // is set, not multiplied, so it stays at m_subScale however many notices follow.
    for (const Live<UIInfoFeedMessage>& older : m_items) {
        older->GetTransform().SetLocalScale(Vector3(m_subScale));
        older->Darken();
    }
    m_items.insert(m_items.begin(), item);
    // Must happen before the next OnUpdate, because a LifeTime still at zero would count as
    // expired. It also precedes the layout, which then sees the final text and icon.
    item->Initiate(message, color, icon, counterId, options);
    RecalculateTopLayout();
}

void UIInfoFeed::OnUpdate() {
    if (m_items.empty()) return;
    // Going backwards keeps the indices still to be visited valid when Remove erases one. An old
    // TripleTime notice holds back its juniors: if it fades from second 12, one due to go at
    // second 7 stays until 12.
    for (int i = static_cast<int>(m_items.size()) - 1; i >= 0; --i) {
        if (RealTime() >= m_items[i]->LifeTime || i >= MessageLimit) {
            Remove(i);
        } else if (RealTime() >= m_items[i]->ShowTime) {
            m_items[i]->Hide();
        } else {
            break;  // the younger ones wait for this one
        }
    }
    if (!m_items.empty()) return;
    // Restarting the count while the list is empty cannot repeat the name of a notice still in it.
    m_nextMessageId = START_MESSAGE_ID;
    if (std::exchange(m_tryToMoveUp, false)) MoveUp();
}

// Destroys the object while its entry can still reach it, then erases the entry. The index must be
// valid.
void UIInfoFeed::Remove(int index) {
    m_items[index]->Object().DestroyNow();
    m_items.erase(m_items.begin() + index);
    RecalculateTopLayout();
}

// Sets the height instead of adding to it: MoveDown(40) twice leaves y at -40, and an offset of 0
// returns it to 0. The x position is kept.
void UIInfoFeed::MoveDown(float offset) const {
    RectOf(*this).SetAnchoredPosition({RectOf(*this).AnchoredPosition().x, -offset});
}

void UIInfoFeed::RecalculateTopLayout() const { RecalculateLayoutsAround(Object()); }

}  // namespace zarn
