#include "frontend/terminal/BeastTable.h"

#include <algorithm>

#include "base/Format.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Session.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "wire/Packet/Message/Combat.h"

namespace Terminal {

using namespace Packet::Message;
using GameCommon::HitType;
using GameCommon::HitMaskUtil::HasFlag;
using IES::IESTableManager::GetClass;

namespace {

constexpr double kPause = 20;  // seconds without a blow, after which a fight begins anew
constexpr double kPool = 1.5;  // seconds between what counts as one blow

std::optional<double> Middle(std::vector<double> values) {
  if (values.empty()) return {};
  const auto middle = values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2);
  std::ranges::nth_element(values, middle);
  return *middle;
}

}  // namespace

BeastTable::BeastTable(ClientLib::Client& client) : client_(client) {
  listening_ = client.OnPacketReceived.Subscribe([this](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    if (const auto* blow = dynamic_cast<const PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get())) Note(*blow);
    const auto* object = dynamic_cast<const PKS_ZC_SKILLOBJECT_SPAWNED*>(args.Packet.get());
    const auto row = object ? GetClass("SkillObject", object->classId) : nullptr;
    const auto skill = row ? GetClass("Skill", object->SkillDataClassId) : nullptr;
    if (!skill) return;
    const std::pair key(object->ownerHandle, row->GetStringOrDefault("EventName"));
    if (skill->GetBoolOrDefault("AreaVisible")) {
      marks_.try_emplace(key);
    } else {
      marks_.erase(key);
    }
  });
}

void BeastTable::Note(const PKS_ZC_FIELDOBJECT_DAMAGE& blow) {
  const bool isAtHero = blow.mainTargetHandle == client_.PlayerHandle;
  const auto beast = client_.GetFieldObject(isAtHero ? blow.attackerHandle : blow.mainTargetHandle);
  if (!beast || !client_.Player || !Session::IsMonster(*beast) || HasFlag(blow.hitType, HitType::HEAL)) return;
  if (!isAtHero && blow.attackerHandle != client_.PlayerHandle && !fights_.contains(beast->Handle)) return;

  const double now = client_.Clock->Now();
  Fight& fight = fights_.try_emplace(beast->Handle, now, now).first->second;
  if (std::abs(now - fight.LastBlow) > kPause) fight.Begin = now;
  fight.LastBlow = now;
  Figures& figures = kinds_[{beast->Level(), beast->ClassName()}];
  if (isAtHero) {
    if (HasFlag(blow.hitType, HitType::DOT | HitType::DODGE | HitType::MISS)) return;
    double damage = blow.damage;
    for (const int32_t extra : blow.ExtraDamages) damage += extra;
    const double percent = damage * 100 / client_.Player->MaxHP();
    const auto event = GetClass("SkillObjectEvent", blow.SkillobjectEventClassId);
    const auto mark = marks_.find({beast->Handle, event ? event->Category() : Str("")});
    if (mark == marks_.end()) return figures.Plain.push_back(percent);
    // A pool strikes every second: to stand in it is one blow.
    if (now - std::exchange(mark->second, now) < kPool && !figures.Marked.empty()) {
      figures.Marked.back() += percent;
    } else {
      figures.Marked.push_back(percent);
    }
  } else if (HasFlag(blow.hitType, HitType::DEAD)) {
    figures.HeroLevels.push_back(client_.Player->Level());
    figures.Seconds.push_back(now - fight.Begin);
    fights_.erase(beast->Handle);
  }
}

std::vector<BeastTable::Line> BeastTable::Lines() const {
  std::vector<Line> lines;
  for (const auto& [kind, figures] : kinds_)
    lines.push_back({kind.first, kind.second, figures.Seconds.size(), Middle(figures.HeroLevels), Middle(figures.Plain),
                     Middle(figures.Marked), Middle(figures.Seconds)});
  return lines;
}

Str BeastTable::Text() const {
  constexpr char kLine[] = "{0,5}  {1,-20}{2,6}{3,8}{4,9}{5,10}{6,9}\n";
  const auto show = [](const std::optional<double>& value) { return value ? Format("{0:0.0}", *value) : Str("-"); };
  std::string text = Format(kLine, "level", "beast", "hero", "felled", "plain %", "marked %", "seconds").c_str();
  for (const Line& line : Lines())
    text += Format(kLine, line.Level, line.Beast, line.HeroLevel ? Format("{0}", *line.HeroLevel) : Str("-"), line.Felled, show(line.Plain),
                   show(line.Marked), show(line.Seconds));
  return text;
}

}  // namespace Terminal
