#pragma once
#include <filesystem>
#include <optional>
#include <string>

#include "core/analytics/ClientEventsService.h"
#include "core/net/ServerAddress.h"
#include "core/reports/ErrorHandler.h"
#include "core/reports/HttpDataSender.h"

namespace zarn {

class DataFields;

/// The settings asset that says what is done with error messages; see the error handler.
struct SendingErrorsConfig {
    static constexpr const char* NAME = "SendingErrorsConfig";

    std::vector<std::string> CompleteIgnoreErrors;
    std::vector<std::string> SubstringsForGroupedErrors;
    /// Of assets that are out of reach, as players without a connection see them.
    std::vector<std::string> ExpectedErrors{"Loading the catalog ", "There is no asset catalog "};

    void DataParts(DataFields& data);
};

/// Begins to capture errors and to send them and the client's events, and knows where to: the event service
/// of the region once the player has logged in there, until then the one that worked last, else the built-in
/// one. Main thread only.
class EventSendingSystem : public IInitializable,
                           public IDisposable,
                           public std::enable_shared_from_this<EventSendingSystem> {
 public:
    /// Reports wait in the data folder. `client` is asked by any thread.
    EventSendingSystem(const std::filesystem::path& dataFolder, std::function<ClientFacts()> client,
                       ServerAddressWithSecure builtInAddress);

    const std::shared_ptr<zarn::ErrorHandler> ErrorHandler;
    const std::shared_ptr<ClientEventsService> Events;

    void Initialize() override;
    void Dispose() override;

    /// The region's event service of that domain; throws InvalidOperationException where there is none.
    void InitializeAddress(const ServerRegion& region, std::string_view domain, bool isSecure);
    void InitializeAddress(const ServerAddressWithSecure& address);

    // The address that worked last is kept between runs.

    static std::optional<ServerAddressWithSecure> LoadLastSuccessEventServiceAddress();
    static void StoreLastSuccessEventServiceAddress(const ServerAddressWithSecure& address);
    static void DeleteLastSuccessEventServiceAddress();

 private:
    template <class T>
    using Sender = std::shared_ptr<HttpDataSender<T>>;

    EventSendingSystem(const std::filesystem::path& dataFolder, std::function<ClientFacts()> client,
                       ServerAddressWithSecure builtInAddress, Sender<ErrorData> errorSender,
                       Sender<EventData> eventSender);

    void InitializeAddressDefault();
    void InitializeAddressBuiltIn();
    void SetAddress(const std::string& message, const ServerAddressWithSecure& address,
                    ParamsPairList parameters = {});
    void OnSendDataFailed(WWWResourceDownloadingResult result, int attempt);

    const ServerAddressWithSecure m_builtInAddress;
    const Sender<ErrorData> m_errorSender;
    const Sender<EventData> m_eventSender;
    std::optional<ServerAddressWithSecure> m_address;
};

}  // namespace zarn
