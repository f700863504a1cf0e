/*
 * Flattens a preset row and its ancestors into one set of values, and turns that back into the few
 * columns worth saving. Load lays the rows over the usual values with Apply; SetExtends and
 * ResetExtends do so for another parent or for none. Edits change only fields_, while row_ keeps
 * its values until Save, which clears its columns and writes back those that the rules in
 * Columns() let through.
 */
#include "frontend/tools/EditorActorInfo.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/Xml/Places.h"
#include "frontend/shell/ZelkorUtil.h"

using IES::IESClass, IES::IESTable;

namespace {

// What a column holds, and whether it is written: always, if it differs from the parent's, or only then and if it isn't what every actor
// has.
enum class Holds : uint8_t { Text, Number, Vector, Flag };
enum class Written : uint8_t { Always, Changed, Given };
struct Column {
  Str Name;
  Holds What = Holds::Text;
  Written When = Written::Given;
  const char* Usual = "";
  Str Needs = "";  // the column without which this one says nothing
};

const std::vector<Column>& Columns() {
  using enum Holds;
  using enum Written;
  // Made at the first call and never destroyed, so the reference holds until the program ends.
  static const auto& all = *new std::vector<Column>([] {
    std::vector<Column> columns{{"DeadPartsScale", Number, Given, "1"},
                                {"ConvertId", Text, Always},
                                {"HitDummy", Text, Changed},
                                {"SoundDummy", Text, Changed},
                                {"Scale", Number, Changed, "1"},
                                {"ShadowSize", Number, Changed, "0.5"},
                                {"Offset", Vector, Changed, "(0,0,0)"},
                                {"Is2D", Number, Changed, "0"},
                                {"Skin", Number, Given, "1"},
                                {"Grayscale", Number, Given, "0"},
                                {"MultiplyColor", Vector, Given, "(1,1,1)"},
                                {"AdditiveColor", Vector, Given, "(0,0,0)"},
                                {"FresnelColor", Vector, Given, "(0,0,0)"},
                                {"FresnelPower", Number, Changed, "2", "FresnelColor"}};
    for (const char* text : {"JobGender", "Voice", "DeadParts", "Root", "Animator", "Face", "Hair", "HairColor", "Eye", "Eyebrow", "Mouth",
                             "FaceDecalSkin", "FaceDecalCover"})
      columns.push_back({text});
    for (int slot = 0; slot < 10; ++slot) columns.push_back({Format("Part{0}", slot)});
    // A slot's further columns need the model's own: Attach0Pos is left out while Attach0 is
    // empty. The count of 3 also marks the effects, which alone get a Fix column, as in
    // Effect2Fix.
    for (const auto& [kind, count] : {std::pair("Attach", 10), {"Effect", 3}})
      for (int slot = 0; slot < count; ++slot) {
        const Str model = Format("{0}{1}", kind, slot);
        columns.push_back({model});
        columns.push_back({Format("{0}Parent", model), Text, Changed, "", model});
        columns.push_back({Format("{0}Pos", model), Vector, Changed, "(0,0,0)", model});
        columns.push_back({Format("{0}Rot", model), Vector, Changed, "(0,0,0)", model});
        columns.push_back({Format("{0}Scl", model), Vector, Changed, "(1,1,1)", model});
        if (count == 3) columns.push_back({Format("{0}Fix", model), Flag, Changed, "false", model});
      }
    return columns;
  }());
  return all;
}

// As it is written, so that nothing counts as changed that would read the same.
Str AsWritten(const Column& column, const IESClass& row) {
  // A missing column is read as its usual value, through a row that has just this one. So both
  // take the same formatting, and the recursion ends after one step.
  if (!row.ContainsKey(column.Name) && *column.Usual) {
    const auto usual = Ref<IESClass>::New();
    usual->Set(column.Name, column.Usual);
    return AsWritten(column, *usual);
  }
  // Three decimals at most: 1.0004 reads as 1 and so doesn't count as a change from 1.
  if (column.What == Holds::Number) return Format("{0:0.###}", row.GetOrDefault(column.Name));
  if (column.What == Holds::Flag) return row.GetBoolOrDefault(column.Name) ? "true" : "false";
  if (column.What == Holds::Text) return row.GetStringOrDefault(column.Name);
  return ZelkorUtil::Vector3ToString(ZelkorUtil::ToVector3(IES::GetVec3(row, column.Name, {})), "F3");
}
// Whether it is what every actor has.
bool IsUsual(const Column& column, const IESClass& row) { return AsWritten(column, row) == AsWritten(column, *Ref<IESClass>::New()); }

Str ParentOf(const IESClass& row) {
  const Seq<Str> parents = IES::GetStringArray(row, "Extends");
  return parents.empty() ? Str("") : parents.front();
}

}  // namespace

