/*
 * Fills the two kinds of column in the tree, cells and milestones, from plain data, and draws and
 * animates the lines between them. Init shows the data at rest and hands its lines to the tracks
 * view, which draws a glowing line in full unless FillTrack has given its corner a smaller share.
 * Opening a milestone comes on top of that: its halves are first shown closed, then a sequence
 * opens them. So Init goes before the animations, as it drops the shares of earlier fills.
 */
#include "client/meta/talents/tree/TalentsTreeViews.h"

#include "client/data/tutorial/SlotNames.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::talents {
namespace {

using Corner = TalentsTracksCornerType;
using enum SoundEventType;

const TemplateClass<TalentsTracksView> kTalentsTracksView;
const TemplateClass<TalentsTreeTalentView> kTalentsTreeTalentView;
const TemplateClass<TalentsTreeMilestoneColumnView> kTalentsTreeMilestoneColumnView;

constexpr Seconds kMilestoneFillTime{1.5}, kMilestoneGlowTime{0.1};

bool IsLeft(Corner corner) {
    return corner == Corner::Left || corner == Corner::TopLeft || corner == Corner::BottomLeft;
}
/// How many rows up the line leads.
int RowsUp(Corner corner) {
    if (corner == Corner::Left || corner == Corner::Right) return 0;
    return corner == Corner::TopLeft || corner == Corner::TopRight ? 1 : -1;
}

// A circle at each point rounds the ends and closes the gap that two segments leave where the line
// bends. The path must have at least one point.
void DrawPath(Painter& painter, const std::vector<Vector2>& path, float width, const Color& color) {
    for (std::size_t i = 1; i < path.size(); ++i) {
        painter.DrawLine(path[i - 1], path[i], width, color);
        painter.FillCircle(path[i], width / 2, color);
    }
    painter.FillCircle(path.front(), width / 2, color);
}

/// The first part of the path; `share` is how much of its length that is.
std::vector<Vector2> BeginningOf(const std::vector<Vector2>& path, float share) {
    // Spends the wanted length segment by segment and cuts the one where it runs out. With
    // segments of 54, 230 and 54, a share of 0.5 is 169: the first takes 54, and the remaining 115
    // end half way along the second.
    float left = 0;
    for (std::size_t i = 1; i < path.size(); ++i) left += glm::distance(path[i - 1], path[i]);
    left *= share;
    std::vector<Vector2> beginning{path.front()};
    for (std::size_t i = 1; i < path.size() && left > 0; ++i) {
        const float length = glm::distance(path[i - 1], path[i]);
        beginning.push_back(glm::mix(path[i - 1], path[i], std::min(1.f, left / length)));
        left -= length;
    }
    return beginning;
}

}  // namespace

void PlayLoop(SoundEventType sound, Seconds duration, CancellationToken token) {
    if (const SoundSystemLocator* locator = SoundSystemLocator::Instance()) {
        locator->SoundSystem().RaiseLoopedEventForDuration(sound, static_cast<float>(duration.count()),
                                                           std::move(token));
    }
}

void TalentsTracksView::SetTracks(TalentsTracks tracks) {
    m_tracks = std::move(tracks);
    m_fills.Clear();
}

Ref<Tween> TalentsTracksView::FillTrack(Corner corner) {
    // Set here and not by the tween, so that the line is dark even while the tween still waits for
    // its start.
    m_fills.Set(corner, 0);
    const auto get = [corner](const TalentsTracksView& view) { return view.m_fills.GetOr(corner, 1); };
    const auto set = [corner](TalentsTracksView& view, float share) { view.m_fills.Set(corner, share); };
    return TweenValue(*this, get, set, 1.f, kFillTime, {.Ease = Ease::Linear});
}

