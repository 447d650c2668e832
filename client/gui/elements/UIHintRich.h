#pragma once
#include "client/gui/elements/NextPress.h"
#include "client/gui/elements/RichHintData.h"
#include "client/gui/elements/UIElement.h"
#include "client/layout/LayoutGroups.h"
#include "client/texts/Localization.h"
#include "core/tasks/Period.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// Opens at the pointer, and stays until its time is up or anything is pressed.
class UIHintAbstract : public UIElement {
 public:
    /// What must stay free between the hint and the edges of the screen.
    Vector2 BorderOffset{25, 45};
    Seconds ShowTimeMin{5}, ShowTimeMax{15};

 protected:
    void OnCreated() override { Hide(); }
    void OnLateUpdate() override;

    void Activate();
    virtual void UpdatePivot() = 0;
    virtual Seconds CalculateShowTime() const = 0;

    CancellationToken ExternalToken;

 private:
    Task<> HideInTime(CancellationToken token, int activation);

    NotCopied<Period> m_shown;
    int m_activations = 0;
    NextPress m_nextPress;
};

/// The popup that explains what the player has tapped. A scene has one; a new hint replaces the old.
class UIHintRich final : public UIHintAbstract {
 public:
    void SetData(const RichHintData& data);
    void Show() override;
    void SetDataAndShow(const RichHintData& data);
    void SetDescriptionAndShow(std::string text) { SetDataAndShow({.DescriptionText = std::move(text)}); }
    void SetDescriptionAndShow(StringId textId) { SetDescriptionAndShow(Localized(textId)); }

    const std::string& TitleText() const { return m_titleLabel->GetText(); }
    const std::string& SubtitleText() const { return m_subtitleLabel->GetText(); }
    const std::string& DescriptionText() const { return m_descriptionLabel->GetText(); }

    void DataParts(DataFields& data);

 private:
    struct HeaderColors {
        Color Background, Subtitle;

        void DataParts(DataFields& data);
    };

    void SetRarity(std::optional<RarityEnum> rarity, bool showNeutralRarity);
    void RecalculateLayout();
    float DescriptionWidth() const;
    void UpdatePivot() override;
    Seconds CalculateShowTime() const override;

    Part<TextLabel> m_titleLabel{this, "Title"}, m_subtitleLabel{this, "Subtitle"};
    Part<TextLabel> m_descriptionLabel{this, "Description"};
    Part<Image> m_headerImage{this, "Header"};
    Part<ManualVerticalLayoutGroup> m_contentLayout{this, "Content"}, m_headerLayout{this, "Header"};

    int m_manualLayoutTopPaddingWithHeader = 0, m_manualLayoutTopPaddingWithoutHeader = 25;
    int m_manualLayoutBottomPaddingWithDescription = 25, m_manualLayoutBottomPaddingWithoutDescription = 0;
    float m_maxContentWidth = 750;
    int m_contentSpacingWithHeader = 25, m_contentSpacingWithoutHeader = 5;
    int m_headerLayoutBottomPaddingWithHeader = 12;
    HeaderColors m_neutralRarityColorsPair, m_defaultRarityColorsPair;
    Map<RarityEnum, HeaderColors> m_rarityColorsPairs;
};

class RichHintUIService {
 public:
    explicit RichHintUIService(std::shared_ptr<UIHintRich> hint) : m_uiHintRich(std::move(hint)) {}

    void ShowHint(const RichHintData& richHintData) const { m_uiHintRich->SetDataAndShow(richHintData); }
    void HideHint() const { m_uiHintRich->Hide(); }

 private:
    const std::shared_ptr<UIHintRich> m_uiHintRich;
};

namespace RichHintInstaller {

void UseRichHint(Container& container, Transform& rootTransform);

}  // namespace RichHintInstaller

}  // namespace zarn
