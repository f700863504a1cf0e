#include "zone/Combat/BuffHelper.h"

namespace ZoneServerLib::Scripting::BuffHelper {

int32_t GetHandle(IMessageTarget& sender, const Dict<Str, IESProperty>& overrideProps) { return {}; }
void Add(Ptr<IMessageTarget> sender, Ptr<IFieldObject> receiver, AddBuffMessage& message) {}
void Add(Ptr<IMessageTarget> sender, Ptr<IFieldObject> target, std::string_view buffName, const BuffOptions& options) {}
void AddWithApply(Ptr<IMessageTarget> sender, Ptr<IFieldObject> target, std::string_view buffName, const BuffOptions& options) {}
void AddBySkillName(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, std::string_view skillName) {}
bool TryRemove(Ptr<IFieldObject> target, std::string_view buffName) { return {}; }
void TryRemoveBuffGroup(Ptr<IFieldObject> target, std::string_view buffGroup) {}
void TryRemoveBuffTag(Ptr<IFieldObject> target, std::string_view buffTag) {}
void TryRemoveDeBuffRank(Ptr<IFieldObject> target, int32_t debuffRank) {}

}  // namespace ZoneServerLib::Scripting::BuffHelper
