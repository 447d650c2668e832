#pragma once

namespace zarn::view {

/// Why the battlefield refuses something. The numbers are those of the texts in content/texts/English.json.
enum class Refusal : int {
    GroundIsUnexplored = 5290,
    TooNearToGoldMine,
    GroundIsTaken,
    MustStandAtShore,
    GroundIsUnfit,
    SomethingIsInTheWay,
    OutsideMarkedPlace,
    PlaceIsOutOfView,
    NobodySeesThisPlace = 5300,
    EnemyWardsOffScrolls,
    HeroIsLost = 5307,
    NobodyToRevive,
    TargetCannotBeHit,
    AnotherHeroGetsThisPlace = 5321,
};

}  // namespace zarn::view
