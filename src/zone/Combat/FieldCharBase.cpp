/*
 * Gives a character its starting values and then, tick by tick, decides whether HP or MP is due to
 * grow. HP goes out as a heal message to the character itself, while MP is written straight into
 * the property, capped at the maximum. Both measure the interval from a last regeneration time
 * kept on the character.
 */
#include "zone/Combat/FieldCharBase.h"

#include <cfloat>
#include <cmath>

#include "base/Numbers.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FieldCharCp.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib::Scripting::FieldCharBase {

using namespace ServiceCommon::IESNames;
using namespace ScriptLib::Kv7ScriptHelper;

static constexpr int32_t kNecklaceSlot = 8;

void SetFieldCharCP(FieldObject& fc) {
  fc.Set(PropNames::HP, 1);
  fc.Set(PropNames::MP, 0);
  FieldCharCp::BindCommon(*fc.IES());
}

void SetFieldCharBaseProperty(FieldObject& fc) {
  fc.Set("IsCrowdControl", "False");
  SetRegenerateHP(fc, true);
  SetRegenerateMP(fc, true);
  // Sets 18 counters to 0, from BurningStack to TerrorStackTime.
  for (const char* counted : {"Stack", "ResistLevel", "StackTime"})
    for (const char* ailment : {"Burning", "Freeze", "Shock", "Sclerosis", "Stigmata", "Terror"}) fc.Set(std::string(ailment) + counted, 0);
  fc.Set("SwashBucklingCount", 0);
  fc.Set("TotalHitCount", 0);
  fc.Set("NoDieMode", false);
  fc.Set("CreatedTime", 0);
  for (const Str& tag : GetStringArray(fc, "CharTag")) fc.AddTag(tag);
}

void HPUpdate(FieldObject& fc) {
  if (!fc.IsAlive() || !IsRegenerateHP(fc) || !fc.CurrentMap()) return;
  const double now = fc.Time_Total();
  const bool isDue = now > fc.LastHPRegenTime() + fc.RegenHpInterval();
  double heal;
  if (!IsPC(fc)) {
    heal = fc.Get(PropNames::RegenHP);
    // A RegenHP of zero ends here, so RegenHPRatio only adds to an existing regeneration: 5 with a
    // ratio of 0.02 and 1000 MaxHP gives 25.
    if (std::abs(heal) <= DBL_MIN || !isDue) return;
    if (fc.ContainsKey("RegenHPRatio")) heal += fc.MaxHP() * fc.Get("RegenHPRatio");
    heal = ToInt(heal);
  } else if (fc.CurrentMap()->GetString("IsTown") == "TRUE") {
    // Towns ignore RegenHpInterval and give a tenth of MaxHP once more than 1 has passed.
    if (fc.HP() >= fc.MaxHP() || now <= fc.LastHPRegenTime() + 1) return;
    heal = fc.MaxHP() * 0.1;
  } else {
    if (!isDue) return;
    // With full HP the interval starts anew, so that the next loss waits for a whole one.
    if (fc.HP() >= fc.MaxHP()) return fc.LastHPRegenTime(now);
    heal = fc.Get(PropNames::RegenHP);
  }
  FieldBattleMessage::HpHeal(&fc, heal, {});
  fc.LastHPRegenTime(now);
}

void MPUpdate(FieldObject& fc) {
  if (!IsPC(fc)) return;
  const double mp = fc.Get(PropNames::MP), regen = fc.Get(PropNames::RegenSP);
  const int32_t max = fc.GetInt(PropNames::MaxMP);
  const auto restore = [&](double value) { fc.Set(PropNames::MP, std::min<double>(value, max)); };
  // Pulls MP down when MaxMP has dropped below it, even if nothing regenerates.
  restore(mp);
  const auto necklace = fc.EquippedItem(kNecklaceSlot);
  // Leaves the regeneration time alone and works on each tick, so empty MP is full after two.
  if (necklace && necklace->ClassName() == "UnlimitedMP") return restore(mp + max * 0.5);

  const Str type = fc.GetString("MPType");
  if ((type != "Mana" && type != "DivinePower") || !IsRegenerateMP(fc)) return;
  if (!(fc.Time_Total() > fc.LastSPRegenTime() + fc.RegenSpInterval())) return;
  restore(mp + regen);
  fc.LastSPRegenTime(fc.Time_Total());
}

}  // namespace ZoneServerLib::Scripting::FieldCharBase
