#pragma once
#include "client/app/ParamNames.h"
#include "core/logging/HVException.h"
#include "platform/injection/Container.h"
#include "platform/scene/DataFields.h"

namespace zarn {

/// The settings that come with the application as the resource `T::NAME`; throws HVException where there are
/// none.
template <class T>
std::shared_ptr<T> LoadSettings() {
    if (auto settings = BuiltInResources::Current().Load<T>(T::NAME)) return settings;
    throw HVException("Settings are missing", {{CEParamNameS::AssetName, T::NAME}});
}

/// They are read when they are first needed.
template <class... T>
void BindSettings(Container& container) {
    (container.Bind<T>().FromMethod([](Container&) { return LoadSettings<T>(); }), ...);
}

}  // namespace zarn
