/*
 * Checks the small building blocks of the domain code against results worked out by hand. Rules
 * and sequences are probed for when they do their work as well as for what they give, by counting
 * calls or by changing the source between two walks. The route search asks its towns for neighbors
 * and distances, which come from a static map that must be filled before a search begins.
 */
#include "partner/domain/Dictionaries.h"
#include "partner/domain/DomainEvents.h"
#include "partner/domain/Lots.h"
#include "partner/domain/PriorityQueue.h"
#include "partner/domain/Route.h"
#include "partner/domain/Specification.h"

#include <gmock/gmock.h>

namespace T3K::Domain {
namespace {

using testing::ElementsAre;

struct Player : EntityBase<Player, uint32_t> {
  using EntityBase::SetId;
};
struct Coins : ComparableAmount<Coins, int32_t> {
  Coins() = default;
  explicit Coins(int32_t value) : ComparableAmount(value) {}
};
struct Score : Comparable<Score> {
  Score(int32_t own, int32_t lost) : own(own), lost(lost) {}
  // The sign orders two scores: Score(3, 2) against Score(2, 0) gives 1 - 2 = -1, hence less,
  // while against Score(1, 0) it gives 0.
  int32_t CompareTo(const Score& other) const override { return own - lost - (other.own - other.lost); }
  int32_t own, lost;
};
struct Season : EnumeratedType<Season, std::string> {
  explicit Season(std::string name) : EnumeratedType(std::move(name)) {}
};

TEST(DomainTest, RulesJoinAndAskOnlyWhatDecides) {
  using Number = Specification<int>;
  int asked = 0;
  // counted accepts whatever it is asked but leaves a trace in asked, so a zero there proves that
  // And and Or stopped once their first rule had decided.
  const Number even = Number::Of([](int n) { return n % 2 == 0; }), counted = Number::Of([&](int) { return ++asked > 0; });
  EXPECT_FALSE(even.And(counted).IsSatisfiedBy(3));
  EXPECT_TRUE(even.Or(counted).IsSatisfiedBy(4));
  EXPECT_EQ(asked, 0);
  EXPECT_TRUE(even.Not().And(Number::Always()).Or(Number::Never()).IsSatisfiedBy(3));
  EXPECT_TRUE(Number::Equal(3)
                  .HavingBy<std::string>([](const std::string& text) { return static_cast<int>(text.size()); })
                  .IsSatisfiedBy("abc"));

  std::vector<int> numbers{1, 2, 3, 4};
  // The result reads numbers anew and holds no copy, so the vector must outlive it and the change
  // to {6, 7} shows.
  const auto found = even.Filter(numbers);
  EXPECT_THAT(found.ToList(), ElementsAre(2, 4));
  numbers = {6, 7};
  EXPECT_THAT(found.ToList(), ElementsAre(6)) << "each walk begins anew";

  const auto player = std::make_shared<Player>();
  // now follows the player, while then keeps to what it found when it was made. The id is
  // therefore set after both exist, and until then the player does not match 0 either.
  const auto now = Identicated<uint32_t>(player), then = IdenticatedByAny<uint32_t>(std::vector{player});
  EXPECT_FALSE(now.IsSatisfiedBy(0));
  player->SetId(7);
  EXPECT_TRUE(now.IsSatisfiedBy(7));
  EXPECT_FALSE(then.IsSatisfiedBy(7));
}

TEST(DomainTest, AmountsAreTheirValues) {
  EXPECT_EQ(Coins(3), Coins(3));
  EXPECT_LT(Coins(2), Coins(3));
  EXPECT_LE(Coins(3), Coins(3));
  EXPECT_NE(Coins(), Coins::Null());
  EXPECT_EQ(Coins::Null(), Coins::Null());

  EXPECT_LT(Score(3, 2), Score(2, 0));
  EXPECT_GE(Score(3, 2), Score(1, 0));
  const Season spring("spring"), next("spring");
  EXPECT_EQ(spring.Value(), next.Value());
  EXPECT_TRUE(spring == spring && !(spring == next));
}

TEST(DomainTest, SequencesAreWorkedOutStepByStep) {
  const std::vector<int> list{1, 2, 3, 4}, none;
  const Sequence numbers(list);
  EXPECT_THAT(numbers.SkipLast(1).ToList(), ElementsAre(1, 2, 3));
  EXPECT_THAT(numbers.SkipLast(-1).ToList(), ElementsAre(1, 2, 3, 4));
  EXPECT_TRUE(numbers.SkipLast(10).IsEmpty());
  EXPECT_THAT(numbers.TakeLast(2).ToList(), ElementsAre(3, 4));
  EXPECT_THAT(numbers.TakeLast(10).ToList(), ElementsAre(1, 2, 3, 4));
  EXPECT_TRUE(numbers.TakeLast(0).IsEmpty());
  EXPECT_THROW(numbers.TakeLast(-1).ToList(), std::out_of_range);
  EXPECT_THAT(numbers.TakeLast(1).Repeat(2).ToList(), ElementsAre(4, 4));
  EXPECT_TRUE(Sequence(none).Repeat().IsEmpty());
  int sum = 0;
  // Repeat without a count has no end of its own here, so the loop must break: 1 + 2 + 3 + 4 + 1 +
  // 2 = 13.
  for (int each : numbers.Repeat())
    if ((sum += each) > 12) break;
  EXPECT_EQ(sum, 13);

  // 1 has 2 and 3 below it, 2 has 4 and 5.
  const auto below = [](int n) { return Sequence<int>(n < 3 ? std::vector{2 * n, 2 * n + 1} : std::vector<int>()); };
  // The walk goes level by level; following each branch down first would give 1, 2, 4, 5, 3. It
  // ends because numbers from 3 up have nothing below them.
  const auto tree = Sequence(std::vector{1}).Expand(below);
  EXPECT_THAT(tree.ToList(), ElementsAre(1, 2, 3, 4, 5));
  const auto sums = Sequence(std::vector{10, 20}).Zip(numbers, [](int a, int b) { return a + b; });
  EXPECT_THAT(sums.ToList(), ElementsAre(11, 22));

  const auto third = [](int n) { return n / 2 % 2; };  // 0, 1, 1, 0
  // 2 and 3 share the highest key, 1 and 4 the lowest; in a tie the later element wins.
  EXPECT_EQ(numbers.MaxBy(third), 3);
  EXPECT_EQ(numbers.MinBy(third), 4);
  EXPECT_EQ(numbers.MaxBy([](int n) { return n == 4 ? NAN : static_cast<float>(-n); }), 1);
  EXPECT_EQ(Sequence(none).MaxBy(third), 0);
  EXPECT_THAT(numbers.Samples(10).ToList(), testing::UnorderedElementsAre(1, 2, 3, 4));
  EXPECT_THROW(Sequence(none).Sample(), std::out_of_range);
}

TEST(DomainTest, LotsFollowTheirWeights) {
  // The absolute index is the first whose running sum exceeds the drawn number, if there is one;
  // for the relative index the number is first scaled by the total. With {0.25, 0.25} and 0.6 the
  // sum 0.5 is too small, but 0.6 * 0.5 = 0.3 falls to index 1. A number on a border belongs to
  // the next entry, as 0.25 * 4 = 1 does for {1, 3}.
  const struct {
    std::vector<float> weights;
    double drawn;
    std::optional<int32_t> absolute, relative;
  } CASES[] = {
      {{0.25f, 0.25f}, 0.2, 0, 0},      {{0.25f, 0.25f}, 0.4, 1, 0}, {{0.25f, 0.25f}, 0.6, {}, 1}, {{1, 3}, 0.25, 0, 1},
      {{0.7f, 0.7f, 0.5f}, 0.999, 1, 2}, {{0, 0}, 0.5, {}, {}},       {{}, 0.5, {}, {}},
  };
  for (const auto& each : CASES) {
    EXPECT_EQ(AbsoluteLot::IndexAt(each.weights, each.drawn), each.absolute) << each.drawn;
    EXPECT_EQ(RelativeLot::IndexAt(each.weights, each.drawn), each.relative) << each.drawn;
  }
  EXPECT_TRUE(RelativeLot().LotProbability(std::vector<float>{0, 0}));

  LottableList<std::string> list({"a", "b", "b"}, {0.5f, 0.25f, 0.125f}, "blank");
  list.Combine("a", "b");
  EXPECT_THAT(list.ProbabilityList, ElementsAre(0, 0.25f, 0.875f));
  list.ModifyByRates({"b", "b"}, {2, 0.5f});
  // a is already at 0, so this takes the last weight away and the draw has to fall back on the
  // blank.
  list.Replace("b", 0);
  EXPECT_EQ(list.Lot(), "blank");
  list.Add("c", 1);
  EXPECT_EQ(list.Lot(), "c");
}

TEST(DomainTest, EqualPrioritiesLeaveAsTheyCame) {
  PriorityQueue<int, char> queue;
  for (const auto& [priority, value] : {std::pair(2, 'a'), std::pair(1, 'b'), std::pair(2, 'c'), std::pair(1, 'd')})
    queue.Enqueue(priority, value);
  std::string order;
  while (!queue.IsEmpty()) order += queue.Dequeue();
  EXPECT_EQ(order, "bdac");
  EXPECT_EQ(queue.Count(), 0);
  EXPECT_THROW(queue.Dequeue(), std::out_of_range);
}

/// A town on a map of distances.
struct Town {
  // The key is start and end, so a road leads one way and the way back would need its own entry.
  static inline std::map<std::pair<char, char>, float> roads;

