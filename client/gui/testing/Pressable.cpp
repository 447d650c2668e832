#include "client/gui/testing/Pressable.h"

#include <map>

#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"

namespace zarn {
namespace {

std::string PathOf(const SceneObject& object) {
    std::string path = object.Name;
    for (const Transform* above = object.GetTransform().Parent();
         above && above != &UI::Canvas().GetTransform(); above = above->Parent())
        path = above->Object().Name + "/" + path;
    return path;
}

}  // namespace

Vector2 Pressable::Middle() const {
    return Canvas::LocalToScreen(RectOf(*Object), RectOf(*Object).LocalRect().Center());
}

bool Pressable::IsHitAt(Vector2 point) const {
    for (const SceneObject* hit = TopmostAt(point); hit;) {
        if (hit == Object) return true;
        const Transform* const above = hit->GetTransform().Parent();
        if (hit->GetComponent<PointerDownHandler>() || !above) return false;
        hit = &above->Object();
    }
    return false;
}

bool IsHeld(const SceneObject& object) {
    const auto* const button = object.GetComponent<UIButton>();
    return !button || (button->IsPointerPress() && button->IsPointerOverlap());
}

std::vector<Pressable> AllPressable() {
    std::vector<Pressable> found;
    if (!UI::Instance()) return found;
    std::map<std::string, int> counts;
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
        const auto* const button = object.GetComponent<UIButton>();
        if (!(button && button->Interactive()) && !object.GetComponent<PointerClickHandler>()) return;
        std::string name = PathOf(object);
        if (const int count = ++counts[name]; count > 1) name += fmt::format(" #{}", count);
        found.push_back({std::move(name), &object});
    });
    return found;
}

const Pressable* AnyReachable(std::vector<Pressable>& all, std::mt19937& chance) {
    std::ranges::shuffle(all, chance);
    const auto found = std::ranges::find_if(all, &Pressable::IsReachable);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace zarn
