#include "frontend/effects/FrameTables.h"

#include <algorithm>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/PackedTables.h"

namespace ovk2DFrame {

float FrameList::FrameAt(float time) const {
  const auto next = std::ranges::upper_bound(infoList, time, {}, &FrameInfo::time);
  if (next == infoList.begin()) return 0;
  const auto now = next - 1;
  const float frame = static_cast<float>(now - infoList.begin());
  if (next == infoList.end() || !next->useInterval) return frame;
  return frame + (time - now->time) / (next->time - now->time);
}

namespace FrameManager {

namespace {

using Clips = OrderedMap<Str, Ref<FrameList>>;
OrderedMap<Str, Clips> groups;

Clips Read(const Str& name) {
  Clips clips;
  const auto table = FindTable(Format("2dframe_{0}", name), "data/anim_2dframe_pack");
  if (!table) return clips;
  for (const Str& clip : table->GetCategoryList()) {
    const IES::RowList rows = table->GetByCategory(clip);
    if (rows.empty()) continue;
    const Ref<FrameList>& list = clips[clip] = Ref<FrameList>::New();
    list->infoList.emplace_back();
    for (const Ptr<IES::IESClass> row : rows)
      list->infoList.push_back({row->GetIntOrDefault("inter") == 1, static_cast<float>(row->GetOrDefault("time"))});
    list->maxFrame = static_cast<int32_t>(rows.size());
    list->realTimeLength = list->infoList.back().time;
  }
  return clips;
}

}  // namespace

Ref<FrameList> GetFrameList(const Str& name, const Str& clip) {
  if (name.empty() || clip.empty()) return {};
  if (!groups.contains(name)) groups[name] = Read(name);
  const auto* list = groups[name].Find(clip);
  return list ? *list : Ref<FrameList>();
}
void Clear() { groups.clear(); }

}  // namespace FrameManager
}  // namespace ovk2DFrame
