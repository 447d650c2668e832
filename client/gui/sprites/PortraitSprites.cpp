#include "client/gui/sprites/PortraitSprites.h"

#include "client/art/Models.h"
#include "client/art/Portraits.h"
#include "platform/ui/graphics/Sprite.h"

// The sprites "model:Footman", "head:Marshal" and "scene:LightCamp".
namespace zarn {
namespace {

std::shared_ptr<const Picture> Portrait(std::string_view model, float part) {
    return art::Models::Standard().Has(model)
               ? art::RenderPortrait(model, {.Size = PortraitSprites::PortraitSize, .Part = part})
               : nullptr;
}

const Sprite::Source kScenes("scene:", [](std::string_view scene) -> std::shared_ptr<const Picture> {
    return art::RenderScene(scene, PortraitSprites::SceneWidth);
});
const Sprite::Source kModels("model:", [](std::string_view model) { return Portrait(model, 1); });
const Sprite::Source kHeads("head:", [](std::string_view model) { return Portrait(model, 0.55f); });

}  // namespace
}  // namespace zarn
