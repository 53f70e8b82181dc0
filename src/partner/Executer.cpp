#include "partner/Executer.h"

#include <iostream>

#include "partner/Exceptions.h"
#include "partner/Unhandled.h"

namespace KvSystem {

void ReportUnhandled(std::exception_ptr error) noexcept {
  std::cerr << "unhandled error: " << ErrorText(error) << '\n';
}

std::function<void()> OrElse(std::function<void()> work, std::function<void()> dropped) {
  struct Step {
    std::function<void()> work, dropped;
    ~Step() {
      if (work) RunGuarded(dropped);
    }
  };
  return [step = std::make_shared<Step>(std::move(work), std::move(dropped))] {
    if (const auto run = std::exchange(step->work, nullptr)) run();
  };
}

}  // namespace KvSystem
