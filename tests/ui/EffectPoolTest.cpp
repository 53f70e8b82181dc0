/*
 * Checks that pooled lists come back emptied with their capacity kept, and that an object pool
 * runs its callbacks, keeps its counts and reports a double release.
 */
#include "ui/UIEffectPool.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(EffectPoolTest, ListsComeEmptyAndAreUsedAgain) {
  engine::World world;
  std::string errors;
  world.reportError = [&errors](std::string_view error) { errors += error; };
  const auto first = UIEffectListPool<int>::Get(), second = UIEffectListPool<int>::Get();
  EXPECT_NE(first, second);
  first->assign(100, 7);
  UIEffectListPool<int>::Release(first);
  EXPECT_EQ(UIEffectListPool<int>::Get(), first);
  EXPECT_TRUE(first->empty());
  EXPECT_GE(first->capacity(), 100u);

  UIEffectObjectPool<std::string> pool([](std::string& text) { text += "got "; }, [](std::string& text) { text += "back "; });
  const auto text = pool.Get();
  pool.Get(), pool.Get();
  pool.Release(text);
  // Only the first Get and its Release have touched this string.
  EXPECT_EQ(*text, "got back ");
  EXPECT_EQ(pool.countAll, 3);
  EXPECT_EQ(pool.countActive(), 2);
  EXPECT_EQ(errors, "");
  pool.Release(text);
  EXPECT_EQ(errors, "Internal error. Trying to destroy object that is already released to pool.");
  // The second release is reported but still counted, so one object makes two inactive.
  EXPECT_EQ(pool.countInactive(), 2);
}
