#pragma once
// The headers that most files of client/ use, compiled once. A file still includes what it names itself.

#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "platform/injection/Container.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Waits.h"
#include "shared/Common.h"
