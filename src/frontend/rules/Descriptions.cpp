/*
 * Builds the texts of skills, buffs, stats and bonuses from table rows. A description passes
 * through Fill twice: braces are replaced by values first, then brackets are calculated and
 * rounded, so that formulas see plain numbers. The shorter functions choose the column, level,
 * rank or target and hand over to GetDescriptionValueFormat. Stat values and bonuses take paths of
 * their own, with formats that come partly from the code and partly from the rows.
 */
#include "frontend/rules/Descriptions.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Text.h"

using IES::IESTableManager::GetClass;

namespace {

// Each "{...}" or the like becomes what `fill` makes of its inside.
template <class F>
std::string Fill(std::string_view text, char open, char close, F fill) {
  std::string out;
  while (true) {
    // Without an opening sign `begin` is npos; the min then starts the second search at the end,
    // where it fails too. One check thus covers both a missing opening and a missing closing sign,
    // and the rest of the text is kept as it is.
    const size_t begin = text.find(open), end = text.find(close, std::min(begin, text.size()));
    if (end == std::string_view::npos) return out.append(text);
    out.append(text.substr(0, begin));
    out.append(fill(text.substr(begin + 1, end - begin - 1)));
    // Goes on behind the closing sign, so what `fill` returned is not searched again.
    text.remove_prefix(end + 1);
  }
}

// "[ffcb5d]" and "[-]" colour what stands between them.
bool IsColorTag(std::string_view inside) {
  // The length must be exactly six: "[fff]" is not a colour and would be calculated.
  return inside == "-" || (inside.size() == 6 && inside.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos);
}

// Numbers with + - * / % and parentheses. Anything else makes the result NaN.
double Calculate(std::string_view formula) {
  // The formula is evaluated as XPath, whose arithmetic has the same precedence and parentheses.
  // number() makes the result a number whatever the expression yields.
  std::string query = "number(";
  for (const char c : formula) {
    if (c == '/') {
      // In XPath "/" separates the steps of a path; division is "div" and the remainder "mod".
      query += " div ";
    } else if (c == '%') {
      query += " mod ";
    } else if (c == '+' || c == '-' || c == '*') {
      // The spaces keep "-" an operator, since XPath allows it inside names.
      query.append({' ', c, ' '});
    } else {
      query += c;
    }
  }
  query += ')';
  try {
    // The document is empty, so a word left in the formula selects no node and becomes NaN.
    return pugi::xpath_query(query.c_str()).evaluate_number(pugi::xml_document());
  } catch (const pugi::xpath_exception& error) {
    // A formula that can't be parsed throws. It is logged, and -9999 goes on to be rounded and
    // shown like other results.
    Logger::Log::Error("Descriptions", "\"{0}\": {1}", formula, error.what());
    return -9999;
  }
}

// The rule names steps, such as "(ROUNDUP,1)"; each goes on with what the last one has left.
std::string Round(double value, std::string_view rule) {
  // Without a rule the result becomes a whole number.
  if (rule.empty()) return G15(RoundHalfEven(value));
  std::string text;
  // Fill serves here to visit the steps; the text it returns is dropped, and the lambda changes
  // `value` and `text` instead.
  Fill(rule, '(', ')', [&](std::string_view step) {
    const auto parts = Split(step, ',');
    int32_t digits = -1;
    // A bad step is logged and skipped, leaving the value as it was. If no step is valid, or the
    // rule has no parentheses, the text stays empty.
    if (parts.size() < 2 || !TryParse(parts[1], digits) || digits < 0 || digits > 15) {
      Logger::Log::Error("Descriptions", "\"{0}\" is no rounding.", rule);
      return "";
    }
    // With "(ROUNDUP,1)", 12.34 is scaled to 123.4, raised to 124 and divided back to 12.4.
    const double scale = std::pow(10, digits);
    if (parts[0] == "ROUNDUP") value = std::ceil(value * scale) / scale;
    // Cuts towards zero, while ROUNDUP goes towards the greater number: with 0 digits, -1.5
    // becomes -1 in both.
    if (parts[0] == "ROUNDDOWN") value = std::trunc(value * scale) / scale;
    // A step with another name is just rounded here. That changes the text alone; the next step
    // still gets the unrounded value.
    text = G15(RoundHalfEven(value, digits));
    return "";
  });
  return text;
}

std::string PropertyText(const IES::IPropertyView& row, std::string_view name) {
  const IES::IESProperty value = row.GetPropertyOrEmpty(name);
  // An empty text becomes "0", so that "{Ratio} * 2" turns into "0 * 2" and the operand isn't
  // missing.
  const Str text = value.Type() == IES::ValueType::Number ? Str(Format("{0}", ToInt(row.Get(name)))) : row.GetStringOrDefault(name);
  return std::string(text.empty() ? "0" : text.view());
}

}  // namespace

