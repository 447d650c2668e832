#pragma once
// The headers that most files of client/ use, compiled once. A file still includes what it names itself.

#include <filesystem>
#include <ranges>
#include <set>
#include <thread>

#include "core/logging/DebugUtils.h"
#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "core/tasks/TaskUtils.h"
#include "platform/draw/Painter.h"
#include "platform/injection/Container.h"
#include "platform/input/UserInput.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/ReactiveProperty.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/Common.h"
