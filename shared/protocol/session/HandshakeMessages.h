#pragma once
#include "shared/wire/records/Message.h"

// What opens a connection to the main server, before any login.

namespace zarn {

/// Each side names the ways of serializing that it can speak.
struct PlayerHandshakeRequest : Message {
    RECORD_CLASS(PlayerHandshakeRequest)
    Set<std::int8_t> EnabledFeatures;
};

struct PlayerHandshakeAnswer : OutgoingMessage {
    RECORD_CLASS(PlayerHandshakeAnswer)
    Set<std::int8_t> EnabledFeatures;
};

/// Offers an RSA key, with which the server encrypts the key of the session.
struct RsaDesPacketRequest : Message {
    RECORD_CLASS(RsaDesPacketRequest)
    using Answer = struct RsaDesPacketAnswer;
    Text GameSessionId;
    Array<std::int8_t> PublicAsymmetricKeyExponent;
    Array<std::int8_t> PublicAsymmetricKeyModulus;
};

struct RsaDesPacketAnswer : ConfirmationMessage {
    RECORD_CLASS(RsaDesPacketAnswer)
    STATUSES(STATUS_NOT_VALID_CLIENT_KEY = 1, STATUS_CRUCIAL_EXCEPTION = 2)

    Array<std::int8_t> EncodedSymmetricKey;

    bool Terminal() const override { return Status != 0; }
};

/// Presents the session id that the login service gave out.
struct GreetingMessage : Message {
    RECORD_CLASS(GreetingMessage)
    using Answer = struct WelcomeMessage;
    Text SessionId;
};

struct WelcomeMessage : ConfirmationMessage {
    RECORD_CLASS(WelcomeMessage)
    STATUSES(STATUS_UNREGISTERED = 1, STATUS_IS_SHUTDOWN = 2)

    List<int> Zipped;  // types of the messages that are compressed from now on

    bool Terminal() const override { return Status != 0; }
};

}  // namespace zarn
