/*
 * Keeps a script's puppets in one list that is also their order from back to front. Puppets are
 * found by the number given in Add or by their ID in the tables. SetOrder moves an entry and then
 * hands out the draw priorities anew along the list.
 */
#include "script/story/PuppetStage.h"

#include "framework/Define.h"
#include "masterdata/Home.h"
#include "script/story/Puppet.h"

#include <algorithm>

namespace Orvane {

void PuppetStage::Add(Puppet* puppet, int32_t index) {
  if (index < 0) index = static_cast<int32_t>(f_puppetInfoList.size());
  if (Find(index) == nullptr) f_puppetInfoList.push_back({puppet, index});
}

Puppet* PuppetStage::Find(int32_t index) const {
  const auto found = std::ranges::find(f_puppetInfoList, index, &ScriptPuppetInfo::index);
  return found != f_puppetInfoList.end() ? found->puppet.get() : nullptr;
}

PuppetStage::Puppets PuppetStage::GetPuppets() const {
  Puppets puppets;
  for (const ScriptPuppetInfo& info : f_puppetInfoList)
    if (info.puppet != nullptr) puppets.push_back(info.puppet);
  return puppets;
}

Puppet* PuppetStage::FindCharacter(int32_t characterID) const {
  for (Puppet* puppet : GetPuppets())
    if (puppet->GetInfo() != nullptr && puppet->GetInfo()->ID == characterID) return puppet;
  return nullptr;
}

bool PuppetStage::IsIdle() const { return std::ranges::all_of(GetPuppets(), &Puppet::IsIdle); }

void PuppetStage::SetOrder(const Puppet* puppet, int32_t order) {
  const auto from = std::ranges::find(f_puppetInfoList, puppet, [](const ScriptPuppetInfo& info) { return info.puppet.get(); });
  if (puppet == nullptr || from == f_puppetInfoList.end()) return;
  // The entry was found, so the list is not empty and the upper bound is at least 0. PutInFront
  // relies on the clamp, as it passes the size.
  const auto to = f_puppetInfoList.begin() + std::clamp(order, 0, static_cast<int32_t>(f_puppetInfoList.size()) - 1);
  if (from == to) return;
  // Moving A to place 2 in A B C D gives B C A D: only the entries between the two places shift.
  if (from < to) std::rotate(from, from + 1, to + 1);
  else std::rotate(to, from, from + 1);
  int32_t drawPriority = Define::DRAW_PRIORITY_SCRIPT_PUPPET;
  for (const ScriptPuppetInfo& info : f_puppetInfoList) {
    if (info.puppet != nullptr) info.puppet->SetDrawPriority(drawPriority);
    drawPriority += 10;
  }
}

}  // namespace Orvane
