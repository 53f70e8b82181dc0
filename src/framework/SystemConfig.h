#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/Enum.h"
#include "engine/Scene.h"

namespace Orvane {

/// What the start-up object of the first scene says about the whole run. Every reader reads it live: a change is seen
/// by all.
class SystemConfig final : public engine::Component {
 public:
  DECLARE_CLASS()

  struct Display {
    /// Which side of the screen keeps the design resolution.
    enum class AdjustMode : int32_t { FixedWidth, FixedHeight };

    struct Range {
      static std::span<const engine::Field> Fields();
      float min = 0, max = 0;
    };

    static std::span<const engine::Field> Fields();
    engine::Vector2 resolution{640, 1136};
    // Limits of long side over short side: for the fixed area, for what layouts may use, and for the camera, beyond
    // which the screen shows bars.
    Range ratioSafedArea{1.333f, 1.785f};
    Range ratioRangeArea{1.333f, 1.9573f};
    Range ratioViewportArea{1.333f, 2.165f};
    AdjustMode adjustMode = AdjustMode::FixedWidth;
  };

  /// Where new objects are drawn.
  struct Layer {
    static std::span<const engine::Field> Fields();
    int32_t default2D = 8;
    int32_t default3D = 0;
    int32_t defaultMenu = 9;
    int32_t defaultLetterBoxMask = 5;
  };

  /// Numbers of channels.
  struct Sound {
    static std::span<const engine::Field> Fields();
    int32_t streamMax = 2;
    int32_t effectMax = 8;
    int32_t voiceMax = 8;
  };

  /// Sounds of enabled and of disabled buttons.
  struct ButtonSeDefaultFile {
    struct ButtonStatus {
      static std::span<const engine::Field> Fields();
      std::string decided, touched, released, repeatTouched;
    };
    static std::span<const engine::Field> Fields();
    ButtonStatus valid, invalid;
  };

  struct Scroll {
    static std::span<const engine::Field> Fields();
    float fixedVelocity = 100;
    float fixedPower = 10;
    /// Pixels that a touch moves before it drags.
    int32_t dragThreshold = 5;
  };

  struct ResourceLoader {
    static std::span<const engine::Field> Fields();
    // Ticks.
    int32_t progressDisplayedTime = 10;
    int32_t progressDelayHideTime = 10;
    int32_t numParallelLoadingFiles = 3;
  };

  struct Input {
    static std::span<const engine::Field> Fields();
    int32_t numTouchPanels = 2;
    int32_t numJoypads = 0;
    // Updates of a held button.
    int32_t buttonRepeatIntervalTime = 3;
    int32_t buttonRepeatDelayTime = 15;
  };

  struct Notification {
    static std::span<const engine::Field> Fields();
    bool enable = false, sound = false, badge = false;
    std::string iOSOfExtension = ".caf";
  };

  struct WebView {
    static std::span<const engine::Field> Fields();
    bool enable = true;
    /// Frames between the end of loading and its report.
    int32_t finishDerayTime = 50;
  };

  struct LogViewer {
    static std::span<const engine::Field> Fields();
    bool enable = true;
    int32_t logMax = 1024;
    int32_t limitTimeOfLogReport = 300;
  };

  struct Debug {
    static std::span<const engine::Field> Fields();
    int32_t camera = 0;
    std::string WindowBody, WindowFooter, WindowMemory;
  };

  /// Ticks a second, and the frames in which animation times are counted.
  int32_t fps = 30;
  int32_t numRandomGenerators = 4;
  /// Ticks that a download may take.
  int32_t networkTimeOut = 120;
  Display display;
  Layer layer;
  Sound sound;
  ButtonSeDefaultFile buttonSeDefaultFile;
  Scroll scroll;
  ResourceLoader resourceLoader;
  Input input;
  Notification notification;
  WebView webView;
  LogViewer logViewer;
  Debug debug;
};

std::span<const engine::EnumName> NamesOf(SystemConfig::Display::AdjustMode);

}  // namespace Orvane
