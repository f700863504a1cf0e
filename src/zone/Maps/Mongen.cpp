#include "zone/Maps/Mongen.h"

namespace ZoneServerLib::World {

void MongenManager::LoadMongen(IESTable& genTable) {}
void MongenManager::LoadMongen(IESTable& genTable, IESClass& genCls) {}
void MongenManager::ClearMongens() {}
void MongenManager::OnUpdate(double dtSec) {}

}  // namespace ZoneServerLib::World
