#pragma once
#include <string>
#include <string_view>

#include "platform/scene/DataFields.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

namespace detail {

/// A class that template files may name.
struct TemplatePart {
    using Maker = SceneObject& (*)(std::string name, Transform* parent);

    std::function<void(SceneObject&, DataFields&)> Read;  // adds it where it is missing
    Maker MakeObject = nullptr;                           // of a kind of transform
    bool BringsChildren = false;
};
void AddTemplatePart(std::string_view name, TemplatePart part);

}  // namespace detail

/// Makes a class of components known to template files. It stands beside the class:
///
///     const TemplateClass<ShopView> kShopView;
///
/// What files can set is said by the class itself, in `DataParts(DataFields&)`, or by `read`.
template <class T>
class TemplateClass {
 public:
    using Reader = void (*)(T&, DataFields&);

    explicit TemplateClass(Reader read = &ReadParts, std::string_view name = Named::ShortNameOf<T>()) {
        if constexpr (std::derived_from<T, Transform>) {
            const auto readTransform = [read](SceneObject& object, DataFields& data) {
                auto* transform = dynamic_cast<T*>(&object.GetTransform());
                if (!transform) throw FormatException("The object has another kind of transform");
                read(*transform, data);
            };
            detail::AddTemplatePart(name, {readTransform, &SceneObject::Create<T>});
        } else {
            constexpr bool kHasPlainLook = requires(T& part) { part.MakePlain(); };
            const auto readComponent = [read](SceneObject& object, DataFields& data) {
                T* part = object.GetComponent<T>();
                if (!part) {
                    part = &object.AddComponent<T>();
                    if constexpr (kHasPlainLook) part->MakePlain();
                }
                read(*part, data);
            };
            detail::AddTemplatePart(name, {readComponent, nullptr, kHasPlainLook});
        }
    }

 private:
    static void ReadParts([[maybe_unused]] T& part, [[maybe_unused]] DataFields& data) {
        if constexpr (requires { part.DataParts(data); }) {
            static_assert(std::copy_constructible<T>, "Copies would lose the settings: see NotCopied");
            part.DataParts(data);
        }
    }
};

/// Lets files say something directly of an object, without naming a class: `"Width": 400`. The function is
/// asked for every object, when its children are there, and takes the names that it knows.
struct TemplateShorthand {
    using Reader = void (*)(SceneObject&, DataFields&);
    explicit TemplateShorthand(Reader read);
};

/// Follows a template file: it changes what is there already and adds the rest. Without an `object` it makes
/// a new one.
///
///     {
///         "RectTransform": {"Size": [400, 90]},
///         "Image": {"Color": "#29303f", "CornerRadius": 12},
///         "Children": {
///             "Title": {"TextLabel": {"Text": "Archers", "IsBold": true}}
///         }
///     }
///
/// An object has "Active", "Layer", "Tag", "Children" by their names, and parts by their classes. Its
/// children have the same kind of transform. New elements begin with their plain look.
///
/// "Use" names styles of the theme or other templates, which the object follows first. "Parts" changes
/// objects that these brought along, by their names, however deep they lie.
SceneObject& ApplyTemplate(const DataFields::Json& file, const std::string& name, Transform& parent,
                           SceneObject* object);

}  // namespace zarn
