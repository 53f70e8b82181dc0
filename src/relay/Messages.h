#pragma once

#include "engine/Bytes.h"
#include "relay/Bridge_generated.h"

/// For sources only: the message tables bring their library along.
namespace Kelo {

/// A received message, or null when any length, count or offset in it leads astray. The bytes have to outlive it, and to
/// begin where an allocation begins: copy out what lay inside another message.
template <class Root>
const Root* CheckedMessage(const engine::Bytes& bytes) {
  flatbuffers::Verifier verifier(bytes.data(), bytes.size());
  return verifier.VerifyBuffer<Root>(nullptr) ? flatbuffers::GetRoot<Root>(bytes.data()) : nullptr;
}

/// The finished message around this body: one of the relay's servers, or one between the game and the relay library.
template <class Body>
engine::Bytes FinishMessage(flatbuffers::FlatBufferBuilder& builder, flatbuffers::Offset<Body> body) {
  using WireBody = kelo::protocol::MessageBodyTraits<Body>;
  if constexpr (WireBody::enum_value != kelo::protocol::MessageBody::NONE) {
    kelo::protocol::FinishMessageBuffer(builder, kelo::protocol::CreateMessage(builder, 1, WireBody::enum_value, body.Union()));
  } else {
    using BridgeBody = Native::Protocol::PluginBundlerMessageBodyTraits<Body>;
    static_assert(BridgeBody::enum_value != Native::Protocol::PluginBundlerMessageBody::NONE);
    Native::Protocol::FinishPluginBundlerMessageBuffer(
        builder, Native::Protocol::CreatePluginBundlerMessage(builder, BridgeBody::enum_value, body.Union()));
  }
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

inline std::string ToText(const flatbuffers::String* text) { return flatbuffers::GetString(text); }
inline engine::Bytes ToBytes(const flatbuffers::Vector<uint8_t>* bytes) {
  return bytes ? engine::Bytes(bytes->begin(), bytes->end()) : engine::Bytes();
}

/// An empty list may be missing.
template <class Table, class Use>
void ForEach(const flatbuffers::Vector<flatbuffers::Offset<Table>>* list, const Use& use) {
  for (uint32_t i = 0; list && i < list->size(); i++) use(*list->Get(i));
}

}  // namespace Kelo
