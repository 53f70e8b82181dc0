#pragma once

#include "backend/data/Operations.h"
#include "backend/data/Transaction.h"

#include <memory>

/// Records at the backend that several players read, write and send messages to.
namespace KvSystem::SharedResource {

/// One of them, as it was last heard of.
class SharedResourceHandle : public std::enable_shared_from_this<SharedResourceHandle> {
 public:
  using Future = IFuture<std::shared_ptr<SharedResourceHandle>>;

  explicit SharedResourceHandle(Response::SharedResource resource) : CurrentResource(std::move(resource)) {}

  Response::SharedResource CurrentResource;
  std::vector<Response::SharedResourceMessage> CurrentMessages;
  /// What came back for the message that was sent last: the whole answer as JSON, and the message as the backend keeps it.
  std::string LastOriginalResponse;
  std::optional<Response::SharedResourceMessage> LastSentMessage;

  // Each answers the handle itself. A failure changes nothing.
  Future GetMessages(int32_t searchOrder, int32_t page, int32_t itemsPerPage);
  Future SentMessage(const std::string& messageValue);
  /// Sends the message in one step with a save.
  StorableDaoTransaction::Action MessageWithSave(std::string messageValue) const;
};

/// Finds those of one type by the keys that players know.
class SharedResourceAccessor {
 public:
  using Handle = std::shared_ptr<SharedResourceHandle>;
  struct Draft {
    std::string resourceValue;
    int32_t effectiveSeconds;
    std::string uniqueKey;
  };

  explicit SharedResourceAccessor(int32_t type) : f_type(type) {}

  IFuture<std::vector<Handle>> GetResources(const std::vector<std::string>& uniqueKeys) const;
  /// Null when there is none.
  IFuture<Handle> GetResource(const std::string& uniqueKey) const;
  IFuture<Handle> CreateResourceWithUniqueKey(const Draft& draft) const;
  IFuture<Handle> GetOrCreateResourceWithUniqueKey(const Draft& draft) const;
  /// In the order of the drafts. What is missing is made at the same time.
  IFuture<std::vector<Handle>> GetOrCreateResourcesWithUniqueKeys(const std::vector<Draft>& drafts) const;

 private:
  const int32_t f_type;
};

}  // namespace KvSystem::SharedResource
