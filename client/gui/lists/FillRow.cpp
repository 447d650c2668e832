/*
 * Queues the row's layout for the end of the frame and resets the fades above it, skipping
 * whichever is absent.
 */
#include "client/gui/lists/FillRow.h"

#include "client/gui/lists/ScrollFading.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/FindNearest.h"

namespace zarn {

void detail::ArrangeChangedRow(const Transform& row) {
    if (auto* layout = LayoutOf(row.Object())) layout->MarkToRecalculateAtTheEndOfFrame();
    if (auto* fading = FindAbove<UIAbstractScrollFadingHandler>(row)) fading->ResetFadeAlpha();
}

}  // namespace zarn
