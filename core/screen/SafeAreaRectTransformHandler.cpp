#include "core/screen/SafeAreaRectTransformHandler.h"

#include "core/screen/ScreenUtils.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

void SafeAreaRectTransformHandler::OnUpdate() {
    const ScreenOrientation orientation = Screen::Current().Orientation;
    if (orientation == m_prevScreenOrientation || m_gamePaused) return;
    m_prevScreenOrientation = orientation;
    Recalculate();
    OnSafeAreaRecalculated.RaiseGuarded("A handler of the safe area failed");
}

void SafeAreaRectTransformHandler::Recalculate() {
    RecalculateAllSafeAreas();
    for (const Live<IManualLayout>& layout : ManualLayoutsToRecalculate) layout->Recalculate();
}

void SafeAreaRectTransformHandler::RecalculateAllSafeAreas() {
    for (const SafeAreaRectTransforms& group : ResizingRectTransforms) {
        for (const Live<SceneObject>& object : group.RectTransforms)
            RecalculateSafeArea(RectOf(*object), group);
    }
}

void SafeAreaRectTransformHandler::RecalculateSafeArea(RectTransform& rect,
                                                       const SafeAreaRectTransforms& group) {
    const bool usesLeft = ConsidersSettings && m_sides && m_sides->DrawInterfaceLeft();
    const bool usesRight = ConsidersSettings && m_sides && m_sides->DrawInterfaceRight();
    const SideToRecalculate side = group.SideToRecalculate;
    const int left = usesLeft || side == SideToRecalculate::Right ? 0 : SafeAreaUtils::GetLeftPadding();
    const int right = usesRight || side == SideToRecalculate::Left ? 0 : SafeAreaUtils::GetRightPadding();
    const float bottom = static_cast<float>(SafeAreaUtils::GetBottomPadding());
    const float fromLeft = static_cast<float>(group.Padding + left);
    const float fromRight = static_cast<float>(group.Padding + right);

    rect.SetOffsets({fromLeft, RecalculatesBottomPadding ? bottom : rect.OffsetMin().y},
                    {-fromRight, rect.OffsetMax().y});
    for (const Live<SceneObject>& object : RectsForCustomBottomPadding) {
        RectTransform& custom = RectOf(*object);
        if (!RecalculatesBottomPadding) custom.SetOffsets({custom.OffsetMin().x, bottom}, custom.OffsetMax());
    }
    for (const Live<SceneObject>& object : IgnoredRects) {
        RectOf(*object).SetOffsets({-fromLeft, rect.OffsetMin().y}, {fromRight, rect.OffsetMax().y});
    }
}

void SafeAreaRectTransformHandler::OnCopied(const CopyMap& copies) {
    for (SafeAreaRectTransforms& group : ResizingRectTransforms) {
        for (Live<SceneObject>& object : group.RectTransforms) copies.Redirect(object);
    }
    for (Live<SceneObject>& object : IgnoredRects) copies.Redirect(object);
    for (Live<SceneObject>& object : RectsForCustomBottomPadding) copies.Redirect(object);
    for (Live<IManualLayout>& layout : ManualLayoutsToRecalculate) copies.Redirect(layout);
}

}  // namespace zarn
