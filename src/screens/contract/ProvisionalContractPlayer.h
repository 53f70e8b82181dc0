#pragma once

#include "engine/Delegate.h"
#include "framework/Task.h"
#include "player/ProvisionalContracts.h"

namespace Orvane {

struct ProvisionalContractInfo;

/// Tells what has become of a character on trial: a story, and the character himself when he comes or stays.
class ProvisionalContractPlayer final : public Task {
 public:
  using Type = ProvisionalContractEffect;
  /// With the story that was told, or -1.
  using CallbackMethodExited = engine::Delegate<void(int32_t scriptID)>;

  ProvisionalContractPlayer(Type type, const ProvisionalContractInfo& info, CallbackMethodExited callbackExited)
      : f_type(type), f_info(info), f_callbackExited(std::move(callbackExited)) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  int32_t ChooseScript() const;
  void ShowCharacter();

  const Type f_type;
  const ProvisionalContractInfo& f_info;
  CallbackMethodExited f_callbackExited;
  int32_t f_scriptID = -1;
  bool f_told = false;
  engine::Own<Task> f_effect;
};

}  // namespace Orvane
