#include "frontend/tools/RecordPlayData.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>
#include <sstream>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Format.h"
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

namespace RecordPlayData {
namespace {

constexpr const char* kSlots[] = {"Weapon", "SubWeapon", "Shirts", "Pants", "Gloves", "Boots", "Bracelet1", "Bracelet2", "Necklace"};

ClientLib::Client& Client() { return ClientLib::Globals::Client(); }

// Names come from other people, too: one that isn't a plain part of a path is no file name.
std::string PathOf(const Str& character) {
  const std::string_view name = character;
  const bool isPlain = !name.empty() && name.size() < 200 &&
                       std::ranges::none_of(name, [](char c) { return c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' '; });
  if (!isPlain) throw Error(Format("\"{0}\" can't name a file.", character));
  return Format("{0}/../playdata_{1}.xml", engine::Application::DataPath, character).c_str();
}

// "name,number;" for each.
std::string Listed(const OrderedMap<Str, int64_t>& numbers) {
  std::string text;
  for (const auto& [name, number] : numbers) text += Format("{0},{1};", name, number);
  return text;
}

void Describe(pugi::xml_node node, const ClientLib::FieldObject& player, const Str& quest, const Str& exp, const Str& money,
              const Str& tp) {
  const auto set = [&node](const char* name, const Str& value) { node.append_attribute(name) = value.c_str(); };
  const auto grouped = [&set](const char* name, double value) { set(name, Format("{0:n0}", value)); };
  const auto counted = [&player](const char* counter) { return engine::PlayerPrefs::GetInt(Format("{0}{1}", player.Name, counter)); };
  const auto job = ClientLib::CurrentJob(Client());

  set("ClassName", player.ClassName());
  set("JobName", player.JobName());
  set("Name", player.Name);
  set("OverAllPoint", player.GetStringOrDefault("OverAllPoint"));
  set("TotalGainEquipItem", Format("{0}", counted("GainItem")));
  set("PlayTime", Format("{0} 분", counted("PlayTime")));
  set("Time", DateTime::Now().ToString("yyyy-MM-dd-HH-mm-ss"));
  set("Quest", quest), set("QuestExp", exp), set("QuestMoney", money), set("QuestBonusTP", tp);
  set("Level", Format("{0}", player.Level()));
  grouped("Exp", player.GetOrDefault("Exp"));
  grouped("JobLevel", job ? job->GetOrDefault("JobLevel") : 0);
  grouped("JobExp", job ? job->GetOrDefault("JobExp") : 0);
  set("MonsterKillCount", Format("{0}", counted("")));
  set("Zone", ZoneBuilder::ZoneName());
  grouped("TP", Client().FamilyData->Tp);
  grouped("BonusTP", Client().FamilyData->BonusTp);
  grouped("GameMoney", Client().FamilyData->GameMoney);
  grouped("TotalGameMoney", counted("TotalGameMoney"));

  OrderedMap<Str, int64_t> abilities, items;
  for (const auto& [id, ability] : Client()._abilities) abilities[ability->ClassName()] = ability->Level();
  set("Ability", Listed(abilities).c_str());
  for (size_t slot = 0; slot < std::size(kSlots); ++slot) {
    const int32_t* handle = Client().EquipSlots.Find(static_cast<int32_t>(slot));
    const auto item = handle ? Client().ItemInventory->FindByHandle(*handle) : nullptr;
    set(kSlots[slot], item ? item->Name() : Str("-"));
    set(Format("{0}_Level", kSlots[slot]).c_str(), Format("{0}", item ? item->GetIntOrDefault("Level") : 0));
  }
  for (const auto& item : *Client().ItemInventory) items[item->Name()] += item->StackCount();
  set("Inventory", Listed(items).c_str());
}

}  // namespace

void SaveCharInfo(const Str& questName, const Str& questExp, const Str& questMoney, const Str& questTP) {
  const auto& player = Client().Player;
  if (engine::Application::Platform != engine::Application::PlatformKind::Editor || !player) return;
  try {
    // What was recorded before stays as it is.
    const std::string path = PathOf(player->Name);
    pugi::xml_document document;
    if (std::filesystem::exists(path)) {
      if (const auto result = document.load_string(ReadFile(path).c_str(), pugi::parse_full); !result) throw Error(result.description());
    } else {
      pugi::xml_node declaration = document.append_child(pugi::node_declaration);
      declaration.append_attribute("version") = "1.0";
      declaration.append_attribute("encoding") = "utf-8";
      declaration.append_attribute("standalone") = "yes";
    }
    pugi::xml_node root = document.child("idspace");
    if (!root) root = document.append_child("idspace");
    if (!root.attribute("id")) root.append_attribute("id");
    root.attribute("id") = Format("{0}_{1}", Client().FamilyData->FamilyName, player->Name).c_str();
    Describe(root.append_child("class"), *player, questName, questExp, questMoney, questTP);
    std::ostringstream text;
    document.save(text, "  ");
    WriteFile(path, text.str());
  } catch (const std::exception& error) {
    engine::Log::Error(error.what());
  }
}

}  // namespace RecordPlayData
