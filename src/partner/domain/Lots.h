#pragma once

#include "partner/domain/Chance.h"

#include <memory>
#include <numeric>
#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace T3K::Domain {

/// How an entry is drawn from a list of weights.
class ILotMethod {
 public:
  virtual ~ILotMethod() = default;
  /// Nothing when none is drawn.
  virtual std::optional<int32_t> LotProbability(std::span<const float> probabilityList) = 0;
};

/// The weights are probabilities. What they lack to 1 is the chance of a blank; what lies beyond 1 is never drawn.
class AbsoluteLot final : public ILotMethod {
 public:
  std::optional<int32_t> LotProbability(std::span<const float> probabilityList) override {
    return IndexAt(probabilityList, f_chance.Next());
  }

  static std::optional<int32_t> IndexAt(std::span<const float> probabilityList, double drawn) {
    float sum = 0;
    for (size_t i = 0; i < probabilityList.size(); i++)
      if (drawn < static_cast<double>(sum += probabilityList[i])) return static_cast<int32_t>(i);
    return std::nullopt;
  }

 private:
  Chance f_chance;
};

/// The weights are parts of their sum: one is always drawn.
class RelativeLot final : public ILotMethod {
 public:
  std::optional<int32_t> LotProbability(std::span<const float> probabilityList) override {
    if (probabilityList.empty()) return std::nullopt;
    if (const auto index = IndexAt(probabilityList, f_chance.Next())) return index;
    return static_cast<int32_t>(f_chance.Below(probabilityList.size()));
  }

  /// Nothing when all weights are 0.
  static std::optional<int32_t> IndexAt(std::span<const float> probabilityList, double drawn) {
    const double limit = std::accumulate(probabilityList.begin(), probabilityList.end(), 0.0) * drawn;
    double sum = 0;
    for (size_t i = 0; i < probabilityList.size(); i++)
      if (limit < (sum += static_cast<double>(probabilityList[i]))) return static_cast<int32_t>(i);
    return std::nullopt;
  }

 private:
  Chance f_chance;
};

/// Values with a weight each. `List` and `ProbabilityList` have the same length.
template <class T, class LotType = AbsoluteLot>
class LottableList {
 public:
  LottableList() = default;
  explicit LottableList(T defaultValue) : Default(std::move(defaultValue)) {}
  LottableList(std::vector<T> list, std::vector<float> probabilityList, T defaultValue = {})
      : List(std::move(list)), ProbabilityList(std::move(probabilityList)), Default(std::move(defaultValue)) {}

  std::vector<T> List;
  std::vector<float> ProbabilityList;
  /// Stands for a blank.
  T Default{};
  std::shared_ptr<ILotMethod> LotMethod = std::make_shared<LotType>();

  T Lot() const {
    const auto index = LotMethod->LotProbability(ProbabilityList);
    return index ? List.at(static_cast<size_t>(*index)) : Default;
  }
  void Add(T value, float probability) {
    List.push_back(std::move(value));
    ProbabilityList.push_back(probability);
  }
  void Replace(const T& value, float probability) {
    ForEach(value, [&](float& weight) { weight = probability; });
  }
  /// The weight of each value times its rate.
  void ModifyByRates(const std::vector<T>& valueList, const std::vector<float>& probabilityRateList) {
    for (size_t i = 0; i < valueList.size(); i++)
      ForEach(valueList[i], [&](float& weight) { weight *= probabilityRateList.at(i); });
  }
  /// Every `from` gives its weight to the last `to`. Other `to` keep theirs and count there, too.
  void Combine(const T& from, const T& to) {
    float sum = 0;
    float* target = nullptr;
    for (size_t i = 0; i < List.size(); i++) {
      if (List[i] == from) sum += std::exchange(ProbabilityList.at(i), 0.0f);
      if (List[i] != to) continue;
      target = &ProbabilityList.at(i);
      sum += *target;
    }
    if (target != nullptr) *target = sum;
  }

  auto begin() const { return List.begin(); }
  auto end() const { return List.end(); }

 private:
  template <class F>
  void ForEach(const T& value, F change) {
    for (size_t i = 0; i < List.size(); i++)
      if (List[i] == value) change(ProbabilityList.at(i));
  }
};

}  // namespace T3K::Domain