void EditorActorInfo::Reset() {
  fields_ = Ref<IESClass>::New();
  for (const Column& column : Columns()) fields_->Set(column.Name, column.Usual);
}

// The oldest ones first.
void EditorActorInfo::Apply(const IESClass& row, bool withParents) {
  std::vector<const IESClass*> line{&row};
  const auto table = IES::IESTableManager::Contains("ActorPresetList") ? IES::IESTableManager::GetTable("ActorPresetList") : nullptr;
  // line runs from the row up to its oldest ancestor. A parent that is already in it ends the
  // walk, so two rows that extend each other don't loop forever.
  while (withParents && table) {
    const auto parent = table->TryGet(ParentOf(*line.back()));
    if (!parent || std::ranges::find(line, parent.get()) != line.end()) break;
    line.push_back(parent.get());
  }
  // Taken from the back, so that younger rows overwrite older ones: Scale 2 in the parent and 1.2
  // in the row give 1.2. Properties that Columns() doesn't name are passed over.
  for (; !line.empty(); line.pop_back())
    for (const Column& column : Columns())
      if (const IES::IESProperty* own = line.back()->Properties().Find(Sym(column.Name))) fields_->ReplaceProperty(column.Name, *own);
}

void EditorActorInfo::Load(Ptr<IESClass> row) {
  row_ = row.get();
  Reset();
  extends_ = row ? ParentOf(*row) : Str("");
  if (row) Apply(*row, true);
}
void EditorActorInfo::SetExtends(const IESClass& parent, bool overwrite) {
  if (!row_) return;
  if (overwrite) Reset();
  extends_ = parent.ClassName();
  Apply(parent, true);
  // The row's stored values go on top again and win over the parent's. An edit not yet saved gives
  // way wherever the parent's line or the row has that column.
  if (!overwrite) Apply(*row_, false);
}
void EditorActorInfo::ResetExtends(bool keep) {
  if (!row_) return;
  extends_ = "";
  // fields_ still holds what came from the parent, and Save, finding no parent, writes it as the
  // row's own.
  if (keep) return;
  Reset();
  Apply(*row_, false);
}

bool EditorActorInfo::Save() {
  const auto table = row_ ? row_->Table() : nullptr;
  if (!table) return false;
  const auto parent = extends_.empty() ? nullptr : table->TryGet(extends_);
  // The values to write come from fields_, so the row can be emptied first; what isn't written
  // back is left to the parent.
  row_->RemoveProperty("Extends");
  for (const Column& column : Columns()) row_->RemoveProperty(column.Name);
  if (!parent) row_->Extend(Seq<Ref<IESClass>>{empty});
  if (parent) row_->Set("Extends", Format("{{{0}}}", extends_));
  for (const Column& column : Columns()) {
    const Str value = AsWritten(column, *fields_);
    // Without a parent everything counts as changed. With a parent's Scale of 1.5, a Scale of 1 is
    // written although it is the usual one, since its rule is Changed; a Skin equal to the
    // parent's is not.
    const bool isChanged = !parent || !(value == AsWritten(column, *parent));
    const auto isMissing = [&](const Str& needed) {
      return !needed.empty() &&
             std::ranges::any_of(Columns(), [&](const Column& each) { return each.Name == needed && IsUsual(each, *fields_); });
    };
    if (isMissing(column.Needs) || (column.When != Written::Always && !isChanged)) continue;
    if (column.When == Written::Given && IsUsual(column, *fields_)) continue;
    row_->Set(column.Name, value);
  }
  table->ResolveClassExtend();
  return IES::Xml::SaveRow(*row_, {.SaveClassId = true, .PropertySorting = true});
}
