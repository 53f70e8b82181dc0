/*
 * Holds an exclusive `flock` on the file; the descriptor stays open on success, because closing it
 * would release the lock.
 */
#include "engine/FileClaim.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace engine {

FileClaim ClaimFile(const std::string& path) {
  const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0) return FileClaim::Unwritable;
  if (flock(file, LOCK_EX | LOCK_NB) == 0) return FileClaim::Mine;
  close(file);
  return FileClaim::Taken;
}

}  // namespace engine
