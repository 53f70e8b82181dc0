#pragma once

#include "engine/Drawing.h"

#include <gtest/gtest.h>

#include <cstdlib>

/// For tests that look at small pictures by the mean colours of their regions.
namespace engine {

inline constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

inline Color Mean(const Texture2D& picture, int x, int y, int width, int height) {
  Color sum{0, 0, 0, 0};
  for (int row = y; row < y + height; ++row)
    for (int column = x; column < x + width; ++column) sum = sum + picture.GetPixel(column, row);
  return sum * (1.0f / static_cast<float>(width * height));
}

inline testing::AssertionResult IsNear(const Color& is, const Color& wanted, float distance = 0.02f) {
  if (std::abs(is.r - wanted.r) <= distance && std::abs(is.g - wanted.g) <= distance && std::abs(is.b - wanted.b) <= distance)
    return testing::AssertionSuccess();
  return testing::AssertionFailure() << "is " << is.r << ", " << is.g << ", " << is.b;
}

/// 64 by 64 pixels of a real device, without a display.
class PictureTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    drawing = MakeDrawing({.title = "Test", .width = 64, .height = 64, .offscreen = true});
  }
  static void TearDownTestSuite() { drawing = nullptr; }
  void SetUp() override { ASSERT_NE(drawing, nullptr); }

  static inline std::unique_ptr<Drawing> drawing;
};

}  // namespace engine
