/*
 * Finds or makes the objects behind the parts that a view names. Parts register with their view
 * while they are constructed, so FindParts can go through them once the view is attached or a part
 * is first read, and then lays out what it had to make. A part knows its view by the distance
 * between the two addresses, which is the same in a copy; it therefore has to be a member of the
 * view itself.
 */
#include "platform/ui/View.h"

#include <algorithm>

#include "platform/scene/DataFields.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/Look.h"

namespace zarn {
namespace {

constexpr float kLongestColumn = 900;

}  // namespace

void View::FindParts() {
    std::vector<RectTransform*> made;
    for (detail::PartBase* part : m_parts) {
        if (part->m_isFound) continue;
        // Marked before the search, so a part is looked for and made once, however often FindParts
        // runs.
        part->m_isFound = true;
        if (part->Resolve() || !part->IsNeeded()) continue;
        if (DataFields::Described == &Object())
            throw FormatException(
                fmt::format("The template has no '{}' for its {}", part->m_name, ShortTypeName()));
        SceneObject& object = SceneObject::Create(part->m_name, &GetTransform());
        part->Make(object);
        if (auto* rect = dynamic_cast<RectTransform*>(&object.GetTransform())) made.push_back(rect);
    }
    if (!made.empty()) Arrange(made);
}

void View::Arrange(const std::vector<RectTransform*>& made) {
    Vector2 corner{0}, whole{0};
    float columnWidth = 0;
    for (RectTransform* rect : made) {
        const Vector2 size = rect->Size();
        // With 850 of the 900 used, a part 60 high starts a new column; one higher than 900 stays
        // if it is the first in its column.
        if (corner.y > 0 && corner.y + size.y > kLongestColumn) {
            corner = {corner.x + columnWidth + look::kGap, 0};
            columnWidth = 0;
        }
        rect->SetAnchors({0, 1});
        rect->SetPivot({0, 1});
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition({corner.x, -corner.y});
        whole = glm::max(whole, corner + size);
        columnWidth = std::max(columnWidth, size.x);
        corner.y += size.y + look::kGap;
    }
    if (auto* own = dynamic_cast<RectTransform*>(&GetTransform())) own->SetSize(glm::max(own->Size(), whole));
}

namespace detail {

PartBase::PartBase(View* view, const char* name)
    : m_name(name), m_placeInView(reinterpret_cast<char*>(this) - reinterpret_cast<char*>(view)) {
    view->m_parts.push_back(this);
}

// The mark m_isFound is not taken over, so the copied part searches in its own tree.
PartBase::PartBase(const PartBase& other) : m_name(other.m_name), m_placeInView(other.m_placeInView) {
    GetView().m_parts.push_back(this);
}

View& PartBase::GetView() const {
    const char* view = reinterpret_cast<const char*>(this) - m_placeInView;
    return *const_cast<View*>(reinterpret_cast<const View*>(view));
}

bool PartBase::Search(const std::function<bool(SceneObject&)>& take) const {
    return FindNearest(GetView().GetTransform(),
                       [&](SceneObject& object) { return object.Name == m_name && take(object); }) != nullptr;
}

}  // namespace detail
}  // namespace zarn
