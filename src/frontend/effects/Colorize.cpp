#include "frontend/effects/Colorize.h"

void Colorize::Add(Type, const ColorInfo&, bool) {}
void Colorize::Remove(int32_t, Type, bool) {}
void Colorize::ClearList(Type, bool) {}
void Colorize::Clear(bool) {}
int32_t Colorize::Count(Type) const { return 0; }
bool Colorize::IsProgressing() const { return false; }
void Colorize::SetDefault(Type, const engine::Color&) {}
void Colorize::ClearDefault() {}
void Colorize::Reset() {}
void Colorize::CheckMaterials() {}
