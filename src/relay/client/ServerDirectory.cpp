/*
 * Opens a server directory in the library and asks it for relays, keeping questions back until the
 * handle has come. The open calls share ownership of the state, and whoever lets go of it last
 * disposes the handle.
 */
#include "relay/client/ServerDirectory.h"

#include "relay/client/KeloManager.h"

namespace Kelo {

using Native::KeloManager;

/// Lives until the last question is answered.
struct ServerDirectory::State : std::enable_shared_from_this<State> {
  ServerDirectoryConfig config;
  std::optional<int64_t> handle;
  std::vector<std::function<void()>> waiting;

  ~State() {
    if (handle && KeloManager::IsInstanceExist()) KeloManager::DisposeServerDirectory(*handle);
  }
};

ServerDirectory::ServerDirectory(ServerDirectoryConfig config) : f_state(std::make_shared<State>()) {
  f_state->config = std::move(config);
  KeloManager::CreateServerDirectory(f_state->config, [state = f_state](int64_t handle) {
    state->handle = handle;
    // The handle has to be set first, as each waiting question reads it.
    for (const auto& ask : std::exchange(state->waiting, {})) ask();
  });
}

const ServerDirectoryConfig& ServerDirectory::Config() const { return f_state->config; }

std::shared_ptr<ServerDirectoryRequest<ServerDirectory::Servers>> ServerDirectory::StageServers() {
  auto request = std::make_shared<ServerDirectoryRequest<Servers>>();
  // The state lasts as long as the create call that will empty this list.
  const auto ask = [request, state = f_state.get()] {
    KeloManager::StageServerList(*state->handle,
                                 [request, kept = state->shared_from_this()](std::optional<Servers> servers, int32_t status) {
                                   request->Done(std::move(servers), status);
                                 });
  };
  // `ask` holds a plain pointer to the state, since a shared one inside `waiting` would make the
  // state own itself. Once sent, the question's callback holds a shared one.
  if (f_state->handle) ask();
  else f_state->waiting.push_back(ask);
  return request;
}

}  // namespace Kelo
