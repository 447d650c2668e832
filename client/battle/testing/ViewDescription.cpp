#include "client/battle/testing/ViewDescription.h"

#include "client/battle/entities/looks/AbstractFlashTemplateSettings.h"
#include "platform/animation/Animation.h"
#include "platform/render/Figure.h"

namespace zarn::view {

namespace {

void ForEachPart(const SceneObject& part, const std::string& path, const auto& action) {
    action(part, path);
    for (int i = 0; i < part.GetTransform().ChildCount(); ++i) {
        const SceneObject& child = part.GetTransform().Child(i).Object();
        if (!child.GetComponent<AbstractFlashTemplateSettings>())
            ForEachPart(child, fmt::format("{}/{}", path, child.Name), action);
    }
}

std::string ToText(const Matrix& place) {
    constexpr float kSteps = 50;
    if (glm::length(place[0]) < 1 / kSteps) return "hidden";
    std::string text;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 3; ++row)
            text += fmt::format("{} ", std::lround(place[column][row] * kSteps) / kSteps);
    }
    return text;
}

}  // namespace

ViewDescription DescribeParts(const SceneObject& view) {
    ViewDescription description;
    ForEachPart(view, "", [&](const SceneObject& part, const std::string& path) {
        description[path] = part.IsActive() ? "shown" : "hidden";
        if (!part.IsActive()) return;
        int number = 0;
        for (const Component* component : part.GetComponents<Component>())
            description[fmt::format("{} {} {}", path, ++number, component->ShortTypeName())] =
                component->IsEnabled() ? "on" : "off";
    });
    return description;
}

ViewDescription DescribePose(const SceneObject& view) {
    ViewDescription description;
    ForEachPart(view, "", [&](const SceneObject& part, const std::string& path) {
        const auto* const figure = part.GetComponent<Figure>();
        // One that turns by itself, such as the star above a hero, goes on in the pool.
        if (!figure || !part.GetTransform().Parent() ||
            part.GetTransform().Parent()->Object().GetComponent<Animation>() !=
                view.GetComponent<Animation>())
            return;
        const Figure::Places places = figure->JointsInWorld();
        for (std::size_t i = 0; i < places.size(); ++i)
            description[path + " " + figure->GetBuild().Joints[i].Name] = ToText(places[i]);
    });
    return description;
}

std::string PoseOf(const SceneObject& view) {
    const auto* const animation = view.GetComponent<Animation>();
    const auto strength = [](const AnimationState& state) {
        return std::pair(state.Weight > 0.5f ? state.Layer : -1, state.Weight);
    };
    const AnimationState* strongest = nullptr;
    for (const auto& state :
         animation ? animation->States() : std::vector<std::shared_ptr<AnimationState>>()) {
        if (state->IsPlaying() && (!strongest || strength(*state) > strength(*strongest)))
            strongest = state.get();
    }
    return !strongest ? "still" : strongest->Name.contains("Idle") ? "Idle" : strongest->Name;
}

}  // namespace zarn::view
