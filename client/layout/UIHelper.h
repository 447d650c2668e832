#pragma once
#include <functional>
#include <type_traits>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace zarn::UIHelper {

/// Puts both anchors and the pivot at one point.
void Hang(RectTransform& rect, Vector2 anchor, Vector2 anchoredPosition);
/// The rectangle stays where it is.
void SetPivotWithCurrentPosition(RectTransform& rect, Vector2 pivot);

// The middles of two edges and of the whole, in the world.
Vector2 GetRectTransformLeft(const RectTransform& rect);
Vector2 GetRectTransformRight(const RectTransform& rect);
Vector2 GetRectTransformCenter(const RectTransform& rect);

/// Keeps a header at the left edge of a viewport that scrolls sideways, as long as its parent has room.
void ClampHorizontalPositionWithinParentAndViewport(RectTransform& rect, const RectTransform& parent,
                                                    const RectTransform& viewport);

/// Shows `count` items below `root` and gives them. They are taken from the pool, which grows by copies of
/// the template; the rest of it is switched off. The pool may outlive the view with its items.
template <class T>
std::vector<T*> UpdateList(int count, const SceneObject& itemTemplate, std::vector<Live<T>>& itemsPool,
                           Transform& root,
                           const std::type_identity_t<std::function<void(int, T&)>>& forEach = nullptr) {
    if (!itemTemplate.GetComponent<T>()) {
        throw InvalidOperationException("The template '" + itemTemplate.Name +
                                        "' lacks the required component");
    }
    std::erase_if(itemsPool, [](const Live<T>& item) { return !item; });
    std::vector<T*> items;
    for (int i = 0; i < count; ++i) {
        if (i == std::ssize(itemsPool)) {
            itemsPool.push_back(SceneObject::Copy(itemTemplate, {.Parent = &root}).GetComponent<T>());
        }
        T& item = *itemsPool[i];
        item.Object().SetActive(true);
        items.push_back(&item);
        if (forEach) forEach(i, item);
    }
    for (std::size_t i = items.size(); i < itemsPool.size(); ++i) itemsPool[i]->Object().SetActive(false);
    return items;
}

}  // namespace zarn::UIHelper
