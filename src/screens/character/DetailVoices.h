#pragma once

#include <cstdint>

namespace Orvane {

class Task;
struct CharacterInfo;

/// What a character says about himself: one sentence after the other, and again from the first.
class DetailVoices final {
 public:
  /// `owner` holds the sounds.
  void SetCharacter(const CharacterInfo& info, Task* owner);
  bool IsEmpty() const { return f_max == 0; }
  void PlayNext();

 private:
  int32_t f_index = 0, f_max = 0;
};

}  // namespace Orvane
