/*
 * Turns the backend's shared resources into handles, which later answers refresh in place. An
 * accessor finds or creates handles by unique key within its type, and a handle then reads and
 * sends messages under the Id of its resource. Each lookup builds new handles, so two lookups of
 * one key give separate objects, and an answer to one does not refresh the other.
 */
#include "backend/data/SharedResources.h"

#include "partner/ParallelFuture.h"

#include <algorithm>

namespace KvSystem::SharedResource {

using namespace Domain;
using Handle = SharedResourceAccessor::Handle;

namespace {

// Takes the first exact match, and null when there is none.
Handle FindHandle(const std::vector<Handle>& handles, const std::string& uniqueKey) {
  const auto found =
      std::ranges::find_if(handles, [&](const Handle& handle) { return handle->CurrentResource.UniqueKey == uniqueKey; });
  return found == handles.end() ? nullptr : *found;
}

}  // namespace

// The handle must be owned by a shared_ptr, since the continuation holds it through
// shared_from_this until the answer is in. Messages are replaced and not appended: after page 2
// has been read, those of page 1 are gone.
SharedResourceHandle::Future SharedResourceHandle::GetMessages(int32_t searchOrder, int32_t page, int32_t itemsPerPage) {
  const auto told = TalliskSharedResourceGetMessages(CurrentResource.Id, searchOrder, page, itemsPerPage).Start();
  return Futures::Select(told, [self = shared_from_this()](const IFuture<Response::SharedResourceMessages>& reply) {
    // An answer without a list empties the messages, so that none of an earlier page remain.
    self->CurrentMessages = reply->Result().Messages.value_or(std::vector<Response::SharedResourceMessage>());
    self->CurrentResource = reply->Result().Resource;
    return self;
  });
}

SharedResourceHandle::Future SharedResourceHandle::SentMessage(const std::string& messageValue) {
  return Futures::Select(TalliskSharedResourceSendMessage(CurrentResource.Id, messageValue).Start(),
                         [self = shared_from_this()](const IFuture<Response::SharedResourceSentMessage>& reply) {
                           self->CurrentResource = reply->Result().Resource;
                           self->LastOriginalResponse = reply->Result().OriginalResponse;
                           self->LastSentMessage = reply->Result().SentMessage;
                           return self;
                         });
}

// Copies the Id and the text instead of holding the handle, so the action may outlive it. The
// handle learns nothing of this message: LastSentMessage and CurrentResource stay as they were.
StorableDaoTransaction::Action SharedResourceHandle::MessageWithSave(std::string messageValue) const {
  return [id = CurrentResource.Id, messageValue = std::move(messageValue)](const StorableDaoTransaction::Changes& changes) {
    return TalliskSharedResource::SendMessageAndSave(id, messageValue, changes.names, changes.tables, changes.replace);
  };
}

IFuture<std::vector<Handle>> SharedResourceAccessor::GetResources(const std::vector<std::string>& uniqueKeys) const {
  return Futures::Select(TalliskGetResourcesByUniqueKeys(f_type, uniqueKeys).Start(), [](const IFuture<Response::SharedResourceList>& reply) {
    // Follows the answer's list and not the keys asked for, so callers match by UniqueKey and not
    // by position.
    std::vector<Handle> handles;
    if (reply->Result().SharedResources)
      for (const auto& resource : *reply->Result().SharedResources)
        handles.push_back(std::make_shared<SharedResourceHandle>(resource));
    return handles;
  });
}

IFuture<Handle> SharedResourceAccessor::GetResource(const std::string& uniqueKey) const {
  return Futures::Select(GetResources({uniqueKey}), [uniqueKey](const IFuture<std::vector<Handle>>& found) {
    return FindHandle(found->Result(), uniqueKey);
  });
}

IFuture<Handle> SharedResourceAccessor::CreateResourceWithUniqueKey(const Draft& draft) const {
  const auto created =
      TalliskCreateResourceWithUniqueKey(f_type, draft.uniqueKey, draft.resourceValue, draft.effectiveSeconds).Start();
  return Futures::Select(created, [](const IFuture<Response::SharedResourceResult>& reply) {
    return std::make_shared<SharedResourceHandle>(reply->Result().Resource);
  });
}

IFuture<Handle> SharedResourceAccessor::GetOrCreateResourceWithUniqueKey(const Draft& draft) const {
  // One draft yields one handle, whether found or created, so front() has something to take.
  return Futures::Select(GetOrCreateResourcesWithUniqueKeys({draft}),
                         [](const IFuture<std::vector<Handle>>& made) { return made->Result().front(); });
}

IFuture<std::vector<Handle>> SharedResourceAccessor::GetOrCreateResourcesWithUniqueKeys(const std::vector<Draft>& drafts) const {
  std::vector<std::string> uniqueKeys;
  for (const Draft& draft : drafts) uniqueKeys.push_back(draft.uniqueKey);
  // The accessor and the drafts are copied in, because the creation starts only after the lookup
  // has answered, when the caller's own may be gone.
  return Futures::Next(GetResources(uniqueKeys), [self = *this, drafts](const IFuture<std::vector<Handle>>& found) {
    std::vector<IFuture<Handle>> handles;
    for (const Draft& draft : drafts) {
      const Handle handle = FindHandle(found->Result(), draft.uniqueKey);
      // A handle that was found becomes a finished future, which keeps one future for each draft.
      // Of the drafts A, B and C with only B found, A and C are created while B stands ready in
      // the middle.
      handles.push_back(handle ? Futures::Return(handle) : self.CreateResourceWithUniqueKey(draft));
    }
    return Futures::Parallel(handles);
  });
}

}  // namespace KvSystem::SharedResource
