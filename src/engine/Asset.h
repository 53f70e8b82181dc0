#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

/// What content is made of. Assets are held by `std::shared_ptr` and outlive the bundle they came from.
class Asset {
 public:
  virtual ~Asset() = default;
  Asset& operator=(const Asset&) = delete;

  std::string name;

  /// The exact class as messages and type questions name it, such as "Texture2D".
  virtual std::string_view kind() const = 0;

  /// Gives up pixels, vertices and device memory at once, even while something still shows the asset; that then draws
  /// as if it had none. May be called again.
  void Destroy() {
    if (!std::exchange(f_destroyed, true)) OnDestroy();
  }
  bool destroyed() const { return f_destroyed; }

 protected:
  Asset() = default;
  explicit Asset(std::string name) : name(std::move(name)) {}
  Asset(const Asset& other) : name(other.name) {}
  virtual void OnDestroy() {}

 private:
  bool f_destroyed = false;
};

/// Null once the asset has been destroyed.
template <class T>
T* Usable(const std::shared_ptr<T>& asset) {
  return asset != nullptr && !asset->destroyed() ? asset.get() : nullptr;
}

/// What a drawing back end keeps for an asset. Assets may outlive the back end; the next one finds that the data is not
/// its own and makes it anew.
struct DeviceData {
  explicit DeviceData(uint32_t backEnd) : backEnd(backEnd) {}
  virtual ~DeviceData() = default;

  const uint32_t backEnd;
};

}  // namespace engine
