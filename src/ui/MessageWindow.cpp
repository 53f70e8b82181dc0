#include "ui/MessageWindow.h"

#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"

namespace Orvane {

namespace {

int32_t CountLines(std::string_view text) { return 1 + static_cast<int32_t>(std::ranges::count(text, '\n')); }

/// "</color>" for "<color=#FF0000>", nothing for a tag that ends another.
std::string EndOfTag(std::string_view tag) {
  if (tag.find('/') != tag.npos) return {};
  return "</" + std::string(tag.substr(1, std::min(tag.find('='), tag.size() - 1) - 1)) + ">";
}

}  // namespace

void MessageWindow::OnAwake() {
  Menu::OnAwake();
  SetName("MessageWindow");
  SetMessageSpeed(Work().localSaveData->config.messageSpeed);
  if (const auto& profile = Work().serverSaveData->profile) SetUserName(std::string(profile->name));
}

void MessageWindow::InitVariable() {
  f_message.clear(), f_outputMessage.clear(), f_addLineFeed.clear();
  f_maxLineFeed = -1;
  f_count = 0;
}

void MessageWindow::SetMessage(std::string_view message) {
  f_message = ReplaceMessage(message);
  f_tag.clear(), f_outputMessage.clear();
  f_maxLineFeed = CountLines(GetMessageOfTagOmit(f_message)) + 1;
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

void MessageWindow::UpdateOutputMessage() {
  const auto length = static_cast<float>(engine::CountUnits(f_message));
  f_count += f_messageNum;
  if (f_count >= length) {
    f_outputMessage = f_message;
    f_count = length;
    f_addLineFeed.clear(), f_tag.clear();
    return;
  }
  if (f_messageNum > 0) TypeOn();
  else f_outputMessage = f_message, f_count = length;
  UpdateAddNumLine();
}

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
    f_tag = EndOfTag(next);
  }
  f_outputMessage.assign(f_message, 0, position);
}

void MessageWindow::UpdateAddNumLine() {
  f_addLineFeed.assign(static_cast<size_t>(std::max(f_maxLineFeed - CountLines(f_outputMessage), 0)), '\n');
}

}  // namespace Orvane
