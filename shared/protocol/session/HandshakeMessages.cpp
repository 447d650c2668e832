/*
 * Registers the three exchanges that open a connection: the serialization features of both sides,
 * the key exchange, and the greeting with a session id. The answers of the last two name their
 * request through ANSWERS and carry a Status; PlayerHandshakeAnswer does neither. The templates
 * leave out the key material: the RSA exponent and modulus and the encoded symmetric key are
 * fields but do not appear in the text, and the session id of GreetingMessage is marked secret.
 */
#include "shared/protocol/session/HandshakeMessages.h"

namespace zarn {

// The handshake pair uses negative numbers, -3 and -4, where the other four records run from 1 to
// 4. Field numbers need not be consecutive: WelcomeMessage goes from 2 to 4.
RECORD(PlayerHandshakeRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", -3,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EnabledFeatures),
           FIELD(3, ServerSequenceNumber),
           TEXT("PlayerHandshakeRequest{enabledFeatures=<EnabledFeatures>} <Message>"),
       })

RECORD(PlayerHandshakeAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", -4,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EnabledFeatures),
           FIELD(3, ServerSequenceNumber),
           TEXT("PlayerHandshakeAnswer{enabledFeatures=<EnabledFeatures>} <Message>"),
       })

RECORD(RsaDesPacketRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 1,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GameSessionId),
           FIELD(3, PublicAsymmetricKeyExponent),
           FIELD(4, PublicAsymmetricKeyModulus),
           FIELD(5, ServerSequenceNumber),
           TEXT("RsaDesPacketRequest{gameSessionId='<GameSessionId>'} <Message>"),
       })

RECORD(RsaDesPacketAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 2,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EncodedSymmetricKey),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(RsaDesPacketRequest),
           TEXT("RsaDesPacketAnswer{} <ConfirmationMessage>"),
       })

RECORD(GreetingMessage, PlayerMessages, "com.holmvik.zarn.messages.authorization", 3,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, SessionId),
           TEXT("GreetingMessage{sessionId='<SessionId:secret>'}"),
       })

RECORD(WelcomeMessage, PlayerMessages, "com.holmvik.zarn.messages.authorization", 4,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, Zipped),
           FIELD(5, Status),
           ANSWERS(GreetingMessage),
           TEXT("WelcomeMessage{} <ConfirmationMessage>"),
       })

}  // namespace zarn
