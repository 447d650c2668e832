/*
 * Tests both outcomes of the argument guards: a valid argument comes back, and a missing one
 * throws an exception whose exact message is compared.
 */
#include "core/values/Guards.h"

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "core/testing/MessageOf.h"
#include "platform/values/Containers.h"
#include "platform/values/Text.h"

namespace zarn {
namespace {

TEST(GuardsTest, WhatIsThereComesBack) {
    const auto service = std::make_shared<int>(5);
    // Comparing addresses shows that the guard returns the very object it was given, not a copy.
    EXPECT_EQ(&ThrowIfArgumentNull(service, "service"), &service);
    EXPECT_EQ(ThrowIfArgumentNullOrEmpty(Text("a"), "name"), "a");
    const List<Text> none;
    EXPECT_EQ(&ThrowIfItemNull(none), &none);
}

TEST(GuardsTest, WhatIsMissingIsNamed) {
    EXPECT_EQ(MessageOf<ArgumentNullException>([] { ThrowIfArgumentNull(Text(), "name"); }),
              "Name of type - String, expetionArgument - name");
    // A null text and an empty one must give the same message.
    for (const Text& text : {Text(), Text("")}) {
        EXPECT_EQ(MessageOf<ArgumentException>([&] { ThrowIfArgumentNullOrEmpty(text, "name"); }),
                  "String {name} is null or empty!");
    }
    // A vector is called "List" because it can be indexed but has no fixed size.
    const std::vector<Text> names{Text("a"), Text()};
    EXPECT_EQ(MessageOf<ArgumentNullException>([&] { ThrowIfItemNull(names); }),
              "List of String has null item!");
}

}  // namespace
}  // namespace zarn