/// From where the line comes. Columns meet half way between their cells, and a line bends there.
auto TalentsTracksView::PathOf(const TalentsTrackData& track) const -> Path {
    // With the default sizes `border` is 130 and `behind` is 184, which is one radius short of the
    // next cell's middle at 260. Three steps put the end of a straight line at 184 + 520 = 704;
    // lines that change rows ignore StepsCount.
    const float border = m_columnWidth / 2, behind = border + (border - m_radius);
    const float further = static_cast<float>(track.StepsCount - 1) * m_columnWidth;
    Path path{{m_radius, 0}};
    if (const int rows = RowsUp(track.CornerType)) {
        const float height = static_cast<float>(rows) * m_rowHeight;
        path.insert(path.end(), {{border, 0}, {border, height}});
        if (!track.PartOfCompositeTrack) path.emplace_back(behind, height);
    } else {
        path.emplace_back((track.PartOfCompositeTrack ? border : behind) + further, 0);
    }
    // Built as if it led to the right, then mirrored. Reversing it makes the far end the start, so
    // a fill runs from left to right here too.
    if (IsLeft(track.CornerType)) {
        for (Vector2& point : path) point.x = -point.x;
        std::ranges::reverse(path);
    }
    return path;
}

void TalentsTracksView::Draw(Painter& painter) {
    // All dark lines come before the first glow, or the rim of one line could cover the glow of
    // another that meets it.
    for (const bool isGlow : {false, true}) {
        for (const TalentsTrackData& track : m_tracks) {
            if (track.IsGlow != isGlow) continue;
            const Path path = PathOf(track);
            if (!isGlow) {
                DrawPath(painter, path, m_width + 6, m_rim);
                DrawPath(painter, path, m_width, m_background);
            } else if (const float share = m_fills.GetOr(track.CornerType, 1); share > 0) {
                // A share of 0 does not get here, since its lone starting point would still be
                // drawn as a dot.
                const Path lit = BeginningOf(path, share);
                const zarn::Color color = m_glows.GetOr(track.Faction, {});
                DrawPath(painter, lit, m_width, color);
                DrawPath(painter, lit, m_width / 3, Mix(color, zarn::Color(1, 1, 1), 0.7f));
            }
        }
    }
}

void TalentsTracksView::DataParts(DataFields& data) {
    data("ColumnWidth", m_columnWidth);
    data("RowHeight", m_rowHeight);
    data("Radius", m_radius);
    data("Width", m_width);
    data("Background", m_background);
    data("Rim", m_rim);
    data("Glows", m_glows);
    TakesHits = false;
}

void TalentsTreeTalentView::Init(const TalentsTreeItemElementData& cell) {
    const bool isLocked = cell.State == ElementState::Locked;
    m_flash->SetActive(false);
    m_icon->Sprite = cell.Icon;
    m_icon->Color = isLocked ? m_lockedIcon : Color();
    m_frame->Color = m_frameColors[cell.Rarity];
    m_glow->Color = m_glowColors[cell.Faction];
    m_glow->Object().SetActive(cell.State == ElementState::Researched);
    // The images of the plate have to stand in the order of the ElementState values.
    m_buttonImage->UpdateIndex(static_cast<int>(cell.State));
    m_lock->SetActive(isLocked);
    m_idle->SetActive(cell.State == ElementState::Available);
    m_tutorialSlotView->SetSlotName(fmt::format(SlotNames::TALENTS_ELEMENT_SLOT_NAME, cell.Id()));
    Tracks->SetTracks(cell.Tracks);
}

void TalentsTreeTalentView::PlayFlash() const {
    // Turned off first, since activating an object that is already active would not start the
    // flash again.
    m_flash->SetActive(false);
    m_flash->SetActive(true);
}

void TalentsTreeTalentView::DataParts(DataFields& data) {
    data("Frames", m_frameColors);
    data("Glows", m_glowColors);
    data("LockedIcon", m_lockedIcon);
}

