/*
 * Prepares a message and reveals it tick by tick. SetMessage puts in line feeds and the player's
 * name, UpdateOutputMessage lets the typed part f_outputMessage grow, and GetOutputMessage answers
 * that part followed by the rest in a transparent colour. The typed part is cut from the start of
 * f_message, so its size marks where the rest begins.
 */
#include "ui/MessageWindow.h"

#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"

namespace Orvane {

namespace {

constexpr std::string_view UNSEEN = "<color=#00000000>";

}  // namespace

void MessageWindow::OnAwake() {
  Menu::OnAwake();
  SetName("MessageWindow");
  SetMessageSpeed(Work().localSaveData->config.messageSpeed);
  if (const auto& profile = Work().serverSaveData->profile) SetUserName(std::string(profile->name));
}

void MessageWindow::InitVariable() {
  f_message.clear(), f_outputMessage.clear();
  f_count = 0;
}

void MessageWindow::SetMessage(std::string_view message) {
  // The name goes in here, so a later SetUserName leaves this message as it is.
  f_message = ReplaceMessage(message);
  f_outputMessage.clear();
}

std::string MessageWindow::ReplaceMessage(std::string_view message) const {
  std::string text(message);
  for (const std::string_view code : {LINE_FEED_CODE_1, LINE_FEED_CODE_2})
    text = engine::Replace(text, code, LINE_FEED_CODE_DEFAULT);
  return engine::Replace(text, CODE_USER_NAME, f_userName);
}

std::string MessageWindow::GetMessageOfTagOmit(std::string_view message) {
  std::string text(message);
  for (size_t start = 0; (start = text.find('<', start)) != text.npos;) {
    const size_t end = text.find('>', start);
    if (end == text.npos) break;
    text.erase(start, end + 1 - start);
  }
  return text;
}

// Colour tags are taken out of the rest because they would override UNSEEN and show letters too
// early. Other tags stay, as they can change the width of the text.
std::string MessageWindow::GetOutputMessage() const {
  if (OutPuttedMessage()) return f_message;
  std::string rest = f_message.substr(f_outputMessage.size());
  for (const std::string_view tag : {"<color=", "</color"})
    for (size_t start = 0; (start = rest.find(tag, start)) != rest.npos;) rest.erase(start, rest.find('>', start) + 1 - start);
  return f_outputMessage + std::string(UNSEEN) + rest;
}

void MessageWindow::UpdateOutputMessage() {
  const auto length = static_cast<float>(engine::CountUnits(f_message));
  f_count += f_messageNum;
  if (f_messageNum > 0 && f_count < length) return TypeOn();
  f_outputMessage = f_message;
  f_count = length;
}

// Types until the units catch up with f_count. At one letter a tick, a 3-unit tag before "Hi" is
// typed whole in the first tick and raises f_count from 1 to 3; the second tick makes it 4 and
// types "H". A '<' that no '>' follows is typed as a plain character.
void MessageWindow::TypeOn() {
  size_t position = f_outputMessage.size();
  auto typed = static_cast<float>(engine::CountUnits(f_outputMessage));
  while (position < f_message.size() && typed < std::floor(f_count)) {
    const size_t start = position, end = f_message[start] == '<' ? f_message.find('>', start) : f_message.npos;
    if (end != f_message.npos) position = end + 1;
    else engine::NextCharacter(f_message, position);
    const std::string_view next = std::string_view(f_message).substr(start, position - start);
    const auto units = static_cast<float>(engine::CountUnits(next));
    typed += units;
    if (end == f_message.npos) continue;
    // A tag takes the time of one letter, however long it is.
    f_count += units - 1;
  }
  f_outputMessage.assign(f_message, 0, position);
}

}  // namespace Orvane