Str GetDescriptionStringProperty(const IES::IPropertyView& row, std::string_view column, std::string_view tagColor) {
  return GetDescriptionStringFormat(row, row.GetStringOrDefault(column), tagColor);
}
Str GetDescriptionStringFormat(const IES::IPropertyView& row, std::string_view description, std::string_view tagColor) {
  // A single pass: brackets stay as they are, and an empty property leaves nothing behind, not "0"
  // as in PropertyText.
  return Fill(description, '{', '}', [&](std::string_view name) {
    const Str value = row.GetStringOrDefault(name);
    return tagColor.empty() ? std::string(value) : Format("[{0}]{1}[-]", tagColor, value);
  });
}

Str GetDescriptionCalcProperty(const IES::IPropertyView& row, std::string_view column, int32_t level, bool isTagColor) {
  // Passes rank 0 and no target, so "{Rank}" becomes "0" and the status is the player's.
  return GetDescriptionValueFormat(row, row.GetStringOrDefault(column), level, 0, isTagColor);
}
Str GetDescriptionCalcPropertyWithTarget(const IES::IPropertyView& row, std::string_view column, int32_t level, int32_t rank,
                                         bool isTagColor, Ptr<const IES::IPropertyView> target) {
  return GetDescriptionValueFormat(row, row.GetStringOrDefault(column), level, rank, isTagColor, target);
}

Str GetDescriptionValueFormat(const IES::IPropertyView& row, std::string_view description, int32_t level, int32_t rank, bool isTagColor,
                              Ptr<const IES::IPropertyView> target) {
  const Ref<ClientLib::FieldObject>& player = client().Player;
  // The target goes before the player. Both may be null; the status names are then read from the
  // row like other properties.
  const Ptr<const IES::IPropertyView> who = target ? target : Ptr<const IES::IPropertyView>(player.get());
  const std::string filled = Fill(description, '{', '}', [&](std::string_view key) -> std::string {
    // The part after the colon is first tried as a column of this row. If that column holds
    // "Poison", "{Buff:Column}" names the same buff as "{Buff:Poison}"; if it is empty, the part
    // itself is the class name. An unknown class leaves an empty text.
    if (const auto parts = Split(key, ':'); parts.size() > 1) {
      const Str name = row.GetStringOrDefault(parts[1]);
      const auto named = GetClass(parts[0], name.empty() ? parts[1] : name.view());
      return std::string(named ? IES::GetName(*named) : Str(""));
    }
    // Tested before the row, so a row's own "Level" or "Rank" column isn't reached.
    if (key == "Level") return Format("{0}", level);
    if (key == "Rank") return Format("{0}", rank);
    if (who && (key == "PlayerAttackPower" || key == "MaxHP"))
      return std::string(who->GetStringOrDefault(key == "MaxHP" ? key : "AttackPower"));
    // The target's value keeps its fraction; the player's goes through ToInt.
    if (who && key == "RegenHP") return target ? G15(who->GetOrDefault(key)) : Format("{0}", ToInt(who->GetOrDefault(key)));
    if (player && !target && key == "PlayerLevel") return Format("{0}", player->Level());
    return PropertyText(row, key);
  });
  // The second pass. With Ratio 15 and level 3, "[(ROUNDUP,1):{Ratio} * {Level}]" has become
  // "(ROUNDUP,1):15 * 3", which gives 45.
  return Fill(filled, '[', ']', [&](std::string_view inside) -> std::string {
    // Colour tags use the same brackets and must be put back unchanged before anything is
    // calculated.
    if (IsColorTag(inside)) return Format("[{0}]", inside);
    const auto parts = Split(inside, ':');
    const bool hasRule = parts.size() > 1;
    // `hasRule` serves as the index: the formula is part 1 behind a rule, else part 0.
    const std::string value = Round(Calculate(parts[hasRule]), hasRule ? parts[0] : "");
    return isTagColor ? Format("[ffcb5d]{0}[-]", value) : value;
  });
}

