/*
 * Finds what a player could press on the canvas and measures whether a finger would hit it.
 * AllPressable lists the candidates, covered or not. The hit tests go through ReachedAt, which
 * follows a press from the topmost object up through its parents. HasRoomFor builds on them and
 * needs the whole list, to tell an end at a neighbour from a free one.
 */
#include "client/gui/testing/Pressable.h"

#include <map>

#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn {
namespace {

std::string PathOf(const SceneObject& object) {
    std::string path = object.Name;
    for (const Transform* above = object.GetTransform().Parent();
         above && above != &UI::Canvas().GetTransform(); above = above->Parent())
        path = above->Object().Name + "/" + path;
    return path;
}

/// What a press reaches there, from the top to whatever takes it.
std::vector<const SceneObject*> ReachedAt(Vector2 point) {
    std::vector<const SceneObject*> reached;
    for (const SceneObject* hit = TopmostAt(point); hit;) {
        reached.push_back(hit);
        const Transform* const above = hit->GetTransform().Parent();
        // The climb ends with the first object that has a PointerDownHandler, which is still
        // included. So an element is reached through a plain child that lies on it.
        hit = hit->GetComponent<PointerDownHandler>() || !above ? nullptr : &above->Object();
    }
    return reached;
}

bool IsIn(const SceneObject& list, const Pressable& one) {
    return one.Object->GetTransform().IsChildOf(list.GetTransform());
}

// Tries half a thumb to each side of the middle first. Failing that, it walks outwards in steps of
// 2 and adds up both sides, so an element that is off centre may still pass. With a thumb of 60,
// one that ends freely 20 from its middle on both sides gets at most 44 and fails. A neighbour at
// one of these ends makes that side count as 60, and it passes.
bool HasRoomAlong(Vector2 direction, float thumb, const Pressable& one, const std::vector<Pressable>& all) {
    const auto* const list = FindAbove<RectMask>(one.Object->GetTransform());
    const RectTransform& whole = list ? RectOf(*list) : RectOf(UI::Canvas().Object());
    const Vector2 middle = Canvas::ScreenToLocal(whole, one.Middle());
    const auto pointAt = [&](float way) { return Canvas::LocalToScreen(whole, middle + direction * way); };
    if (one.IsHitAt(pointAt(-thumb / 2)) && one.IsHitAt(pointAt(thumb / 2))) return true;

    float width = 0;
    for (const float sign : {-1.0f, 1.0f}) {
        float reach = 0;
        while (width + reach < thumb && one.IsHitAt(pointAt(sign * reach))) reach += 2;
        const bool isBounded =
            !whole.LocalRect().Contains(middle + direction * (sign * reach)) ||
            std::ranges::any_of(ReachedAt(pointAt(sign * reach)), [&](const SceneObject* hit) {
                return (hit->GetComponent<ScrollView>() && !IsIn(*hit, one)) ||
                       (hit != one.Object && std::ranges::count(all, hit, &Pressable::Object) > 0);
            });
        width += isBounded ? thumb : reach;
    }
    return width >= thumb;
}

}  // namespace

Vector2 Pressable::Middle() const {
    return Canvas::LocalToScreen(RectOf(*Object), RectOf(*Object).LocalRect().Center());
}

bool Pressable::IsHitAt(Vector2 point) const { return std::ranges::count(ReachedAt(point), Object) > 0; }

bool HasRoomFor(float thumb, const Pressable& one, const std::vector<Pressable>& all) {
    return HasRoomAlong({1, 0}, thumb, one, all) && HasRoomAlong({0, 1}, thumb, one, all);
}

bool IsHeld(const SceneObject& object) {
    // Objects without a UIButton have no such state and count as held.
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
        // Counted under the plain path, so a third one gets " #3" and not a suffix on a suffix.
        if (const int count = ++counts[name]; count > 1) name += fmt::format(" #{}", count);
        found.push_back({std::move(name), &object});
    });
    return found;
}

const Pressable* AnyReachable(std::vector<Pressable>& all, std::mt19937& chance) {
    // Reorders the caller's list, and the result points into it, so it lasts until the list
    // changes. The shuffle makes the first reachable one a random choice.
    std::ranges::shuffle(all, chance);
    const auto found = std::ranges::find_if(all, &Pressable::IsReachable);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace zarn
