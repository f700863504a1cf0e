#include "frontend/dungeons/InfoIcons.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Items.h"

using IES::IESTableManager::GetClass;

void InfoIcon::Init(int32_t classId) {
  if (const auto row = GetClass(table_, classId)) Init(*row);
}
void InfoIcon::Init(const Str& className, int32_t level) {
  const auto row = GetClass(table_, className);
  if (!row) return;
  level_ = level;
  Init(*row);
}
void InfoIcon::Init(const IES::IESClass& row) {
  Object().Active(true);
  row_ = &row;
  SetItemIcon(row, BuffIcon);
}

// The first line has its values for the level, the others are as they were written.
void Slot_BuffIcon::OnClick() {
  if (!row_) return;
  std::string text;
  for (const char* key : {"Description1", "Description2", "Description3"}) {
    if (!row_->ContainsKey(key)) continue;
    text += text.empty() ? GetDescriptionCalcProperty(*row_, "Description1", level_) : Str(Format("\n{0}", IES::GetName(*row_, key)));
  }
  ItemInfoPopup(IES::GetName(*row_), text, Object().Position());
}

void Slot_MonsterIcon::OnClick() {
  if (!row_) return;
  MonsterInfoPopup({.Name = IES::GetName(*row_),
                    .Title = row_->GetStringOrDefault("TitleName"),
                    .Grade = GetDictionaryName(row_->GetStringOrDefault("MonsterGrade")),
                    .Race = row_->GetStringOrDefault("Race"),
                    .Attribute = row_->GetStringOrDefault("DefenderAttribute"),
                    .Level = level_,
                    .Place = Object().Position()});
}
