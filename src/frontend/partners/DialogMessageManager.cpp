#include "frontend/partners/DialogMessageManager.h"

namespace ClientLib::DialogSystem {

void DialogMessageManager::Initialize(DialogManagerType, const Str& category) { category_ = category; }
void DialogMessageManager::OnUpdate(float) {}
void DialogMessageManager::Shutdown() { category_ = ""; }

}  // namespace ClientLib::DialogSystem
