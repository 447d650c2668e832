#pragma once
// The headers that nearly every file uses, compiled once. A file still includes what it names itself.

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/values/Containers.h"
#include "platform/values/Enum.h"
#include "platform/values/Exception.h"
#include "platform/values/Integers.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"
