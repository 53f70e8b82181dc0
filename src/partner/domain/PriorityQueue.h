#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <stdexcept>
#include <utility>

namespace T3K::Domain {

/// The smallest priority leaves first, and of equal ones the first that came.
template <class TPriority, class TValue>
class PriorityQueue {
 public:
  void Enqueue(const TPriority& priority, TValue value) {
    f_list[priority].push_back(std::move(value));
    f_count++;
  }
  /// Both throw when the queue is empty.
  TValue Dequeue() {
    TValue value = Peek();
    f_list.begin()->second.pop_front();
    if (f_list.begin()->second.empty()) f_list.erase(f_list.begin());
    f_count--;
    return value;
  }
  const TValue& Peek() const {
    if (IsEmpty()) throw std::out_of_range("the queue is empty");
    return f_list.begin()->second.front();
  }
  bool IsEmpty() const { return f_list.empty(); }
  int32_t Count() const { return f_count; }

 private:
  std::map<TPriority, std::deque<TValue>> f_list;
  int32_t f_count = 0;
};

}  // namespace T3K::Domain
