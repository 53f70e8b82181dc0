/*
 * Answers what a game asks of its phone, partly from the Linux system (memory, disk, network
 * addresses) and partly by pretence. Permissions and typed text are settled by tasks posted to the
 * world's executor; these hold `this`, so the device has to live until they have run. Granted
 * permissions last as files, while the actions done and the open keyboard are kept in memory.
 */
#include "engine/Device.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <fstream>

#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Scene.h"
#include "engine/World.h"

namespace engine {

namespace {
constexpr int64_t MEGABYTE = 1 << 20;

/// The phone remembers what it was allowed: an empty file for each.
std::string PathOfPermission(std::string_view name) { return Files::PersistentFolder() + "/allowed." + std::string(name); }
}  // namespace

// The product is formed in 64 bits, as bytes would overflow an int32: 2,097,152 pages of 4096
// bytes make 8192 MB.
Device::Device()
    : memorySize(static_cast<int32_t>(static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / MEGABYTE)),
      picturesFolder(Files::PersistentFolder() + "/../pictures") {}

Device& Device::Current() { return World::Current().State<Device>(); }

float Device::FreeStorage(const std::string& path) const {
  if (freeStorage) return *freeStorage;
  struct statvfs disk;
  if (statvfs(path.c_str(), &disk) != 0) return 0;
  // f_bavail counts the blocks that ordinary users may fill, in units of f_frsize: 262,144 blocks
  // of 4096 bytes give 1024 MB.
  return static_cast<float>(static_cast<double>(disk.f_bavail) * static_cast<double>(disk.f_frsize) /
                            static_cast<double>(MEGABYTE));
}

int64_t Device::usedMemory() const {
  // The first two numbers of statm are the whole and the resident size, in pages. If they can't be
  // read the answer is 0.
  int64_t all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE);
}

std::vector<Device::Address> Device::addresses() const {
  std::vector<Address> result;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return result;
  for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
    // An interface may come without an address, and the family could not be read then.
    if (!entry->ifa_addr) continue;
    const bool isV6 = entry->ifa_addr->sa_family == AF_INET6;
    if (!isV6 && entry->ifa_addr->sa_family != AF_INET) continue;
    const void* address = isV6 ? static_cast<const void*>(&reinterpret_cast<const sockaddr_in6*>(entry->ifa_addr)->sin6_addr)
                               : &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr;
    char text[INET6_ADDRSTRLEN] = "";
    inet_ntop(entry->ifa_addr->sa_family, address, text, sizeof text);
    // The strings are copied, so they outlast freeifaddrs. Whatever is not loopback counts as
    // Ethernet, a wireless link too.
    result.push_back({isV6, text, entry->ifa_name, entry->ifa_flags & IFF_LOOPBACK ? "Loopback" : "Ethernet"});
  }
  freeifaddrs(first);
  return result;
}

bool Device::HasPermission(std::string_view name) const { return Files::Exists(PathOfPermission(name)); }

void Device::AskPermissions(std::vector<std::string> names) {
  World::Current().executor().Post([this, names = std::move(names)] {
    World& world = World::Current();
    // A game that was paused before the question stays paused after it.
    const bool wasPaused = world.paused();
    world.SetPaused(true);
    if (grantsPermissions)
      for (const std::string& name : names) Files::Write(PathOfPermission(name), std::string_view());
    world.SetPaused(wasPaused);
  });
}

void Device::Do(Action action, std::string text) {
  std::erase_if(f_done, [&](const auto& done) { return done.first == action; });
  // The text is moved away only after this call. Within it, Done gives null for the action, whose
  // old entry is already gone.
  if (onAction) onAction(action, text);
  f_done.emplace_back(action, std::move(text));
}

// The pointer leads into f_done and holds only until the next Do.
const std::string* Device::Done(Action action) const {
  for (const auto& [done, text] : f_done)
    if (done == action) return &text;
  return nullptr;
}

std::shared_ptr<ScreenKeyboard> Device::OpenKeyboard(std::string text, bool numberPad, bool multiline) {
  if (f_keyboard) f_keyboard->visible = false;
  f_keyboard = std::make_shared<ScreenKeyboard>(ScreenKeyboard{std::move(text), numberPad, multiline});
  if (hasKeys) return f_keyboard;
  World::Current().executor().Post([this, keyboard = f_keyboard] {
    // A keyboard that was deactivated or replaced in the meantime is never marked done.
    if (!keyboard->visible) return;
    if (typed) keyboard->text = *typed;
    keyboard->done = true;
    keyboard->visible = false;
  });
  return f_keyboard;
}

}  // namespace engine
