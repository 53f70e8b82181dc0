/*
 * Builds the tables that tell the engine which settings the configuration and its nested groups
 * have. The component's own table, at the end, names the groups, and every group has a table of
 * its own; `Display` and `ButtonSeDefaultFile` go one level deeper. A setting added to the header
 * has to be added to its group's table as well, or the table will not know it.
 */
#include "framework/SystemConfig.h"

namespace Orvane {

using engine::Component;
using engine::Field;

std::span<const Field> SystemConfig::Display::Fields() {
  // The array is static because the returned span only points at it; a plain local array would be
  // gone when the caller reads it. The default resolution of 640 by 1136 has a ratio of 1136 / 640
  // = 1.775, just inside the default `ratioSafedArea` limit of 1.785.
  static const Field fields[] = {FIELD(Display, resolution), FIELD(Display, ratioSafedArea),
                                 FIELD(Display, ratioRangeArea), FIELD(Display, ratioViewportArea),
                                 FIELD(Display, adjustMode)};
  return fields;
}

std::span<const Field> SystemConfig::Display::Range::Fields() {
  static const Field fields[] = {FIELD(Range, min), FIELD(Range, max)};
  return fields;
}

std::span<const Field> SystemConfig::Layer::Fields() {
  static const Field fields[] = {FIELD(Layer, default2D), FIELD(Layer, default3D), FIELD(Layer, defaultMenu),
                                 FIELD(Layer, defaultLetterBoxMask)};
  return fields;
}

std::span<const Field> SystemConfig::Sound::Fields() {
  static const Field fields[] = {FIELD(Sound, streamMax), FIELD(Sound, effectMax), FIELD(Sound, voiceMax)};
  return fields;
}

std::span<const Field> SystemConfig::ButtonSeDefaultFile::Fields() {
  static const Field fields[] = {FIELD(ButtonSeDefaultFile, valid), FIELD(ButtonSeDefaultFile, invalid)};
  return fields;
}

std::span<const Field> SystemConfig::ButtonSeDefaultFile::ButtonStatus::Fields() {
  static const Field fields[] = {FIELD(ButtonStatus, decided), FIELD(ButtonStatus, touched),
                                 FIELD(ButtonStatus, released), FIELD(ButtonStatus, repeatTouched)};
  return fields;
}

std::span<const Field> SystemConfig::Scroll::Fields() {
  static const Field fields[] = {FIELD(Scroll, fixedVelocity), FIELD(Scroll, fixedPower), FIELD(Scroll, dragThreshold)};
  return fields;
}

std::span<const Field> SystemConfig::ResourceLoader::Fields() {
  // The two times are ticks, so their length depends on `fps`: 10 ticks are a third of a second at
  // the default 30, and half of that at 60.
  static const Field fields[] = {FIELD(ResourceLoader, progressDisplayedTime),
                                 FIELD(ResourceLoader, progressDelayHideTime),
                                 FIELD(ResourceLoader, numParallelLoadingFiles)};
  return fields;
}

std::span<const Field> SystemConfig::Input::Fields() {
  static const Field fields[] = {FIELD(Input, numTouchPanels), FIELD(Input, numJoypads),
                                 FIELD(Input, buttonRepeatIntervalTime), FIELD(Input, buttonRepeatDelayTime)};
  return fields;
}

std::span<const Field> SystemConfig::Notification::Fields() {
  static const Field fields[] = {FIELD(Notification, enable), FIELD(Notification, sound), FIELD(Notification, badge),
                                 FIELD(Notification, iOSOfExtension)};
  return fields;
}

std::span<const Field> SystemConfig::WebView::Fields() {
  // The macro takes the member itself, so the spelling here has to follow the header.
  static const Field fields[] = {FIELD(WebView, enable), FIELD(WebView, finishDerayTime)};
  return fields;
}

std::span<const Field> SystemConfig::LogViewer::Fields() {
  static const Field fields[] = {FIELD(LogViewer, enable), FIELD(LogViewer, logMax),
                                 FIELD(LogViewer, limitTimeOfLogReport)};
  return fields;
}

std::span<const Field> SystemConfig::Debug::Fields() {
  static const Field fields[] = {FIELD(Debug, camera), FIELD(Debug, WindowBody), FIELD(Debug, WindowFooter),
                                 FIELD(Debug, WindowMemory)};
  return fields;
}

// The unnamed argument only selects the overload for this enum. The numbers repeat the
// enumerators' values, so a change of their order in the header must be made here too.
std::span<const engine::EnumName> NamesOf(SystemConfig::Display::AdjustMode) {
  static constexpr engine::EnumName names[] = {{"FixedWidth", 0}, {"FixedHeight", 1}};
  return names;
}

// `networkTimeOut` is in ticks: the default 120 at 30 `fps` are 4 seconds, and raising `fps` to 60
// alone would leave 2.
DEFINE_CLASS(SystemConfig, Component, "SystemConfig", FIELD(SystemConfig, fps),
             FIELD(SystemConfig, numRandomGenerators), FIELD(SystemConfig, networkTimeOut),
             FIELD(SystemConfig, display), FIELD(SystemConfig, layer), FIELD(SystemConfig, sound),
             FIELD(SystemConfig, buttonSeDefaultFile), FIELD(SystemConfig, scroll), FIELD(SystemConfig, resourceLoader),
             FIELD(SystemConfig, input), FIELD(SystemConfig, notification), FIELD(SystemConfig, webView),
             FIELD(SystemConfig, logViewer), FIELD(SystemConfig, debug))

}  // namespace Orvane
