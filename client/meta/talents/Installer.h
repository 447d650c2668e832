#pragma once

namespace zarn {
class Container;
}  // namespace zarn

namespace zarn::talents {

void UseTalents(Container& scene);

}  // namespace zarn::talents
