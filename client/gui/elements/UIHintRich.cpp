#include "client/gui/elements/UIHintRich.h"

#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "client/layout/ScreenFitting.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/text/StringUtils.h"
#include "platform/input/UserInput.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"
#include "platform/values/Utf16.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
namespace {

using StringUtils::IsBlank;

constexpr const char* kRichHintInstallerConfig = "module_config_rich_hint";
constexpr Seconds kTimeToNotice{3}, kTimeForACharacter{0.04};

const TemplateClass<UIHintRich> kUIHintRich;

void SetText(TextLabel& label, std::string_view text) {
    label.SetText(text);
    label.Object().SetActive(!IsBlank(text));
}

/// In the units of the interface.
Bounds AreaOf(const RectTransform& element) {
    std::array<Vector3, 4> corners = element.WorldCorners();
    for (Vector3& corner : corners) corner = UI::Root().InverseTransformPoint(corner);
    return Bounds::Around(corners);
}

/// The button at the pointer, as the user sees it below the popup; null for none.
const Transform* ButtonAtPointer(const Transform& popup) {
    const std::vector<SceneObject*> all = UiRayCast(UserInput::Current().PointerPosition());
    const auto top = std::ranges::find_if(
        all, [&](const SceneObject* one) { return !one->GetTransform().IsChildOf(popup); });
    const Transform* at = top != all.end() ? &(*top)->GetTransform() : nullptr;
    while (at && !at->Object().GetComponent<UIButton>()) at = at->Parent();
    return at;
}

/// The panel in which that button stands, with the small buttons on its edges. Beside one that is both wide
/// and high the popup would be too far away: there it is the part around the button. A group without a size
/// of its own is no panel: what is in it may stand anywhere.
std::optional<Bounds> PanelAtPointer(const Transform& popup) {
    constexpr float kSlim = 300;
    const Transform* panel = nullptr;
    for (const Transform* at = ButtonAtPointer(popup); at; at = at->Parent()) {
        const Vector2 size = RectOf(at->Object()).Size();
        const float width = std::min(size.x, size.y);
        if (width <= 0 || width > kSlim) break;
        panel = at;
    }
    if (!panel) return {};
    Bounds area = AreaOf(RectOf(panel->Object()));
    for (const UIButton* button : panel->Object().GetComponentsInChildren<UIButton>())
        area.Encapsulate(AreaOf(RectOf(*button)));
    return area;
}

}  // namespace

void UIHintAbstract::Activate() {
    const int activation = ++m_activations;
    m_nextPress.AwaitFromNow();
    const CancellationToken shown = m_shown.BeginAnew({DestroyToken(), ExternalToken});

    RectOf(*this).SetPivot({0, 0});
    GetTransform().SetLocalPosition({UI::ScreenToUI(UserInput::Current().PointerPosition()), 0});
    UpdatePivot();
    Object().SetActive(true);
    PlaySound(SoundEventType::UIHint);
    Forget(HideInTime(shown, activation), shared_from_this());
}

Task<> UIHintAbstract::HideInTime(CancellationToken token, int activation) {
    try {
        co_await Delay(CalculateShowTime(), std::move(token), FrameClock::Unscaled);
    } catch (const OperationCanceledException&) {
    }
    if (!IsDestroyed() && activation == m_activations) Hide();
}

void UIHintAbstract::OnLateUpdate() {
    if (!m_nextPress.HasCome()) return;
    m_shown.End();
    Hide();
}

void UIHintRich::HeaderColors::DataParts(DataFields& data) {
    data("Background", Background);
    data("Subtitle", Subtitle);
}

void UIHintRich::DataParts(DataFields& data) {
    data("BorderOffset", BorderOffset);
    data("ShowTimeMin", ShowTimeMin);
    data("ShowTimeMax", ShowTimeMax);
    data("TopPaddingWithHeader", m_manualLayoutTopPaddingWithHeader);
    data("TopPaddingWithoutHeader", m_manualLayoutTopPaddingWithoutHeader);
    data("BottomPaddingWithDescription", m_manualLayoutBottomPaddingWithDescription);
    data("BottomPaddingWithoutDescription", m_manualLayoutBottomPaddingWithoutDescription);
    data("MaxContentWidth", m_maxContentWidth);
    data("ContentSpacingWithHeader", m_contentSpacingWithHeader);
    data("ContentSpacingWithoutHeader", m_contentSpacingWithoutHeader);
    data("HeaderBottomPadding", m_headerLayoutBottomPaddingWithHeader);
    data("NeutralColors", m_neutralRarityColorsPair);
    data("DefaultColors", m_defaultRarityColorsPair);
    data("RarityColors", m_rarityColorsPairs);
}

