#include "client/gui/sprites/PortraitSprites.h"

#include "client/art/Models.h"
#include "client/art/Portraits.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/graphics/Sprite.h"

// The sprites "model:Footman", "model:Footman#D42F28" in the colour of a side, "head:Marshal" and
// "scene:LightCamp".
namespace zarn {
namespace {

Task<> DrawHead(std::string model, std::shared_ptr<Picture> picture) {
    const Subscription end([] { --PortraitSprites::HeadsToCome; });
    co_await DelayFrames(++PortraitSprites::HeadsToCome);
    *picture = std::move(*art::RenderPortrait(model, {.Size = picture->Width(), .Part = 0.55f}));
}

const Sprite::Source kScenes("scene:", [](std::string_view scene) -> std::shared_ptr<const Picture> {
    return art::RenderScene(scene, PortraitSprites::SceneWidth);
});
const Sprite::Source kModels("model:", [](std::string_view name) -> std::shared_ptr<const Picture> {
    const std::string_view model = name.substr(0, name.find('#'));
    if (!art::Models::Standard().Has(model)) return nullptr;
    return art::RenderPortrait(
        model, {.Size = PortraitSprites::PortraitSize, .SideColor = ParseColor(name.substr(model.size()))});
});
const Sprite::Source kHeads("head:", [](std::string_view model) -> std::shared_ptr<const Picture> {
    if (!art::Models::Standard().Has(model)) return nullptr;
    const int size = PortraitSprites::PortraitSize;
    const auto picture = std::make_shared<Picture>(size, size);
    Forget(DrawHead(std::string(model), picture));
    return picture;
});

}  // namespace
}  // namespace zarn