void TalentsTreeMilestoneColumnView::Init(const TalentsTreeItemModelMilestone& model) {
    m_league->Sprite = model.League;
    const std::vector<SwitchableImage*> stars = PartsNamed<SwitchableImage>(*this, "Star");
    // The comparison serves as the index: a StarsCount of 2 gives 1, 1, 0 for three stars.
    for (int star = 0; star < std::ssize(stars); ++star) stars[star]->UpdateIndex(star < model.StarsCount);
    const auto nameSlot = [id = model.Milestone->Milestone->Id](CommonTutorialSlotView& slot, bool isOpen) {
        slot.SetSlotName(isOpen ? fmt::format(SlotNames::TALENTS_UNLOCKED_MILESTONE_SLOT_NAME, id)
                                : fmt::format(SlotNames::TALENTS_LOCKED_MILESTONE_SLOT_NAME, id));
    };
    nameSlot(*m_lightSlot, model.IsOpenToLight);
    nameSlot(*m_darkSlot, model.IsOpenToDark);
    ShowOpen(model.IsOpenToLight, model.IsOpenToDark);
    Tracks->SetTracks(model.Tracks);
}

void TalentsTreeMilestoneColumnView::ShowOpen(bool light, bool dark) {
    for (const auto& [half, isOpen] : {std::pair{&m_light, light}, {&m_dark, dark}}) {
        half->Flash->SetActive(false);
        half->Lock->SetActive(!isOpen);
        half->Glow->Color.A = half->Track->FillAmount = isOpen ? 1 : 0;
    }
    m_glow->SetActive(light && dark);
}

Ref<Sequence> TalentsTreeMilestoneColumnView::InitMilestoneWithOpenSequence(
    const TalentsTreeItemModelMilestone& model, CancellationToken token) {
    // Only the halves close; league, stars, slot names and lines stay as Init has set them.
    ShowOpen(false, false);
    const Ref<Sequence> opening = NewSequence({.Owner = &Object()});
    if (model.IsOpenToDark) Open(*opening, m_dark, true, token);
    // Both halves open at the same time, so only one is loud: the dark one if it opens, else the
    // light one.
    if (model.IsOpenToLight) Open(*opening, m_light, !model.IsOpenToDark, token);
    if (model.IsOpenToLight && model.IsOpenToDark) {
        opening->AppendInterval(kMilestoneGlowTime);
        opening->Append([this] { m_glow->SetActive(true); });
    }
    return opening;
}

// Steps have fixed times from the start of the sequence: the track fills until 1.5 seconds, then
// the flash comes and the glow fades in until 1.6, and the lock goes at 1.7. The actions keep a
// reference to `half`, so it has to be a member of the view and not a temporary.
void TalentsTreeMilestoneColumnView::Open(Sequence& sequence, const Half& half, bool isLoud,
                                          CancellationToken token) {
    const auto at = [&sequence](Seconds time, std::function<void()> action) {
        const Ref<Sequence> call = NewSequence();
        call->Append(std::move(action));
        sequence.Insert(time, call);
    };
    // An action and not a direct call, so that the sound starts when the sequence plays and not
    // while it is being built.
    at(Seconds(0), [isLoud, token] {
        if (isLoud) PlayLoop(UIMetaMilestoneTrackFill, kMilestoneFillTime, token);
    });
    sequence.Insert(Seconds(0), TweenValue(*half.Track, &Image::FillAmount, 1.f, kMilestoneFillTime,
                                           {.Ease = Ease::Linear}));
    at(kMilestoneFillTime, [&half, isLoud] {
        half.Flash->SetActive(true);
        if (isLoud) PlaySound(UIMetaMilestoneUnlocked);
    });
    sequence.Insert(kMilestoneFillTime, FadeTo(*half.Glow, 1, kMilestoneGlowTime));
    at(kMilestoneFillTime + 2 * kMilestoneGlowTime, [&half] { half.Lock->SetActive(false); });
}

}  // namespace zarn::talents
