#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// How a walking unit slips around another and strafes to the side. Places are in logic units, angles in
/// degrees.
struct SlipInfo : IObject {
    RECORD_CLASS(SlipInfo)

    // How far the unit is from its straight way
    int SlipDx{};
    int SlipDy{};
    int SlipDo{};  // in its angle
    int StrafeDx{};
    int StrafeDy{};

    // The slip: along a tangent, an arc around the other unit, and a second tangent
    int XFrom{};
    int YFrom{};
    int XTo{};
    int YTo{};
    int ClosestX{};  // the other unit
    int ClosestY{};
    int ClosestRadius{};  // the sizes of both; 0 for a way straight back
    int XTangent1{};
    int YTangent1{};
    int AngleTangent1{};  // as seen from the other unit
    int StepTangent1{};   // where the tangent ends, in hundredths of a tick
    int Orient1{};
    int XTangent2{};
    int YTangent2{};
    int AngleTangent2{};
    int StepTangent2{};  // where the arc ends
    int Orient2{};
    int StepCur{};
    int StepCount{};  // 0 when it does not slip

    // The strafe
    int StrafeAngle{};
    int StrafeLen{};
    int StrafeMax{};
    int StrafeStep{};  // change of StrafeLen per tick

    int TotalDx() const { return SlipDx + StrafeDx; }
    int TotalDy() const { return SlipDy + StrafeDy; }
    /// Ends the slip, and leaves the strafe.
    void clearOnlyRegular();
    void clear();
};

}  // namespace zarn::inline battle
