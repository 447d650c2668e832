#pragma once
#include "client/data/talents/MilestonesRepository.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/gui/widgets/Panels.h"
#include "client/meta/talents/tree/TalentsTracks.h"
#include "platform/motion/Sequence.h"
#include "platform/ui/graphics/Graphic.h"

// The columns of the tree: a milestone, or up to three cells one above the other.

namespace zarn {
enum class SoundEventType : int;
}  // namespace zarn

namespace zarn::talents {

void PlayLoop(SoundEventType sound, Seconds duration, CancellationToken token);

/// Draws the lines that leave a cell or a milestone, which stands in its middle.
class TalentsTracksView final : public Graphic {
 public:
    static constexpr Seconds kFillTime{0.6};

    void SetTracks(TalentsTracks tracks);
    /// Lets the glow run along the line from where it comes; until then that line does not glow.
    Ref<Tween> FillTrack(TalentsTracksCornerType corner);

    void Draw(Painter& painter) override;
    void DataParts(DataFields& data);

 private:
    using Path = std::vector<Vector2>;
    Path PathOf(const TalentsTrackData& track) const;

    float m_columnWidth = 260, m_rowHeight = 230, m_radius = 76, m_width = 12;
    zarn::Color m_background, m_rim;
    Map<FactionEnum, zarn::Color> m_glows;
    TalentsTracks m_tracks;
    Map<TalentsTracksCornerType, float> m_fills;  // how much of it glows, where it is not all
};

/// A cell as the tree shows it. It may lag behind what the player has, until an animation has told of that.
struct TalentsTreeItemElementData {
    std::shared_ptr<const ElementData> Element;
    RarityEnum Rarity{};
    std::shared_ptr<const Sprite> Icon;
    FactionEnum Faction{};
    ElementState State{};
    TalentsTracks Tracks;

    int Id() const { return Element->Element->Id; }
};

class TalentsTreeTalentView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Plate"};
    Part<TalentsTracksView> Tracks{this, "Tracks"};

    void Init(const TalentsTreeItemElementData& cell);
    /// The flash of a cell that has just been researched, or become available.
    void PlayFlash() const;
    void DataParts(DataFields& data);

 private:
    Part<SwitchableImage> m_buttonImage{this, "Plate"};  // one look for each state
    Part<Image> m_frame{this, "Frame"}, m_icon{this, "Icon"}, m_glow{this, "Glow"};
    Part<SceneObject> m_idle{this, "Ready"}, m_lock{this, "Lock"}, m_flash{this, "Flash"};
    Part<CommonTutorialSlotView> m_tutorialSlotView{this, "Slot"};
    Map<RarityEnum, Color> m_frameColors;
    Map<FactionEnum, Color> m_glowColors;
    Color m_lockedIcon{1, 1, 1, 0.35f};
};

/// A milestone as the tree shows it.
struct TalentsTreeItemModelMilestone {
    std::shared_ptr<const MilestoneData> Milestone;
    std::shared_ptr<const Sprite> League;
    int StarsCount = 0;  // the number of the division
    bool IsOpenToLight = false, IsOpenToDark = false;
    TalentsTracks Tracks;
};

class TalentsTreeMilestoneColumnView final : public UIElement {
 public:
    /// The halves of the two factions.
    Part<UIButton> LightLockedButton{this, "Light"}, DarkLockedButton{this, "Dark"};
    Part<TalentsTracksView> Tracks{this, "Tracks"};

    void Init(const TalentsTreeItemModelMilestone& model);
    /// The milestone closes, and opens as the sequence plays.
    Ref<Sequence> InitMilestoneWithOpenSequence(const TalentsTreeItemModelMilestone& model,
                                                CancellationToken token);

 private:
    struct Half {
        Part<Image> Track, Glow;
        Part<SceneObject> Lock, Flash;
    };
    void ShowOpen(bool light, bool dark);
    void Open(Sequence& sequence, const Half& half, bool isLoud, CancellationToken token);

    Half m_light{{this, "LightTrack"}, {this, "LightGlow"}, {this, "LightLock"}, {this, "LightFlash"}};
    Half m_dark{{this, "DarkTrack"}, {this, "DarkGlow"}, {this, "DarkLock"}, {this, "DarkFlash"}};
    Part<Image> m_league{this, "League"};
    Part<SceneObject> m_glow{this, "BothGlow"};
    Part<CommonTutorialSlotView> m_lightSlot{this, "LightSlot"}, m_darkSlot{this, "DarkSlot"};
};

}  // namespace zarn::talents
