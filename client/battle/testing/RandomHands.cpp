#include "client/battle/testing/RandomHands.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"
#include "client/gui/testing/Pressable.h"

namespace zarn::view {

std::string RandomHands::Act() {
    const int dice = Below(20);
    if (dice < 9) return PressSomething();
    if (dice == 9) return PressSomeKey();
    const Vector2 from = SomePoint();
    if (dice == 10) {
        m_client.Platform.Input.Scroll(from, {0, Below(2) * 2 - 1});
        return "wheel";
    }
    const Vector2 to = dice < 17 ? from : SomePoint();
    Drag(from, to);
    return fmt::format("({:.0f}, {:.0f}) to ({:.0f}, {:.0f})", from.x, from.y, to.x, to.y);
}

std::string RandomHands::PressSomething() {
    std::vector<Pressable> all = AllPressable();
    std::erase_if(all, [](const Pressable& one) { return one.Object->Name == "button_action"; });
    // What has just come up is the most interesting, such as the button that builds what was placed.
    std::vector<Pressable> fresh;
    std::ranges::copy_if(all, std::back_inserter(fresh),
                         [this](const Pressable& one) { return !m_known.contains(one.Name); });
    m_known.clear();
    for (const Pressable& one : all) m_known.insert(one.Name);

    const Pressable* target = Below(3) == 0 ? nullptr : AnyReachable(fresh, m_chance);
    if (!target) target = AnyReachable(all, m_chance);
    if (!target) return "nothing";
    Drag(target->Middle(), target->Middle());
    return target->Name;
}

std::string RandomHands::PressSomeKey() {
    constexpr std::array kKeys{Key::Escape, Key::Digit1, Key::Digit2, Key::Digit3};
    const Key key = kKeys[Below(std::ssize(kKeys))];
    m_client.Platform.Input.KeyDown(key);
    m_client.RunFrame();
    m_client.Platform.Input.KeyUp(key);
    return fmt::format("key {}", std::to_underlying(key));
}

Vector2 RandomHands::SomePoint() {
    std::vector<Vector2> places;
    const auto note = [&](const auto& entities) {
        for (const auto* entity : entities) {
            const Vector2 point = FieldCamera().CachedCamera().WorldToScreenPoint(entity->Position());
            if (Rect(0, 0, Screen::Current().Width(), Screen::Current().Height()).Contains(point))
                places.push_back(point);
        }
    };
    if (BattleEntities::Exists() && Below(2) == 0) {
        note(Entities().Units);
        note(Entities().Buildings);
    }
    if (!places.empty()) return places[Below(std::ssize(places))];
    return Screen::Current().Size() * Vector2(Below(100), Below(100)) / 100.f;
}

void RandomHands::Drag(Vector2 from, Vector2 to) {
    const int pointer = Below(4) - 2;
    m_client.Platform.Input.PointerDown(pointer, from);
    for (int frame = Below(6) ? 1 : Below(100); frame >= 0; --frame) m_client.RunFrame();
    m_client.Platform.Input.PointerMove(pointer, to);
    m_client.RunFrame();
    m_client.Platform.Input.PointerUp(pointer, to);
    m_client.RunFrame();
}

}  // namespace zarn::view
