/*
 * Keeps running sums of options by property name and writes them into a child object of the
 * player. Set, Add and Clear change sums_ and have Apply write the totals to object_; a name
 * absent from sums_ is left untouched there.
 */
#include "zone/Items/PossessionBonus.h"

#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

static Ref<IESObject> EmptyObject(const char* tableId) {
  const auto row = Ref<IESClass>::New();
  row->CustomTableId = tableId;
  return Ref<IESObject>::New(row);
}

PossessionBonus::PossessionBonus(const char* tableId) : object_(EmptyObject(tableId)) {}

void PossessionBonus::Attach(FieldObject& player) { player.IES()->AddChild(object_); }

void PossessionBonus::Apply() {
  for (const auto& [name, sum] : sums_) object_->Set(name, sum);
}
void PossessionBonus::Set(Options sums) {
  sums_ = std::move(sums);
  Apply();
}
void PossessionBonus::Add(const Options& more) {
  for (const auto& [name, value] : more) sums_[name] += value;
  Apply();
}
void PossessionBonus::Clear() {
  // The zeros must be written before the map is emptied, because Apply reaches only the names
  // still in it.
  for (auto& [name, sum] : sums_) sum = 0;
  Apply();
  sums_.clear();
}

bool PossessionBonus::Counts(const IESClass& partner, std::string_view tableName) {
  // Without an ApplyGrade row the least grade is 2, so a partner with no Grade, taken as 1,
  // doesn't count.
  const auto least = IES::IESTableManager::GetClass(tableName, "ApplyGrade");
  return partner.GetIntOrDefault(ServiceCommon::IESNames::PropNames::Grade, 1) >= (least ? least->GetIntOrDefault("Value") : 2);
}

}  // namespace ZoneServerLib
