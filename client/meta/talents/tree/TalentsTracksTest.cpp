#include "client/meta/talents/tree/TalentsTracks.h"

#include <gmock/gmock.h>

#include "client/data/talents/MilestonesRepository.h"

namespace zarn::talents {
namespace {

using enum ElementState;
using Corner = TalentsTracksCornerType;
using Connection = TalentsTracksConnectionType;
using testing::ElementsAre;

/// A part of the tree whose cells are added as `{id, row, column, those before it}`.
struct Part {
    explicit Part(int id) : Data(std::make_shared<MilestoneData>(New<Milestone>())) {
        Data->Milestone->Id = id;
        Data->AvailableByLightDivision = true;
    }
    ElementData& Add(int id, int row, int column, std::vector<const ElementData*> before = {},
                     ElementState state = Locked) {
        const auto element = New<MilestoneElement>();
        element->Id = id;
        element->Row = row;
        element->Column = column;
        element->Contrib = Array<int>(static_cast<int>(before.size()));
        const auto cell = std::make_shared<ElementData>(element);
        for (std::size_t i = 0; i < before.size(); ++i) {
            element->Contrib[static_cast<int>(i)] = before[i]->Element->Id;
            cell->ContributingElements.emplace_back(std::shared_ptr<void>(), before[i]);
        }
        cell->State = state;
        Data->Elements.push_back(cell);
        return *cell;
    }
    TalentsTracks Of(const ElementData& cell, const Part* next = nullptr) const {
        return TalentsTrackDataHelper::CalculateTracksForElement(cell, *Data,
                                                                 next ? next->Data.get() : nullptr);
    }

    const std::shared_ptr<MilestoneData> Data;
};

TalentsTrackData Track(Corner corner, Connection connection, int steps, bool isComposite) {
    return {connection, corner, steps, false, isComposite, FactionEnum::NONE};
}
TalentsTrackData Glow(TalentsTrackData track, FactionEnum faction = FactionEnum::LIGHT) {
    track.IsGlow = true;
    track.Faction = faction;
    return track;
}

TEST(TalentsTracksTest, ALineLeavesWhereItsNeighbourStands) {
    const struct {
        int Row, RowBefore, Steps;
        std::optional<TalentsTrackData> Back, On;
    } cases[] = {
        {1, 1, 1, Track(Corner::Left, Connection::Forward, 1, false), {}},
        {2, 2, 3, Track(Corner::Left, Connection::Forward, 3, false), {}},
        {1, 0, 1, Track(Corner::TopLeft, Connection::Forward, 1, false), {}},
        {0, 1, 1, Track(Corner::BottomLeft, Connection::Forward, 1, false), {}},
        {1, 0, 3, Track(Corner::TopLeft, Connection::Top, 2, true),
         Track(Corner::Right, Connection::Bottom, 3, true)},
        {1, 2, 2, Track(Corner::BottomLeft, Connection::Bottom, 2, true),
         Track(Corner::Right, Connection::Top, 2, true)},
        {2, 1, 2, Track(Corner::Left, Connection::Top, 2, true),
         Track(Corner::BottomRight, Connection::Bottom, 2, true)},
        {0, 1, 3, Track(Corner::Left, Connection::Bottom, 3, true),
         Track(Corner::TopRight, Connection::Top, 2, true)},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("from row {} to row {} over {}", one.RowBefore, one.Row, one.Steps));
        Part part(1);
        ElementData& before = part.Add(1, one.RowBefore, 1);
        const ElementData& cell = part.Add(2, one.Row, 1 + one.Steps, {&before});
        EXPECT_THAT(part.Of(cell), ElementsAre(*one.Back));
        EXPECT_EQ(part.Of(before), one.On ? TalentsTracks{*one.On} : TalentsTracks());
        before.State = Researched;
        EXPECT_THAT(part.Of(cell), ElementsAre(*one.Back, Glow(*one.Back)));
    }
}

TEST(TalentsTracksTest, OfTwoLinesAtOneCornerTheLongerIsDrawn) {
    Part part(1);
    const ElementData &near = part.Add(1, 1, 2), &far = part.Add(2, 1, 1, {}, Researched);
    const ElementData& cell = part.Add(3, 1, 3, {&near, &far});
    const auto line = Track(Corner::Left, Connection::Forward, 2, false);
    EXPECT_THAT(part.Of(cell), ElementsAre(line, Glow(line)));
}

TEST(TalentsTracksTest, AMilestoneIsJoinedToBothSides) {
    const struct {
        int RowBefore, Row;
        std::optional<TalentsTrackData> FromBefore, ToMilestone;
        std::vector<TalentsTrackData> OfMilestone;
    } cases[] = {
        {1,
         1,
         {},
         Track(Corner::Left, Connection::Forward, 1, false),
         {Track(Corner::Left, Connection::Forward, 1, false)}},
        {0,
         0,
         Track(Corner::BottomRight, Connection::Bottom, 2, true),
         Track(Corner::BottomLeft, Connection::Bottom, 2, true),
         {Track(Corner::Left, Connection::Top, 1, true), Track(Corner::Right, Connection::Top, 1, true)}},
        {2,
         2,
         Track(Corner::TopRight, Connection::Top, 2, true),
         Track(Corner::TopLeft, Connection::Top, 2, true),
         {Track(Corner::Left, Connection::Top, 1, true), Track(Corner::Right, Connection::Top, 1, true)}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("from row {} to row {}", one.RowBefore, one.Row));
        Part first(1), second(2);
        ElementData& last = first.Add(1, one.RowBefore, 1);
        ElementData& next = second.Add(2, one.Row, 0, {&last});
        EXPECT_EQ(first.Of(last, &second), one.FromBefore ? TalentsTracks{*one.FromBefore} : TalentsTracks());
        EXPECT_THAT(second.Of(next), ElementsAre(*one.ToMilestone));
        EXPECT_EQ(TalentsTrackDataHelper::CalculateTracksForMilestone(*second.Data, first.Data.get()),
                  one.OfMilestone);

        first.Data->AvailableByDarkDivision = true;  // both factions share its colour
        last.State = Researched;
        next.State = NotEnoughCurrency;
        EXPECT_THAT(second.Of(next), ElementsAre(*one.ToMilestone, Glow(*one.ToMilestone)));
        EXPECT_EQ(TalentsTrackDataHelper::CalculateTracksForMilestone(*second.Data, first.Data.get()).at(1),
                  Glow(one.OfMilestone[0], FactionEnum::NONE));
    }
}

}  // namespace
}  // namespace zarn::talents
