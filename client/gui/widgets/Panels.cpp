/*
 * Small views that show a state by picking one of several looks for an image, and often a colour
 * or text with it. The looks come from the template as an ordered list, and the views for
 * factions, goals and stars translate their own enum into a place in that list. Code and template
 * therefore have to agree on the order of the looks.
 */
#include "client/gui/widgets/Panels.h"

#include "client/layout/ManualLayout.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {
namespace {

// Places in the "Looks" of the star's icon: a template that lists gold first would swap the two.
constexpr int GRAY_IMAGE_INDEX = 0, GOLD_IMAGE_INDEX = 1;

const TemplateClass<UIImageGroup> kUIImageGroup;
const TemplateClass<SwitchableImage> kSwitchableImage;
const TemplateClass<FactionPanelView> kFactionPanelView;
const TemplateClass<GoalView> kGoalView;
const TemplateClass<HeaderView> kHeaderView;
const TemplateClass<StarView> kStarView;

}  // namespace

void SwitchableImage::Data::DataParts(DataFields& data) {
    data("Sprite", Sprite);
    data("Color", Color);
    data("Size", Size);
}

void SwitchableImage::DataParts(DataFields& data) {
    data("Looks", Datas);
    // Read after the list, since the index is clamped to its length and the look is applied at
    // once. Without an "Index" the current one is applied again.
    UpdateIndex(data.Get<int>("Index").value_or(m_index));
}

void SwitchableImage::UpdateIndex(int value) {
    if (Datas.empty()) return;
    // With three looks, 7 becomes 2 and -1 becomes 0. The empty list has been turned away above,
    // as its upper bound would be -1.
    m_index = std::clamp(value, 0, static_cast<int>(Datas.size()) - 1);
    const Data& look = Datas[m_index];
    Image& image = *Live(Object().GetComponent<Image>());
    image.Sprite = look.Sprite;
    // A look without a colour or size leaves the image with what it had, which may come from the
    // look shown before.
    if (look.Color) image.Color = *look.Color;
    if (look.Size) RectOf(image).SetSizeDelta(*look.Size);
}

void FactionPanelView::Data::DataParts(DataFields& data) {
    data("BackgroundColor", BackgroundColor);
    data("ImageIndex", ImageIndex);
}

void FactionPanelView::DataParts(DataFields& data) { data("Factions", m_datas); }

void FactionPanelView::UpdateFactionEnum(FactionEnum value) {
    m_factionEnum = value;
    const Data& look = m_datas[value];
    SetColorOfParts(*this, "Background", look.BackgroundColor);
    m_switchableImage->UpdateIndex(look.ImageIndex);
}

void GoalView::DataParts(DataFields& data) { data("Colors", m_colors); }

void GoalView::UpdateType(GoalTypeEnum value) {
    m_type = value;
    if (value != GoalTypeEnum::MAIN && value != GoalTypeEnum::ADDITIONAL)
        throw ArgumentOutOfRangeException("value");
    // The goal's icon needs the look for additional goals first and the one for main goals second.
    m_image->UpdateIndex(value == GoalTypeEnum::MAIN ? 1 : 0);
    m_textView->Color = m_colors[value];
}

void GoalView::UpdateText(std::string_view value) const {
    m_textView->SetText(value);
    // A new text can take up another width or height, so what is laid out around it is placed
    // again.
    RecalculateLayoutsAround(m_textView->Object());
}

void HeaderView::Colors::DataParts(DataFields& data) {
    data("Background", Background);
    data("Separator", Separator);
}

void HeaderView::SetColors(const Colors& colors) const {
    SetBackgroundColor(colors.Background);
    SetSeparatorColor(colors.Separator);
}

void HeaderView::SetText(std::string_view value) const {
    m_textView->SetText(value);
    RecalculateLayoutsAround(m_textView->Object());
}

StarView& StarView::SetType(StarType value) {
    if (value != StarType::Gold && value != StarType::Gray) throw ArgumentOutOfRangeException("value");
    m_image->UpdateIndex(value == StarType::Gold ? GOLD_IMAGE_INDEX : GRAY_IMAGE_INDEX);
    return *this;
}

void StarView::PlayGoldStarAppearSound(int starIndex) {
    constexpr SoundEventType kSounds[] = {SoundEventType::UIMetaMissionStar1,
                                          SoundEventType::UIMetaMissionStar2,
                                          SoundEventType::UIMetaMissionStar3};
    // An index outside the list plays nothing and is no error. The negative check has to come
    // before the array is read.
    if (starIndex >= 0 && starIndex < std::ssize(kSounds)) PlaySound(kSounds[starIndex]);
}

}  // namespace zarn
