/*
 * Drives ClientRemoteParams from JSON text through to its getters, listeners and saved text. Set
 * wraps the given elements into a whole list, and SetA makes a list of the one parameter A with
 * the given data. Each test gets its own log, app and parameters, so nothing saved by one test is
 * expected in another.
 */
#include "client/app/config/remote/ClientRemoteParams.h"

#include <gmock/gmock.h>

#include "client/app/testing/TestApp.h"
#include "core/testing/TestLog.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class ClientRemoteParamsTest : public testing::Test {
 protected:
    // Doubled braces stand for single ones in the format, and the single pair takes the elements.
    void Set(std::string_view list) { m_params.SetParams(fmt::format(R"({{"parameter_list":[{}]}})", list)); }
    void SetA(std::string_view data) { Set(fmt::format(R"({{"id":"3","name":"A","data":{}}})", data)); }

    TestLog m_log;
    TestApp m_app;
    ClientRemoteParams m_params;
};

TEST_F(ClientRemoteParamsTest, BadElementsAreLeftOutAndTheRestOutlivesTheRun) {
    // Logged are the element without a name, the 7, the id that is no number and the second A,
    // which makes four.
    Set(R"({"name":"A","data":1},{"data":5},7,{"name":"B","id":"x"},{"name":"A","data":2})");
    EXPECT_EQ(m_log.Entries.size(), 4);
    ClientRemoteParams nextRun;
    nextRun.Initialize();
    EXPECT_EQ(nextRun.GetValueInt("A", 0), 2);
    EXPECT_EQ(nextRun.GetValueInt("B", 7), 7);

    // This text gives no items, so what Set saved above is deleted.
    m_params.SetParams("no JSON");
    EXPECT_FALSE(m_app.Platform.Preferences.Has("ClientRemoteParamsSavedData"));
}

TEST_F(ClientRemoteParamsTest, ListenersHearOfRemovalsFirst) {
    std::vector<std::string> heard;
    const auto listen = [&](const std::string& name, const ClientRemoteParams::Item& item) {
        heard.push_back((item ? "+" : "-") + name);
    };
    SetA("1");
    // B does not exist yet, so its listener hears "-B" at once.
    const Subscription a = m_params.Subscribe("A", listen, false), b = m_params.Subscribe("B", listen, true),
                       failing = m_params.Subscribe("C", [](auto&, auto&) { throw Exception("no"); }, false);
    // A is gone and is told first. C stands before B to show that its throwing listener does not
    // keep B's from being called.
    Set(R"({"name":"C"},{"name":"B"})");
    m_params.SetParams("");
    EXPECT_THAT(heard, ElementsAre("-B", "-A", "+B"));
}

TEST_F(ClientRemoteParamsTest, AValueOfAnotherKindIsRefused) {
    // 5.0 already fails as a 64-bit integer, while 3000000000 passes there and fails only as an
    // int, whose largest value is 2147483647. The 5 fails because a whole number is not taken for
    // a fraction.
    const std::tuple<const char*, std::function<void()>, const char*> cases[] = {
        {"5.0", [&] { m_params.GetValueInt("A", 0); }, "::GetValueLongInternal() "},
        {"3000000000", [&] { m_params.GetValueInt("A", 0); }, "::GetValueIntInternal() "},
        {"-1", [&] { m_params.GetValueByte("A", 0); }, "::GetValueByteInternal() "},
        {"5", [&] { m_params.GetValueFloat("A", 0); }, "::GetValueDoubleInternal() "},
        {"null", [&] { m_params.GetValueBool("A", false); }, ". Param name: A (3) value: (null)"},
        {"[1.5]", [&] { m_params.GetValueList<int>("A"); }, "(type: array data: [1.5])"}};
    for (const auto& [data, read, message] : cases) {
        SetA(data);
        EXPECT_THAT(read, ThrowsMessage<HVException>(HasSubstr(message)));
    }
}

TEST_F(ClientRemoteParamsTest, AnObjectIsParsedOnceAndForgivesItsFields) {
    struct Tuning : CustomParamObjectBase {
        bool ParseFromJson(const JSON& json) override {
            // Expected are 12 from the text, 2 from 2.5 and then -1 three times: 1e30 does not fit
            // an int, the filter refuses -4, and the last field is absent.
            for (const char* name : {"text", "half", "huge", "negative", "missing"}) {
                Numbers.push_back(Get<int>(json, name, [](int number) { return number >= 0; }).value_or(-1));
            }
            Stage = GetEnum<StageEnum>(json, "stage");
            Stages = GetTypedArray<StageEnum>(json, "stages");
            return true;
        }
        std::vector<int> Numbers;
        std::optional<StageEnum> Stage;
        std::optional<std::vector<StageEnum>> Stages;
    };
    SetA(R"({"text":"12","half":2.5,"huge":1e30,"negative":-4,"stage":"prod","stages":[3,"1"]})");
    const auto tuning = m_params.GetValueObject<Tuning>("A");
    EXPECT_THAT(tuning->Numbers, ElementsAre(12, 2, -1, -1, -1));
    // Enum names must match exactly, and "prod" is not PROD.
    EXPECT_FALSE(tuning->Stage);
    EXPECT_THAT(tuning->Stages, testing::Optional(ElementsAre(StageEnum::PROD, StageEnum::CBT)));
    // The same pointer shows that the second call took the cached object.
    EXPECT_EQ(m_params.GetValueObject<Tuning>("A"), tuning);
}

}  // namespace
}  // namespace zarn