Str GetBuffDescriptionForFamilyItem(const IES::IPropertyView& familyItem) {
  const auto buff = GetClass("Buff", familyItem.GetStringOrDefault("Buff"));
  return buff ? GetDescriptionCalcProperty(*buff, "Description1", familyItem.GetIntOrDefault("BuffLevel")) : Str("");
}

Str GetSkillDesc(const IES::IPropertyView& skill, int32_t level, int32_t rank, Ptr<const IES::IPropertyView> target) {
  std::string lines;
  // The order here is the order of the lines. Empty columns add neither a line nor a break.
  for (const std::string_view column :
       {"DescriptionCooldown", "DescriptionSP", "DescriptionType", "DescriptionTarget", "Description", "DescriptionBoost"}) {
    const Str text = GetDescriptionCalcPropertyWithTarget(skill, column, level, rank, true, target);
    if (text.empty()) continue;
    if (!lines.empty()) lines += '\n';
    if (column == "Description") {
      // Left without a colour around it, so that the tags inside it decide.
      lines += text;
    } else if (column == "DescriptionBoost") {
      lines += Format("[FFD100][{0}][-] {1}", Text(1782), text);
    } else {
      lines += Format("[65ff47]{0}[-]", text);
    }
  }
  return lines;
}

Str GetStatValue(std::string_view statName, double value) {
  if (statName == "AttackSpeed" || statName == "MoveSpeed") return Format("{0:f2}", value);
  if (statName == "BlockingDamageRatio") return Format("{0:f0}%", value * 100);
  // Shows what is saved: a ratio of 0.8 gives "20%".
  if (statName == "ConsumeMPRatio") return Format("{0:f0}%", (1 - value) * 100);
  // Already in percent, unlike the ratios above, so not multiplied by 100.
  if (statName == "CriticalHit" || statName == "CriticalResist") return Format("{0:f0}%", value);
  return Format("{0:f0}", value);
}
Str GetStatValue(Ptr<const IES::IESClass> stat, double value) {
  if (!stat) return Format("{0:f0}", value);
  // Attack power is shown as a range whose lower end is rounded up: with a ratio of 0.8, 101 gives
  // 80.8 and so "81 〜 101". Without the constant it is formatted like other stats.
  if (const auto least = stat->ClassName() == "AttackPower" ? GetClass("SystemConstant", "MinAttackPowerRatio") : nullptr)
    return Format("{0} 〜 {1}", std::ceil(least->GetOrDefault("Value") * value), value);
  const Str decimals = stat->GetStringOrDefault("DecimalPoint");
  // The inner Format builds the format itself: "f1" becomes "{0:f1}", which then formats the
  // value. The unit follows without a space.
  return Format("{0}{1}", Format(Format("{{0:{0}}}", decimals.empty() ? "f0" : decimals), value), stat->GetStringOrDefault("Unit"));
}

// A negative number brings its own sign; zero becomes "+0".
Str Signed(double value) { return Format(value < 0 ? "{0}" : "+{0}", value); }

namespace {

// Calls `add` with the text of each bonus that has a row, and whether it is a loss that is to be seen.
template <class F>
void ForEachBonus(const Dict<Str, int32_t>& bonuses, F add) {
  for (const auto& [name, value] : bonuses) {
    const auto row = GetClass("CP", name);
    if (!row) continue;
    const Str format = row->GetStringOrDefault("Description"), signedValue = Signed(value);
    // Without a description the name itself is shown, and a negative value is then not reported as
    // a loss.
    add(format.empty() ? Str(Format("{0} {1}", name, signedValue)) : Str(Format(format, signedValue)), value < 0 && !format.empty());
  }
}

}  // namespace

Str GetCPDescriptionBracket(const Dict<Str, int32_t>& bonuses) {
  // A null dictionary gives no text, while an empty one, or one whose names have no rows, gives
  // "()".
  if (bonuses.IsNull()) return "";
  std::string line = "(";
  ForEachBonus(bonuses, [&](const Str& bonus, bool) {
    // More than the opening parenthesis means that a bonus already stands there.
    if (line.size() > 1) line += ", ";
    line += bonus;
  });
  return line + ")";
}
Str GetCPDescriptionAddLine(const Dict<Str, int32_t>& bonuses) {
  std::string lines;
  ForEachBonus(bonuses, [&](const Str& bonus, bool isLoss) {
    lines += isLoss ? AppendColor(bonus, LabelColorType::LightRed) : bonus;
    lines += '\n';
  });
  return lines;
}
