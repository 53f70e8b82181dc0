#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>

namespace KvSystem {

class IDisposable {
 public:
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};

class ICancelable : public IDisposable {
 public:
  virtual bool IsDisposed() const = 0;
};

/// The handle of a started call. Disposing it runs its callback once, if it has one.
class Cancelable : public ICancelable {
 public:
  explicit Cancelable(std::function<void()> onDisposed = {}) : f_onDisposed(std::move(onDisposed)) {}
  bool IsDisposed() const override { return f_disposed; }
  void Dispose() override;

 private:
  std::function<void()> f_onDisposed;
  bool f_disposed = false;
};

/// Runs its action at most once, whichever thread disposes it first.
class SimpleDisposable : public IDisposable {
 public:
  explicit SimpleDisposable(std::function<void()> action) : f_action(std::move(action)) {}
  static std::shared_ptr<SimpleDisposable> Create(std::function<void()> action) {
    return std::make_shared<SimpleDisposable>(std::move(action));
  }
  void Dispose() override;

 private:
  std::function<void()> f_action;
  std::mutex f_lock;
};

}  // namespace KvSystem
