/*
 * Works out where the joints of a figure stand and draws its mesh by them. A joint's place is kept
 * in m_places until ObjectOf makes a scene object for it; from then on that object's transform
 * counts, so PlaceOf, SetPlace and JointsInWorld ask for the object first. Parents come before
 * their children in the list, so one pass forwards finds the parent's matrix ready. SetBuild gives
 * both lists one entry for each joint.
 */
#include "platform/render/Figure.h"

#include "platform/render/DrawList.h"

namespace zarn {

Bounds Figure::Build::Box() const {
    std::vector<Matrix> places;
    places.reserve(Joints.size());
    for (const Joint& joint : Joints)
        places.push_back((joint.Parent < 0 ? Matrix(1) : places[joint.Parent]) * joint.Rest.ToMatrix());
    return Bounds::Around(VerticesAt(places));
}

std::vector<Vector3> Figure::Build::VerticesAt(std::span<const Matrix> places) const {
    std::vector<Vector3> points;
    points.reserve(Shape->Vertices.size());
    for (std::size_t i = 0; i < Shape->Vertices.size(); ++i)
        points.emplace_back(places[Shape->Joints[i]] * Vector4(Shape->Vertices[i], 1));
    return points;
}

void Figure::SetBuild(std::shared_ptr<const Build> build) {
    m_build = std::move(build);
    m_places.clear();
    for (const Joint& joint : m_build->Joints) m_places.push_back(joint.Rest);
    m_objects.assign(m_places.size(), {});
}

int Figure::Build::FindJoint(std::string_view path) const {
    int joint = -1;
    while (!path.empty()) {
        const std::string_view name = path.substr(0, path.find('/'));
        // "Body/Arm" loses 5 characters, then 3: the last name has no slash after it, and cutting
        // more than is left is undefined.
        path.remove_prefix(std::min(name.size() + 1, path.size()));
        // The parent must fit as well, so equal names in different branches stay apart.
        const auto found = std::ranges::find_if(
            Joints, [&](const Figure::Joint& one) { return one.Parent == joint && one.Name == name; });
        if (found == Joints.end()) return -1;
        joint = static_cast<int>(found - Joints.begin());
    }
    return joint;
}

const LocalPlace& Figure::PlaceOf(int joint) const {
    const SceneObject* const object = m_objects[joint].Get();
    return object ? object->GetTransform().Local() : m_places[joint];
}

void Figure::SetPlace(int joint, const LocalPlace& place) {
    const SceneObject* const object = m_objects[joint].Get();
    object ? object->GetTransform().SetLocal(place) : void(m_places[joint] = place);
}

// Works from the top down: asking for an arm first makes the body above it. The calls end because
// a parent's number is lower than its child's.
SceneObject& Figure::ObjectOf(int joint) {
    if (SceneObject* const known = m_objects[joint].Get()) return *known;
    const int parent = m_build->Joints[joint].Parent;
    SceneObject& object = SceneObject::Create(
        m_build->Joints[joint].Name, parent < 0 ? &GetTransform() : &ObjectOf(parent).GetTransform());
    object.Layer = Object().Layer;
    // Takes over the place that the joint had, so it does not jump when the object takes charge.
    object.GetTransform().SetLocal(m_places[joint]);
    m_objects[joint] = &object;
    return object;
}

SceneObject* Figure::FindPart(std::string_view name) {
    const auto found = std::ranges::find(m_build->Joints, name, &Joint::Name);
    return found == m_build->Joints.end() ? nullptr
                                          : &ObjectOf(static_cast<int>(found - m_build->Joints.begin()));
}

Figure::Places Figure::JointsInWorld() const {
    const Matrix& own = GetTransform().WorldMatrix();
    Places places;
    for (std::size_t joint = 0; joint < m_places.size(); ++joint) {
        const int parent = m_build->Joints[joint].Parent;
        if (const SceneObject* const object = m_objects[joint].Get()) {
            // Zeros draw the joint's vertices together into one point. Joints below without
            // objects are multiplied by them and vanish too.
            places.push_back(object->IsActive() ? object->GetTransform().WorldMatrix() : Matrix(0));
        } else {
            places.push_back((parent < 0 ? own : places[parent]) * m_places[joint].ToMatrix());
        }
    }
    return places;
}

Bounds Figure::WorldBounds() const { return m_build->Reach.Transformed(GetTransform().WorldMatrix()); }

void Figure::Draw(const Camera&, DrawList& list) {
    if (!m_build->Shape || m_build->Shape->Triangles.empty()) return;
    const Places places = JointsInWorld();
    list.AddMesh(*this, m_build->Shape, {places.data(), places.size()});
}

// The copied references still mean the original's objects; without this the copy would be moved by
// them.
void Figure::OnCopied(const CopyMap& copies) {
    for (Live<SceneObject>& object : m_objects) copies.Redirect(object);
}

}  // namespace zarn