  std::vector<Town> Neighbors() const {
    std::vector<Town> towns;
    for (const auto& [ends, length] : roads)
      if (ends.first == name) towns.push_back({ends.second});
    return towns;
  }
  // Throws std::out_of_range where no road is entered, even from a town to itself, so it is meant
  // for towns that Neighbors returned.
  float DistanceTo(const Town& town) const { return roads.at({name, town.name}); }
  bool operator==(const Town&) const = default;

  char name;
};

}  // namespace
}  // namespace T3K::Domain

// A specialization of std::hash cannot stand inside T3K::Domain and has to come before the search
// that needs it, so the namespaces are closed and reopened around it. It uses the name alone, as
// equality does, so equal towns hash alike.
template <>
struct std::hash<T3K::Domain::Town> {
  size_t operator()(const T3K::Domain::Town& town) const { return static_cast<size_t>(town.name); }
};

namespace T3K::Domain {
namespace {

TEST(DomainTest, TheShortestWayIsFound) {
  Town::roads = {{{'a', 'b'}, 1}, {{'a', 'c'}, 1}, {{'b', 'd'}, 2}, {{'c', 'd'}, 2}, {{'a', 'd'}, 4}};
  const auto way = [](char to, const char* towns) {
    std::vector<Town> all;
    for (const char* name = towns; *name; name++) all.push_back({*name});
    const auto found = Dijkstra::Search<Town>(all, {'a'}, {to});
    std::string names;
    for (const Town& town : found.Path) names += town.name;
    return std::pair(names, found.TotalDistance);
  };
  // By b or by c the way is 1 + 2 = 3 long, shorter than the direct 4. The order of the list
  // decides between the two, and a town out of reach leaves just the start and an infinite
  // distance.
  EXPECT_EQ(way('d', "abcde"), std::pair(std::string("abd"), 3.0f));
  EXPECT_EQ(way('d', "acbde"), std::pair(std::string("acd"), 3.0f));
  EXPECT_EQ(way('a', "abcde"), std::pair(std::string("a"), 0.0f));
  EXPECT_EQ(way('e', "abcde"), std::pair(std::string("a"), std::numeric_limits<float>::infinity()));
}

TEST(DomainTest, DictionariesKeepTheirKindInJson) {
  const auto inner = std::make_shared<engine::Json>(engine::Json::Parse(R"({"7": 1.5, "x": "y"})").value());
  TypedDictionary<int32_t, float> numbers(inner);
  EXPECT_EQ(numbers[7], 1.5f);
  EXPECT_FALSE(numbers.TryGetValue(8));
  EXPECT_THROW(numbers.Add(7, 2), std::invalid_argument);
  EXPECT_THROW(numbers.GetValues(), std::invalid_argument);
  EXPECT_THROW(numbers.GetKeys(), std::invalid_argument);
  // Both dictionaries work on the same JSON object, so removing x here rids numbers of the entry
  // that is neither an int key nor a float value, and listing the keys works again.
  TypedDictionary<std::string, std::string>(inner).Remove("x");
  numbers.Add(9, 2);
  EXPECT_THAT(numbers.GetKeys(), ElementsAre(7, 9));

  SerializableStringStringDictionary saved(engine::OrderedMap<std::string, std::string>{{"b", "1"}, {"a", "2"}});
  const std::string text = engine::ToJson(saved);
  EXPECT_EQ(text, R"({"entries":[{"Key":"b","Value":"1"},{"Key":"a","Value":"2"}]})");
  auto read = engine::FromJson<SerializableStringStringDictionary>(text).value();
  EXPECT_EQ(*read.Entries().Find("a"), "2");
  // The public list accepts a second b; the duplicate is noticed when Entries makes a map of it.
  read.entries.push_back({"b", "3"});
  EXPECT_THROW(read.Entries(), std::invalid_argument);
}

TEST(DomainTest, EventsReachWhoeverListensToTheirKind) {
  struct Goal {
    int minute;
  };
  struct Whistle {};
  engine::World world;
  std::string heard;
  const auto listen = [&](char name) {
    return DomainEvents::RegisterCallback<Goal>([&heard, name](const Goal& goal) {
      heard += name;
      if (goal.minute > 90) throw std::runtime_error("too late");
    });
  };
  const auto first = listen('a');
  std::shared_ptr<KvSystem::IDisposable> last;
  // Registered between a and b, this removes b while the event is still on its way to it. last is
  // captured by reference because it is filled in only afterwards.
  const auto leaving = DomainEvents::RegisterCallback<Goal>([&](const Goal&) { last->Dispose(); });
  last = listen('b');
  DomainEvents::Raise(Whistle());
  EXPECT_EQ(heard, "");
  DomainEvents::Raise(Goal{10});
  EXPECT_EQ(heard, "ab") << "who leaves meanwhile hears it a last time";
  const auto again = listen('c');
  // a writes its name before it throws, and the exception keeps the event from c, so one more a is
  // all that is added.
  EXPECT_THROW(DomainEvents::Raise(Goal{91}), std::runtime_error);
  EXPECT_EQ(heard, "aba");
  // A new container forgets the registrations, so the next goal reaches nobody, and first must
  // still cope with being disposed although its container has been replaced.
  DomainEvents::Container() = std::make_shared<DomainEvents::CallbackContainer>();
  DomainEvents::Raise(Goal{10});
  first->Dispose();
  EXPECT_EQ(heard, "aba");
}

}  // namespace
}  // namespace T3K::Domain
