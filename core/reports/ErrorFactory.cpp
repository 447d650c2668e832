/*
 * Builds the report of one error from the error itself, its place in the run and what the context
 * collector adds. The three sources go into one parameter list under the prefixes Arg, Cp and Ep.
 * The order of steps matters: the header fields are read from the context, the Ep parameters from
 * the header fields, and the log history is fitted last, into what the parameters leave over.
 */
#include "core/reports/ErrorFactory.h"

#include "core/app/ApplicationUtils.h"
#include "core/logging/EngineDebugHelpers.h"
#include "core/parameters/ClientStringUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/text/StringUtils.h"

namespace zarn {
namespace {

// In UTF-16 units.
constexpr int kItemLengthMax = 14335;
// Half of the limit for the whole report: 386914 / 2 = 193457.
constexpr int kParametersLengthMax = 193457;
constexpr int kReportLengthMax = 386914;

void PutParameters(ParamsPairList& target, const ParamsPairList& source, const std::string& prefix) {
    for (const ParamsPair& pair : source) {
        // A pair without a name is dropped, as its key would be the bare prefix.
        if (pair.Key.empty()) continue;
        // The prefix keeps equal names from different sources apart. It has to be there before the
        // test for session ids, which looks for "Cp" in front.
        std::string key = prefix;
        StringUtils::AppendUpperCamelCase(key, pair.Key);
        target.emplace_back(key, ErrorData::IsSessionOfServer(key) ? pair.Value : pair.ValueWithoutSecrets(),
                            pair.Type);
    }
}

ParamsPairList OwnParameters(const ErrorData& report, const PushedError& error,
                             const ErrorPosition& position) {
    const Text& known = error.Traits.DomainName;
    const std::string_view domain = known ? known.Str() : EngineDebugHelpers::kUnknownDomain;
    ParamsPairList parameters{
        {CEParamNameS::ErrorId, report.ErrorId},
        {CEParamNameD::ClientTime, report.ClientTime},
        {CEParamNameI::ErrorLevel, static_cast<int>(error.Level)},
        {CEParamNameS::LogMessage, error.Message},
        {CEParamNameS::LogMessageShort, error.MessageShort},
        {CEParamNameS::MethodName, error.CurrentMethod},
        {CEParamNameS::StackTrace, error.StackTrace},
        {CEParamNameB::IsFromCache, false},
        {CEParamNameI::ErrorIndex, position.ErrorIndex},
        {CEParamNameI::LogEventFirstIndex, position.LogEventFirstIndex},
        {CEParamNameI::LogEventLastIndex, position.LogEventLastIndex},
        {CEParamNameI::ObfuscationState, report.ObfuscationState},
        {CEParamNameS::Domain, domain},
    };
    // The parameter is added only when the flag is set; its absence means false.
    if (HasFlag(error.Traits.Options, DebugOptions::IsExpected))
        parameters.Add(CEParamNameB::IsExpected, true);
    return parameters;
}

}  // namespace

// The try encloses the whole body, so a failure in any step leaves as ErrorFactoryException with
// its cause inside.
ErrorDataRef ErrorFactory::CreateError(const PushedError& error, ErrorPosition position) const try {
    ParamsPairList context;
    m_contextInfoCollector->Collect(context);

    const auto report = std::make_shared<ErrorData>();
    report->ErrorId = ApplicationUtils::NewGuid();
    report->Level = error.Level;
    report->ClientTime = DateTime::UtcNow();
    report->GameSessionId = context.GetPairValueSafe(CEParamNameS::GameSessionId, "").Str();
    report->ErrorIndex = position.ErrorIndex;
    report->BuildVersion = context.GetPairValueSafe(CEParamNameS::ClientBundleVersion, "").Str();
    report->Platform = context.GetPairValueSafe(CEParamNameS::Platform, "").Str();
    report->ObfuscationState = ApplicationUtils::IsObfuscated();

    PutParameters(report->Parameters, error.Arguments, "Arg");
    PutParameters(report->Parameters, context, "Cp");
    PutParameters(report->Parameters, OwnParameters(*report, error, position), "Ep");
    const int keysLength =
        ClientStringUtils::NormalizeParameters(report->Parameters, kItemLengthMax, kParametersLengthMax);
    report->LogHistory = std::move(position.LogHistory);
    // The history gets the report's limit less the length returned for the parameters: if that is
    // 1000, 385914 remain.
    StringUtils::NormalizeLengthItems(report->LogHistory, kItemLengthMax, kReportLengthMax - keysLength);
    return report;
} catch (...) {
    throw ErrorFactoryException("An exception during the creation of an error", std::current_exception());
}

}  // namespace zarn
