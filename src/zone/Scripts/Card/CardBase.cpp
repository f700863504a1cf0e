/*
 * Turns a card's row into stat changes on the card's own properties, and gives card scripts shared
 * helpers for buffs, nearby enemies and cooldowns. OnEquip reads the value columns, adds each
 * value to the property it is paired with and records the amount, and OnUnequip subtracts what was
 * recorded. A running cooldown is kept in the item's CoolTime: StartCooldown sets it and puts a
 * marker buff on the wearer, SetCoolDownCount lowers it, and OnEnteredMap sets it again from that
 * buff's duration.
 */
#include "zone/Scripts/Card/CardBase.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Items/ItemInstance.h"

namespace ZoneServerLib::Scripting::Cards {

using Logger::Log::Error;

static constexpr std::string_view kLogger = "CardBase";

SCRIPT(CardBase);

Ptr<FieldObject> CardBase::User() const { return Parent() ? Parent()->User() : nullptr; }

double CardBase::GetValue(int32_t index) const {
  // An index past the end counts as 0. With base 5, 2 per level and level 3 the result is 5 + 2 *
  // 3 = 11.
  const auto at = [&](const Seq<double>& list) { return index < static_cast<int32_t>(list.size()) ? list[index] : 0; };
  return at(BasePropValues) + at(PropValuePerLevels) * lvl();
}

void CardBase::OnEquip() {
  IESObject& card = IES();
  for (const std::string_view column : {"BasePropValues", "PropValuePerLevels"})
    if (!card.ContainsKey(column)) return Error(kLogger, "OnEquip Not Found {0} - {1}", column, card.ClassName());
  // Both lists are filled before the checks below, so GetValue also works for cards that change no
  // stats.
  BasePropValues = GetDoubleArray(card, "BasePropValues");
  PropValuePerLevels = GetDoubleArray(card, "PropValuePerLevels");
  const size_t count = BasePropValues.size();
  if (count != PropValuePerLevels.size() || !card.GetBoolOrDefault("IsStatChange")) return;
  if (!card.ContainsKey("PropertyNames")) return Error(kLogger, "OnEquip Not Found PropertyNames - {0}", card.ClassName());
  const auto names = GetStringArray(card, "PropertyNames");
  if (names.empty()) return;
  if (names.size() != count)
    return Error(kLogger, "OnEquip Not Correct Data Pair - PropertyNames:{0}, BasePropValues:{1}, PropValuePerLevels:{2}", names.size(),
                 count, count);
  for (size_t i = 0; i < count; ++i) {
    // The amount is stored, not worked out again later, so a level change while the card is worn
    // can't unbalance OnUnequip.
    const auto& [name, value] = added_.emplace_back(Sym(names[i]), GetValue(static_cast<int32_t>(i)));
    card.Set(name, card.GetOrDefault(name) + value);
  }
}

// Takes off the values that OnEquip added.
void CardBase::OnUnequip() {
  IESObject& card = IES();
  // The exchange empties the list, so a second call subtracts nothing.
  for (const auto& [name, value] : std::exchange(added_, {})) card.Set(name, card.GetOrDefault(name) - value);
}

void CardBase::OnEnteredMap() {
  const Str name = BuffName();
  if (const auto marker = !name.empty() && User() ? User()->FindBuff(name) : nullptr) Self()->CoolTime(marker->DurationTime());
}

void CardBase::BuffUser(std::string_view buffName, int32_t level) const {
  BuffHelper::AddWithApply(User(), buffName, {.buffLevel = level, .applyType = "Force"});
}
void CardBase::TryBuff(FieldObject& target, std::string_view buffName) const { BuffHelper::AddWithApply(User(), &target, buffName); }
void CardBase::ForceBuff(FieldObject& target, std::string_view buffName, int32_t level,
                         const Dict<Str, IESProperty>& overrideProps) const {
  BuffHelper::AddWithApply(User(), &target, buffName, {.buffLevel = level, .applyType = "Force", .overrideProps = overrideProps});
}

Seq<Ptr<FieldObject>> CardBase::EnemiesAround(double range, int32_t count, Ptr<FieldObject> except) const {
  Seq<Ptr<FieldObject>> found{empty};
  if (!User()->CurrentMap()) return found;
  // The handle comparison leaves out `except`. The caller must make sure that there is a wearer.
  for (const auto enemy : User()->EnumerateFieldCharByRelation(range, "Enemy"))
    if (static_cast<int32_t>(found.size()) < count && (!except || enemy->Handle() != except->Handle())) found.Add(enemy);
  return found;
}

Str CooldownCard::BuffName() const { return Format("BossCard_CoolDown_{0}", IES().GetStringOrDefault("SubScript")); }

bool CooldownCard::IsReady() const { return Self()->CoolTime() <= std::numeric_limits<double>::min(); }

void CooldownCard::SetCoolDownCount(double dt) {
  // The last step may go below zero, as in 0.3 - 0.5 = -0.2, which IsReady accepts too.
  if (!IsReady()) Self()->CoolTime(Self()->CoolTime() - dt);
}

void CooldownCard::StartCooldown(int32_t level) {
  Self()->CoolTime(IES().GetOrDefault("BaseCooldownTime"));
  BuffUser(BuffName(), level);
}

}  // namespace ZoneServerLib::Scripting::Cards
