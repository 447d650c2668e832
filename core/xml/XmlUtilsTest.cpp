/*
 * Checks the XML mapping through two sample classes whose XmlParts serves both writing and
 * reading. One test fixes the exact text and reads it back; the other feeds in documents written
 * differently, then ones that must be refused.
 */
#include "core/xml/XmlUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace zarn {
namespace {

using XmlUtils::DeserializeFromString;
using XmlUtils::SerializeToString;

ENUM(ServerKind, TEST = 1, LIVE)

struct Server {
    void XmlParts(auto& xml) {
        xml.Attribute("port", Port);
        xml.Element("host", Host);
    }
    std::optional<int> Port;
    Text Host;
};

struct Cluster {
    static constexpr const char* XmlName = "cluster";
    void XmlParts(auto& xml) {
        xml.Attribute("name", Name);
        xml.Element("kind", Kind);
        xml.Element("since", Since);
        xml.Element("secure", IsSecure);
        xml.Element("weight", Weight);
        xml.Element("main", Main);
        xml.Items("servers", "server", Servers);
        xml.Items("links", "link", Links);
    }
    Text Name;
    ServerKind Kind = ServerKind::TEST;
    DateTime Since;
    bool IsSecure = false;
    double Weight = 0;
    std::optional<Server> Main;
    List<Server> Servers;
    List<Text> Links;
};

TEST(XmlUtilsTest, ADocumentHoldsWhatIsThere) {
    Cluster cluster;
    // Characters that need escaping in an attribute, and one outside ASCII that must pass
    // unchanged.
    cluster.Name = "a<\"é";
    cluster.Kind = ServerKind::LIVE;
    cluster.Since = DateTime::FromUnixMilliseconds(1'700'000'000'500);
    cluster.IsSecure = true;
    cluster.Weight = 1.5;
    cluster.Main = Server{80, " h "};
    // A server without port and host still counts as an item and becomes an empty element. Links
    // is never set, so it leaves no element at all.
    cluster.Servers = {Server{}};
    const std::string text = SerializeToString(cluster);
    EXPECT_EQ(text, R"(<cluster name="a&lt;&quot;é"><kind>LIVE</kind><since>2023-11-14T22:13:20.5Z</since>)"
                    R"(<secure>true</secure><weight>1.5</weight><main port="80"><host> h </host></main>)"
                    R"(<servers><server/></servers></cluster>)");

    const auto read = DeserializeFromString<Cluster>(text);
    // Writing the copy again compares all parts at once, without an equality operator on Cluster.
    EXPECT_EQ(SerializeToString(read), text);
    EXPECT_FALSE(read.Links.IsPresent());
    EXPECT_THAT(SerializeToString(cluster, XmlUtils::SettingsHumanReadable),
                testing::HasSubstr("\n\t<main port=\"80\">\n\t\t<host> h </host>\n"));
}

TEST(XmlUtilsTest, ForeignDocumentsAreReadOrRefused) {
    const auto read = DeserializeFromString<Cluster>(
        "<?xml version=\"1.0\"?>\n<cluster x=\"1\"><y/><weight> 2 </weight>\n"
        "<since>2023-11-14T23:13:20+01:00</since><links></links></cluster>");
    // Numbers are trimmed before parsing, and the unknown attribute and element are passed over.
    EXPECT_EQ(read.Weight, 2);
    // 23:13:20 at +01:00 is 22:13:20 UTC, the same second as in the test above.
    EXPECT_EQ(read.Since, DateTime::FromUnixMilliseconds(1'700'000'000'000));
    // An empty list element makes a list that is present but has no items, unlike a missing
    // element.
    EXPECT_TRUE(read.Links.IsPresent());

    // The first two fail in the parser, the third at the root name and the rest at a value; "live"
    // shows that enum names are case-sensitive.
    for (const char* text :
         {"", "<cluster>", "<other/>", "<cluster><weight>2x</weight></cluster>",
          "<cluster><kind>live</kind></cluster>", "<cluster><secure>yes</secure></cluster>",
          "<cluster><since>2023-13-14T22:13:20</since></cluster>"}) {
        EXPECT_THROW(DeserializeFromString<Cluster>(text), FormatException) << text;
    }
}

}  // namespace
}  // namespace zarn
