/*
 * Checks the picture operations of Graphic on tiny textures and its swap of shaders by name. Draw
 * turns a line of letters into a texture and Read turns it back, so a case is a pair of strings;
 * the operations change the texture in place between the two.
 */
#include "engine/Material.h"
#include "engine/Texture.h"
#include "graphics/Graphic.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::Texture2D;

namespace {

/// One letter a pixel, a space for a clear one; the bottom row first, "/" between rows.
Texture2D Draw(std::string_view text) {
  // Without a "/" the search gives npos, and the minimum then takes the whole length as the width.
  const int32_t width = static_cast<int32_t>(std::min(text.find('/'), text.size()));
  const int32_t height = static_cast<int32_t>(std::ranges::count(text, '/')) + 1;
  Texture2D texture(width, height);
  for (int32_t i = 0; i < width * height; i++) {
    // i / width steps over one "/" for each finished row: in "ABC/DEF", pixel 3 is at index 4, the
    // D.
    const char letter = text[static_cast<size_t>(i + i / width)];
    texture.SetPixel(i % width, i / width, {static_cast<float>(letter) / 255, 0, 0, letter == ' ' ? 0.0f : 1.0f});
  }
  return texture;
}

std::string Read(const Texture2D& texture) {
  std::string text;
  for (int32_t y = 0; y < texture.height(); y++) {
    if (y > 0) text += '/';
    for (int32_t x = 0; x < texture.width(); x++) {
      const engine::Color c = texture.GetPixel(x, y);
      // Rounding restores the letter's code that Draw divided by 255.
      text += c.a == 0 ? ' ' : static_cast<char>(std::lround(c.r * 255));
    }
  }
  return text;
}

}  // namespace

TEST(TextureToolsTest, TurnAndCut) {
  // With the bottom row first, "A/B" has B on top, so 90 turns counterclockwise; 45 leaves the
  // picture as it was.
  constexpr std::tuple<std::string_view, int32_t, std::string_view> TURNS[] = {
      {"AB", 90, "A/B"}, {"AB", 270, "B/A"}, {"AB", 180, "BA"},       {"AB", 0, "AB"},
      {"AB", 45, "AB"},  {"ABC/DEF", 90, "DA/EB/FC"}, {"ABC/DEF", 270, "CF/BE/AD"}};
  for (const auto& [from, angle, wanted] : TURNS) {
    Texture2D texture = Draw(from);
    Graphic::Rotate(texture, angle);
    EXPECT_EQ(wanted, Read(texture)) << angle;
  }

  // Clear pixels between letters stay, and a wholly clear picture is not trimmed to nothing.
  constexpr std::pair<std::string_view, std::string_view> CLEAR_BORDERS[] = {
      {"   / A /   ", "A"}, {"    /A  B/    ", "A  B"}, {"AB/CD", "AB/CD"}, {"  /  ", "  /  "}};
  for (const auto& [from, wanted] : CLEAR_BORDERS) {
    Texture2D texture = Draw(from);
    Graphic::AlphaTrimming(texture);
    EXPECT_EQ(wanted, Read(texture));
  }

  // The rect is clipped to the picture: {-1, 0, 2, 9} leaves column 0 of both rows, "A/D". One
  // that lies wholly outside changes nothing.
  constexpr std::pair<engine::Rect, std::string_view> CUTS[] = {
      {{1, 0, 2, 1}, "BC"}, {{0, 1, 1, 1}, "D"}, {{-1, 0, 2, 9}, "A/D"}, {{5, 5, 1, 1}, "ABC/DEF"}};
  for (const auto& [rect, wanted] : CUTS) {
    Texture2D texture = Draw("ABC/DEF");
    Graphic::Trimming(texture, rect);
    EXPECT_EQ(wanted, Read(texture));
  }
}

TEST(TextureToolsTest, SixteenStepsKeepTheTone) {
  Texture2D texture(16, 16);
  for (int32_t i = 0; i < 256; i++) texture.SetPixel(i % 16, i / 16, {0.5f, 0, 1, 0.3f});
  // Read back rather than taken as 0.3f, because storing may already round it, and the comparison
  // below is exact.
  const float alpha = texture.GetPixel(0, 0).a;
  Graphic::ConvertToDither4444(texture);
  float sum = 0;
  for (const engine::Color& c : texture.GetPixels()) {
    EXPECT_NEAR(std::round(c.r * 15), c.r * 15, 0.01f);
    EXPECT_EQ(0, c.g);
    EXPECT_EQ(1, c.b);
    EXPECT_EQ(alpha, c.a);
    sum += c.r;
  }
  // 0.5 * 15 is 7.5, which is no step, so pixels must mix neighbouring steps for their mean to
  // stay at 0.5.
  EXPECT_NEAR(0.5f, sum / 256, 0.01f);
}

TEST(TextureToolsTest, ReassignedShadersKeepTheQueue) {
  const auto downloaded = engine::Shader::Parse("Unlit/Texture", "code\nvec4 Pixel() { return vec4(0.0); }", "test");
  engine::Material material(downloaded);
  material.renderQueue = 2222;
  Graphic::ReassignShader(&material);
  EXPECT_EQ(engine::Shader::Find("Unlit/Texture"), material.shader());
  EXPECT_EQ(2222, material.renderQueue);
  // No shader is found under this name, so the material must keep the one it has.
  const auto unknown = engine::Shader::Parse("Nobody/Knows", "code\nvec4 Pixel() { return vec4(0.0); }", "test");
  material.SetShader(unknown);
  Graphic::ReassignShader(&material);
  EXPECT_EQ(unknown, material.shader());
}
