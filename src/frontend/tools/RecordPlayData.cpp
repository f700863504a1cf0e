/*
 * Keeps a growing XML file for each hero, with one "class" element for every time its state was
 * saved. SaveCharInfo opens the file or starts a new one, has Now gather the state from the
 * client, lets Write append it and then writes the whole document again. LoadCharInfo goes the
 * other way and turns each element back into a CharInfo through Read. Write and Read share the
 * tables kTexts and kSlots, so an entry added there is both saved and loaded. Saving logs its
 * errors, while loading passes them on to the caller.
 */
#include "frontend/tools/RecordPlayData.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "engine/PlayerPrefs.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"

namespace RecordPlayData {
namespace {

// The index is the slot number by which Now asks for equipment and the place in itemList, so the
// order matters. The names are attribute names as well: after a renaming, records already in a
// file would load that slot as empty.
constexpr const char* kSlots[] = {"Weapon", "SubWeapon", "Shirts", "Pants", "Gloves", "Boots", "Bracelet1", "Bracelet2", "Necklace"};

// Names come from other people, too: one that isn't a plain part of a path is no file name.
std::string PathOf(const Str& character) {
  const std::string_view name = character;
  // The size counts bytes, so a name in multi-byte letters reaches the limit with fewer letters.
  // The cast matters where char is signed: the bytes of such letters would be negative there and
  // pass for control characters.
  const bool isPlain = !name.empty() && name.size() < 200 &&
                       std::ranges::none_of(name, [](char c) { return c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' '; });
  if (!isPlain) throw Error(Format("\"{0}\" can't name a file.", character));
  return Format("{0}/../playdata_{1}.xml", engine::Application::DataPath, character).c_str();
}

// The attributes of a record, in the order in which they stand there.
constexpr std::pair<const char*, Str CharInfo::*> kTexts[] = {{"ClassName", &CharInfo::ClassName},
                                                              {"JobName", &CharInfo::JobName},
                                                              {"Name", &CharInfo::Name},
                                                              {"OverAllPoint", &CharInfo::OverAllPoint},
                                                              {"TotalGainEquipItem", &CharInfo::TotalGainEquipItem},
                                                              {"PlayTime", &CharInfo::PlayTime},
                                                              {"Time", &CharInfo::Time},
                                                              {"Quest", &CharInfo::QuestName},
                                                              {"QuestExp", &CharInfo::QuestExp},
                                                              {"QuestMoney", &CharInfo::QuestMoney},
                                                              {"QuestBonusTP", &CharInfo::QuestBonusTp},
                                                              {"Level", &CharInfo::Level},
                                                              {"Exp", &CharInfo::Exp},
                                                              {"JobLevel", &CharInfo::JobLevel},
                                                              {"JobExp", &CharInfo::JobExp},
                                                              {"MonsterKillCount", &CharInfo::MonsterKillCount},
                                                              {"Zone", &CharInfo::CurrentZone},
                                                              {"TP", &CharInfo::TP},
                                                              {"BonusTP", &CharInfo::BonusTP},
                                                              {"GameMoney", &CharInfo::GameMoney},
                                                              {"TotalGameMoney", &CharInfo::TotalGameMoney}};

// "name,number;" for each.
std::string Listed(const OrderedMap<Str, Str>& numbers) {
  // Levels 3 for Fire and 1 for Heal give "Fire,3;Heal,1;", the form that ReadList takes apart
  // again.
  std::string text;
  for (const auto& [name, number] : numbers) text += Format("{0},{1};", name, number);
  return text;
}
OrderedMap<Str, Str> ReadList(std::string_view text) {
  OrderedMap<Str, Str> numbers;
  // Cuts at the last comma, so a name may hold commas itself: "a,b,3" gives the name "a,b" and the
  // number 3. A piece without a comma, such as an empty one after the last semicolon, is skipped.
  for (const std::string_view piece : Split(text, ';'))
    if (const size_t comma = piece.rfind(','); comma != piece.npos) numbers[piece.substr(0, comma)] = piece.substr(comma + 1);
  return numbers;
}

// Gathers everything but the quest fields, which stay empty for SaveCharInfo to fill in.
CharInfo Now(const ClientLib::FieldObject& player) {
  const auto grouped = [](double value) -> Str { return Format("{0:n0}", value); };
  // The counters lie in the preferences under the player's name followed by the counter's, as in
  // "HeroGainItem" for a player called Hero. The kills stand under the bare name, hence the empty
  // counter below.
  const auto counted = [&player](const char* counter) { return engine::PlayerPrefs::GetInt(Format("{0}{1}", player.Name, counter)); };
  const auto job = client().Character->Job();
  const auto& family = *client().FamilyData;
  // Designated initializers must follow the order in which CharInfo declares its fields, so a
  // field moved there has to move here too.
  CharInfo info{.ClassName = player.ClassName(),
                .JobName = player.JobName(),
                .Name = player.Name,
                .OverAllPoint = player.GetStringOrDefault("OverAllPoint"),
                .TotalGainEquipItem = Format("{0}", counted("GainItem")),
                .PlayTime = Format("{0} 분", counted("PlayTime")),
                .Time = DateTime::Now().ToString("yyyy-MM-dd-HH-mm-ss"),
                .Level = Format("{0}", player.Level()),
                .Exp = grouped(player.GetOrDefault("Exp")),
                .JobLevel = grouped(job ? job->GetOrDefault("JobLevel") : 0),
                .JobExp = grouped(job ? job->GetOrDefault("JobExp") : 0),
                .MonsterKillCount = Format("{0}", counted("")),
                .CurrentZone = ZoneBuilder::ZoneName(),
                .TP = grouped(family.Tp),
                .BonusTP = grouped(family.BonusTp),
                .GameMoney = grouped(family.GameMoney),
                .TotalGameMoney = grouped(counted("TotalGameMoney"))};
  for (const auto& [id, ability] : client().Character->Abilities())
    info.AbilityList[ability->ClassName()] = Format("{0}", ability->Level());
  // Every slot adds an entry, worn or not, so that itemList is as long as kSlots. An empty slot,
  // or a handle the inventory doesn't know, keeps the defaults "-" and "0".
  for (int32_t slot = 0; slot < static_cast<int32_t>(std::size(kSlots)); ++slot) {
    const int32_t* handle = client().Character->EquipSlots().Find(slot);
    const auto item = handle ? client().ItemInventory->FindByHandle(*handle) : nullptr;
    auto& worn = info.itemList.emplace_back();
    if (item) worn = {item->Name(), Format("{0}", item->GetIntOrDefault("Level"))};
  }
  // Adds up as numbers first and turns them into text afterwards, because one item can lie in
  // several stacks: stacks of 5 and 7 are recorded as 12.
  OrderedMap<Str, int64_t> items;
  for (const auto& item : *client().ItemInventory) items[item->Name()] += item->StackCount();
  for (const auto& [name, count] : items) info.invenItemList[name] = Format("{0}", count);
  return info;
}

// Needs an itemList with an entry for each of kSlots, since it is indexed without a check. Now
// provides that.
void Write(pugi::xml_node node, const CharInfo& info) {
  const auto set = [&node](const char* name, const Str& value) { node.append_attribute(name) = value.c_str(); };
  for (const auto& [name, text] : kTexts) set(name, info.*text);
  set("Ability", Listed(info.AbilityList));
  for (size_t slot = 0; slot < std::size(kSlots); ++slot) {
    set(kSlots[slot], info.itemList[slot].Name);
    set(Format("{0}_Level", kSlots[slot]).c_str(), info.itemList[slot].Level);
  }
  set("Inventory", Listed(info.invenItemList));
}
// An attribute that isn't there reads as empty text in pugixml, so a record with fewer attributes
// still loads, with those fields empty. For equipment that means "" and not the defaults of Item.
CharInfo Read(const pugi::xml_node& node) {
  CharInfo info;
  for (const auto& [name, text] : kTexts) info.*text = node.attribute(name).value();
  info.AbilityList = ReadList(node.attribute("Ability").value());
  for (const char* slot : kSlots)
    info.itemList.push_back({node.attribute(slot).value(), node.attribute(Format("{0}_Level", slot).c_str()).value()});
  info.invenItemList = ReadList(node.attribute("Inventory").value());
  return info;
}

// False if there is no such file yet.
bool Open(pugi::xml_document& document, const std::string& path) {
  if (!std::filesystem::exists(path)) return false;
  // With parse_full the declaration, comments and the like stay in the document. The default would
  // drop them, and the next save would write the file without them.
  if (const auto result = document.load_string(ReadFile(path).c_str(), pugi::parse_full); !result) throw Error(result.description());
  return true;
}

}  // namespace

void SaveCharInfo(const Str& questName, const Str& questExp, const Str& questMoney, const Str& questTP) {
  const auto& player = client().Player;
  // The player is checked before anything else, because both the path and the record need it.
  if (engine::Application::Platform != engine::Application::PlatformKind::Editor || !player) return;
  try {
    // Earlier records stay in the file.
    const std::string path = PathOf(player->Name);
    pugi::xml_document document;
    // Only a new file gets a declaration here. One that exists brings its own along from parsing.
    if (!Open(document, path)) {
      pugi::xml_node declaration = document.append_child(pugi::node_declaration);
      declaration.append_attribute("version") = "1.0";
      declaration.append_attribute("encoding") = "utf-8";
      declaration.append_attribute("standalone") = "yes";
    }
    pugi::xml_node root = document.child("idspace");
    if (!root) root = document.append_child("idspace");
    // The attribute is added only where it is missing, but its value is set anew on each save, so
    // it follows the present family name.
    if (!root.attribute("id")) root.append_attribute("id");
    root.attribute("id") = Format("{0}_{1}", client().FamilyData->FamilyName, player->Name).c_str();
    CharInfo info = Now(*player);
    // What only the caller knows: these are the fields that Now left empty.
    info.QuestName = questName, info.QuestExp = questExp, info.QuestMoney = questMoney, info.QuestBonusTp = questTP;
    Write(root.append_child("class"), info);
    // The file is touched only after the whole text has been built. A name that can't be a path or
    // a file that can't be parsed has thrown by then and leaves the file as it was.
    std::ostringstream text;
    document.save(text, "  ");
    WriteFile(path, text.str());
  } catch (const std::exception& error) {
    // The error ends here, so the caller goes on without learning that nothing was recorded.
    engine::Log::Error(error.what());
  }
}

std::vector<CharInfo> LoadCharInfo() {
  std::vector<CharInfo> all;
  pugi::xml_document document;
  // No player or no file yet gives an empty list. A bad name or a broken file throws out of this
  // function instead.
  if (!client().Player || !Open(document, PathOf(client().Player->Name))) return all;
  // Saving appends at the end, so the order in the document is already oldest first. Without an
  // "idspace" the loop runs over nothing.
  for (const auto& node : document.child("idspace").children("class")) all.push_back(Read(node));
  return all;
}

}  // namespace RecordPlayData
