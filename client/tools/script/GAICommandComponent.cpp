#include "client/tools/script/GAICommandComponent.h"

#include "client/tools/script/GAIEditorHelper.h"
#include "shared/script/commands/view/ScreenCommands.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::tools {
namespace {

constexpr std::string_view kCommandsBegin = "com.holmvik.zarn.entities.gai.gaicomm.GAICommand";
constexpr Color kAnalystsColor{0.6f, 0.8f, 0.2f};
constexpr int kFirstSide = 1;
constexpr int kTowardsCamera = 270;  // degrees
constexpr int kUnitsOfCell = 100;

/// Narrow fields keep the low bits.
void SetNumber(GAICommand& command, std::string_view name, int value) {
    const Row& row = *FindField(command, name);
    std::memcpy(PlaceOf(command, row), &value, row.Type->Size);
}

void SetNumbers(GAICommand& command, std::initializer_list<std::pair<std::string_view, int>> numbers) {
    for (const auto& [name, value] : numbers) SetNumber(command, name, value);
}

}  // namespace

std::string GAICommandComponent::ContentFmt() const {
    if (Kind == &UnknownCommandKind()) return fmt::format("Not found: {}", Command->recordType().Name);
    return SummaryOf(*Kind, *Command);
}

Color GAICommandComponent::MainColor() const {
    switch (Kind->ColoredBy) {
        case Owner::Side:
            return GAIEditorHelper::GetMainColor(Command->SideId);
        case Owner::Base: {
            const std::optional<int> base = NumberOf(*Command, "Base");
            return GAIEditorHelper::GetMainColor(Command->SideId,
                                                 base ? *base : NumberOf(*Command, "BaseFrom").value());
        }
        case Owner::Analysts:
            return kAnalystsColor;
        case Owner::None:
            break;
    }
    return {};
}

std::optional<RectI> GAICommandComponent::Place() const {
    const std::optional<int> x = NumberOf(*Command, "X"), y = NumberOf(*Command, "Y");
    if (!Kind->IsOnMap || !x || !y) return std::nullopt;
    const int unit = Kind->Place == Placement::Units ? kUnitsOfCell : 1;
    const Point2I cell{*x / unit, *y / unit};
    const Point2I size{NumberOf(*Command, "W").value_or(1), NumberOf(*Command, "H").value_or(1)};
    return RectI{cell, cell + Point2I::Max(size, Point2I::One)};
}

Ref<GAICommand> InitiateDefault(const CommandKind& kind, Point2I centerCell) {
    const auto [x, y] = centerCell;
    const RecordType* const type = RecordType::FindByName(fmt::format("{}{}", kCommandsBegin, kind.Class));
    const auto command = boost::static_pointer_cast<GAICommand>(type->Create());
    command->SideId = kFirstSide;
    switch (kind.Place) {
        case Placement::Nowhere:
            break;
        case Placement::Building:
            SetNumber(*command, "Angle", kTowardsCamera);
            [[fallthrough]];
        case Placement::Cell:
            SetNumbers(*command, {{"X", x}, {"Y", y}});
            break;
        case Placement::Area:
            SetNumbers(*command, {{"X", x}, {"Y", y}, {"W", 1}, {"H", 1}});
            break;
        case Placement::Way:
            SetNumbers(*command, {{"X", x - 1}, {"Y", y}, {"W", 1}, {"H", 1}, {"Dx", x + 1}, {"Dy", y}});
            break;
        case Placement::Units:
            SetNumbers(*command, {{"X", x * kUnitsOfCell}, {"Y", y * kUnitsOfCell}});
            break;
        case Placement::SideTo:
            SetNumber(*command, "SideTo", kFirstSide);
            break;
        case Placement::Switcher:
            static_cast<GAICommandUISwitcher&>(*command).UISwitcher = New<BattleUISwitcher>();
            break;
    }
    return command;
}

}  // namespace zarn::tools
