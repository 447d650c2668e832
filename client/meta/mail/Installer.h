#pragma once

namespace zarn {
class Container;
}

namespace zarn::mail {

/// The player's letters: the list, a window for each, and those that open by themselves.
void UseMail(Container& scene);

// Its parts.

void UseInboxList(Container& scene);
void UseInboxLetter(Container& scene);

}  // namespace zarn::mail
