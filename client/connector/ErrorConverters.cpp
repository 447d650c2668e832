/*
 * Translates network events, download results and timeouts into the errors and restore reasons
 * that connector states work with. The functions are plain switches without state, and several
 * sources may share one target, so a conversion cannot be reversed. No switch has a default: a
 * value without a case of its own leaves the switch, is logged as illegal and becomes the general
 * failure or the unknown reason.
 */
#include "client/connector/ErrorConverters.h"

#include "client/connector/CheckerWaitMessage.h"
#include "client/net/ParamNames.h"
#include "core/http/WWWResourceLoader.h"

namespace zarn::net {

// Returns a ConnectorStateErrors despite its name; the function of the same name in
// SessionRestoreStatusConverter returns the SessionRestoreReason.
ConnectorStateErrors ConnectorStateErrorsConverter::ConvertToSessionRestoreReason(
    NetworkEventType eventType) {
    switch (eventType) {
        case NetworkEventType::ConnectionError:
            return ConnectorStateErrors::ConnectionBroken;
        case NetworkEventType::SocketError:
            return ConnectorStateErrors::SocketError;
        case NetworkEventType::SerializationError:
            return ConnectorStateErrors::SerializationError;
        // No event is not a failure, so asking for its error is logged like an illegal value.
        case NetworkEventType::None:
            break;
    }
    HVLogger::ErrorFmt("Illegal eventType={}", eventType);
    return ConnectorStateErrors::Failed;
}

ConnectorStateErrors ConnectorStateErrorsConverter::Convert(WWWResourceDownloadingResult result) {
    using enum WWWResourceDownloadingResult;
    using Error = ConnectorStateErrors;
    switch (result) {
        case Success:
            return Error::Success;
        case ChunksNotSupported:
        case ProtocolNotSupported:
            return Error::ViolatedNetworkProtocol;
        case UploadInterrupted:
        case DownloadInterrupted:
            return Error::ConnectionBroken;
        // Stalled transfers and failed name lookups count alike as trouble with the internet,
        // unlike an interrupted transfer, which is a broken connection.
        case UploadIdle:
        case UploadingTimeout:
        case DownloadIdle:
        case DownloadingTimeout:
        case DnsError:
        case NameResolutionFailure:
            return Error::InternetTroubles;
        case ServerUnavailable:
            return Error::ConnectionNotEstablished;
        // An unknown connection error is reported as a certificate error, together with the
        // failures of trust and of the secure channel.
        case UnknownConnectionError:
        case TrustFailure:
        case SecureChannelFailure:
            return Error::CertificateError;
        case ResourceNotFound:
            return Error::LoadingResourceFailed;
        case InvalidResourceType:
            return Error::LoadingResourceBadContent;
        case InternetProviderReplaceResource:
            return Error::InternetProviderReplaceResource;
        // These give the same error as an illegal value but are expected here, so nothing is
        // logged.
        case ServerError:
        case Unauthorized:
        case Failed:
        case NotDetermined:
            return Error::Failed;
    }
    HVLogger::Error("Illegal result", {{CEParamNameS::Result, result}});
    return Error::Failed;
}

SessionRestoreReason SessionRestoreStatusConverter::ConvertToSessionRestoreReason(
    NetworkEventType eventType) {
    switch (eventType) {
        // Here None has a meaning, the unknown reason, and is not logged, unlike in the conversion
        // to ConnectorStateErrors.
        case NetworkEventType::None:
            return SessionRestoreReason::Unknown;
        case NetworkEventType::ConnectionError:
            return SessionRestoreReason::ConnectionBroken;
        case NetworkEventType::SocketError:
            return SessionRestoreReason::SocketError;
        case NetworkEventType::SerializationError:
            return SessionRestoreReason::SerializationError;
    }
    HVLogger::ErrorFmt("Illegal eventType={}", eventType);
    return SessionRestoreReason::Unknown;
}

SessionRestoreReason SessionRestoreStatusConverter::ConvertToSessionRestoreReason(
    TimeoutExpiredReason reason) {
    switch (reason) {
        // The same reason as for a ConnectionError event, so the two cannot be told apart
        // afterwards.
        case TimeoutExpiredReason::NetworkIsDisconnected:
            return SessionRestoreReason::ConnectionBroken;
        case TimeoutExpiredReason::SocketIsDisposed:
            return SessionRestoreReason::SocketIsDisposed;
        case TimeoutExpiredReason::SocketIsIdle:
            return SessionRestoreReason::SocketIsIdle;
        case TimeoutExpiredReason::MessageWasNotReceivedTooLong:
            return SessionRestoreReason::MessageWasNotReceivedTooLong;
        // Time that has not run out is no reason for a restore, so it goes on to the log.
        case TimeoutExpiredReason::HaveTime:
            break;
    }
    HVLogger::ErrorFmt("Illegal TimeoutExpiredReason={}", reason);
    return SessionRestoreReason::Unknown;
}

}  // namespace zarn::net
