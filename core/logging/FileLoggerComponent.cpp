/*
 * Decides whether this run keeps a log file and in which folder, and holds the logger from
 * Initialize to Dispose.
 */
#include "core/logging/FileLoggerComponent.h"

#include "core/app/ApplicationUtils.h"
#include "core/app/CommandLine.h"
#include "core/logging/HVLogger.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

std::string Folder() {
    constexpr const char* kName = "PlayerLogs";
    if (ApplicationUtils::IsEditor()) return std::filesystem::path(ApplicationUtils::ProjectPath()) / kName;
    return Application::Current().DataFolder / kName;
}

}  // namespace

void FileLoggerComponent::Initialize() {
    // Both must hold: a production build elsewhere, or another build on a phone, does keep a file.
    if (ApplicationUtils::IsProduction() && ApplicationUtils::IsNativeAndroidOrIOS()) return;
    try {
        m_fileLogger.emplace(Folder(), CommandLine::OfProcess().GetArgumentValue(SET_LOG_NAME_ARG_NAME));
    } catch (...) {
        // The program starts without a log file rather than not at all.
        HVLogger::Exception("Exception during initialize file logging system", std::current_exception());
    }
}

}  // namespace zarn
