#pragma once

#include "backend/service/Backend.h"

#include <memory>
#include <string>

/// The file in which a service keeps what players own, and the copy that takes its place when it is damaged or lost. Both the
/// service inside the game and one for many games have such a file.
namespace KvSystem {

/// What lies in content/Backend.
Catalogue ReadCatalogue();

/// Without a healthy copy a damaged file stays as it is: better no game than an empty player in its place. `backend` may still
/// have the file open that lay there before. Throws `DatabaseError`.
std::unique_ptr<Backend> OpenBackend(const std::string& file, const std::string& device, const Catalogue& catalogue,
                                     std::unique_ptr<Backend> backend = nullptr);

/// Makes the copy beside the calls, with a connection of its own: nobody waits for it.
class CopyKeeper {
 public:
  /// A damaged file costs players what they have done since the last copy: so many seconds, or less.
  CopyKeeper(std::string file, int64_t interval);
  /// One that is being made is given up, and the last one stays.
  ~CopyKeeper();
  CopyKeeper(const CopyKeeper&) = delete;

  /// After a call, with its time. The first one begins a copy, and then each that comes when it is time.
  void KeepUp(Backend& backend, int64_t unixTime);

 private:
  struct Work;

  const std::shared_ptr<Work> f_work;
  const int64_t f_interval;
  int64_t f_last = 0;
};

}  // namespace KvSystem