void UIHintRich::SetData(const RichHintData& data) {
    SetText(*m_titleLabel, data.TitleText);
    SetText(*m_subtitleLabel, data.SubtitleText);
    SetText(*m_descriptionLabel, data.DescriptionText);
    SetRarity(data.Rarity, data.ShowNeutralRarity);
    ExternalToken = data.CancellationToken;
}

void UIHintRich::SetRarity(std::optional<RarityEnum> rarity, bool showNeutralRarity) {
    const HeaderColors* colors = rarity ? m_rarityColorsPairs.Find(*rarity) : nullptr;
    if (!colors && showNeutralRarity) colors = &m_neutralRarityColorsPair;
    m_contentLayout->Spacing = colors ? m_contentSpacingWithHeader : m_contentSpacingWithoutHeader;
    m_headerLayout->Paddings.Bottom = colors ? m_headerLayoutBottomPaddingWithHeader : 0;
    if (!colors) colors = &m_defaultRarityColorsPair;
    m_headerImage->Color = colors->Background;
    m_subtitleLabel->Color = colors->Subtitle;
}

void UIHintRich::SetDataAndShow(const RichHintData& data) {
    SetData(data);
    Show();
}

void UIHintRich::Show() {
    UIElement::Show();
    RecalculateLayout();
    Activate();
}

float UIHintRich::DescriptionWidth() const {
    if (IsBlank(DescriptionText())) return 0;
    const auto* element = m_descriptionLabel->Object().GetComponent<ManualLayoutElement>();
    const float paddings = element ? element->LeftPadding + element->RightPadding : 0;
    return std::min(m_descriptionLabel->PreferredWidth() + paddings, m_maxContentWidth);
}

void UIHintRich::RecalculateLayout() {
    const bool hasHeader = !IsBlank(TitleText()) || !IsBlank(SubtitleText());
    auto& whole = *Live(Object().GetComponent<ManualVerticalLayoutGroup>());
    whole.Paddings.Top =
        hasHeader ? m_manualLayoutTopPaddingWithHeader : m_manualLayoutTopPaddingWithoutHeader;
    whole.Paddings.Bottom = IsBlank(DescriptionText()) ? m_manualLayoutBottomPaddingWithoutDescription
                                                       : m_manualLayoutBottomPaddingWithDescription;
    m_headerLayout->Object().SetActive(hasHeader);
    m_contentLayout->MinSize.x = m_headerLayout->MinSize.x = DescriptionWidth();
    whole.Recalculate();  // gives the description its width
    whole.Recalculate();  // and its height at that width
}

void UIHintRich::UpdatePivot() {
    // It takes presses, and the next one is often still meant for what it explains, or for what stands there.
    constexpr float kAside = 30;
    RectTransform& rect = RectOf(*this);
    const Rect root = UI::Root().LocalRect();
    const Vector2 start{root.X, root.Y}, end = start + Vector2(root.Width, root.Height),
                                         needed = rect.Size() + BorderOffset + kAside;
    Vector2 place = rect.LocalPosition();
    Vector2 pivot{place.x + needed.x > end.x ? 1 : 0, place.y + needed.y > end.y ? 1 : 0};
    if (const std::optional<Bounds> panel = PanelAtPointer(GetTransform())) {
        // On a long side, if there is room, and away from what stands in the corners of the screen.
        const int across = panel->Extents.y <= panel->Extents.x ? 1 : 0;
        for (const int axis : {across, 1 - across}) {
            const float before = panel->Min()[axis], behind = panel->Max()[axis];
            const bool fitsBehind = behind + needed[axis] <= end[axis];
            if (!fitsBehind && before - needed[axis] < start[axis]) continue;
            place[axis] = fitsBehind ? behind : before;
            pivot[axis] = fitsBehind ? 0 : 1;
            pivot[1 - axis] = place[1 - axis] > root.Center()[1 - axis] ? 1 : 0;
            break;
        }
    }
    rect.SetPivot(pivot);
    rect.SetLocalPosition({place + (Vector2(1) - 2.0f * pivot) * kAside, 0});
}

Seconds UIHintRich::CalculateShowTime() const {
    const int characters = IsBlank(DescriptionText()) ? 0 : Utf16Length(DescriptionText());
    return std::clamp(kTimeToNotice + characters * kTimeForACharacter, ShowTimeMin, ShowTimeMax);
}

void RichHintInstaller::UseRichHint(Container& container, Transform& rootTransform) {
    const SceneObject& view = ViewInstallerConfig::LoadView(kRichHintInstallerConfig);
    // Buttons look for the popup in the scene, whether a service has asked for it or not.
    container.Bind<UIHintRich>().FromMethod(CopyOf<UIHintRich>(view, &rootTransform)).NonLazy();
    container.Bind<RichHintUIService>();
}

}  // namespace zarn
