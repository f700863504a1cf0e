/*
 * Keeps the story quests that count as milestones, turns a quest id into its event name and an
 * event name into a six-letter token. Both lookups rest on tables built from the lists below at
 * first use and kept until the program ends. The token comes from an event's place in the combined
 * list, so the order of the lists matters as much as their content.
 */
#include "frontend/publisher/Funnel.h"

#include <algorithm>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "base/Text.h"

namespace {

// One string for each episode, ids parted by single spaces. The place in the array gives the
// number in the event name, so a string put in between renumbers those after it.
constexpr std::string_view kEpisodes[]{
    "me01_0 me01_1 me01_100 me01_2 Vidaru_001 Vidaru_002 Vidaru_003 me01_5 me01_6 me01_13 me01_15 me01_18 sub01_11 sub01_111 sub01_12 "
    "sub01_13 me01_29 me07_14 me01_47 me01_48 me01_481 me01_51 sub04_190 sub04_193 me02_20 me02_110 me02_180 me02_190 me03_1060 me03_1100 "
    "me03_1130 me03_1300 me03_105 me03_130 me03_200 me03_202 me04_23 me04_130 me04_200",
    "me07_7 me07_25 me07_33 me08_2 me08_13 me08_14 me08_18 me08_21 me09_1 me09_9 me09_11 me09_33 me09_36 me10_2 me10_27 me10_29 me11_8 "
    "me11_9 me11_10 me11_13 me11_27 me11_28 me12_9 me12_21 me12_22 me12_23 me13_1 me13_21 me13_25 me13_29 me13_30",
    "me14_160 me14_180 me15_210 me15_230 me16_180 me16_200 me17_220 me17_240 me18_240 me18_250 me19_130 me19_150",
    "me20_120 me20_240 me21_140 sub21_10060 me22_150 me23_100 sub04_es0013 me23_620 me23_680",
    "me24_18 me24_24 me24_41 me25_19 me25_21 me26_120 me26_145 me26_230 me27_250 me27_280 me28_250 me28_270",
    "me061_250 me061_280 me062_480 me062_500 me063_730 me063_750 me064_900 me064_910 sub06_es0005 sub06_es0007 me066_1170 me066_1320 "
    "me066_1350 me067_1460 me067_1590 me067_1610",
    "me32_10 me32_200 me32_220 me32_490 me32_500 me32_730 me32_950 me32_970 me33_30 me33_280 me33_300 me33_500 me33_520"};

// These come ahead of the quests in AttributionToken's list: a step added or taken out here shifts
// the tokens of whatever follows it.
constexpr std::string_view kSteps =
    "01_AppLaunch 02_Download_Start 03_Tutorial_0_start 04_Tutorial_0_Zuzev 05_Tutorial_0_end 06_PrologueStart 07_PrologueComplete "
    "08_Download_Complete 09_ServerSelect 10_GameStart 11_Registration_Start 12_Registration_Complete 13_Agreement "
    "14_team_IntroCustomizing 15_team_Creation 16_OpeningStart 17_OpeningComplete 18_Character_IntroCustomizing 19_Character_Creation "
    "20_Nickname_Creation 21_CharacterSelect 22_IntroTutorial";

const OrderedMap<std::string, Str>& QuestEvents() {
  static const auto& events = *[] {
    auto* all = new OrderedMap<std::string, Str>();
    // Episodes count from 1: "me07_7" stands in the second string, i is 1, and its event is
    // "Quest_EP2_Main_Clear_me07_7".
    for (size_t i = 0; i < std::size(kEpisodes); ++i)
      for (const std::string_view quest : Split(kEpisodes[i], ' '))
        all->Add(std::string(quest), Str(Format("Quest_EP{0}_Main_Clear_{1}", i + 1, quest)));
    return all;
  }();
  return events;
}

}  // namespace

// Looks up the bare quest id. The result is the full event name, which is the form
// AttributionToken expects.
Str FunnelOfQuest(std::string_view quest) {
  const Str* event = QuestEvents().Find(quest);
  return event ? *event : Str("");
}

// The service gives six letters for each. Until the game has them, they are made from the event's place in the list.
Str AttributionToken(std::string_view event) {
  static const auto& events = *[] {
    auto* all = new std::vector<std::string>();
    for (const std::string_view step : Split(kSteps, ' ')) all->emplace_back(step);
    for (const auto& [quest, name] : QuestEvents()) all->emplace_back(name.view());
    return all;
  }();
  const auto found = std::ranges::find(events, event);
  // FunnelOfQuest gives an empty name for a quest that is no milestone; it ends here with an empty
  // token.
  if (event.empty() || found == events.end()) return "";
  std::string token;
  // Writes the place in base 26, last letter first, and fills up with 'a' to six letters. Place 0
  // gives "aaaaaa", place 1 "aaaaab", place 26 "aaaaba".
  for (auto place = static_cast<size_t>(found - events.begin()); token.size() < 6; place /= 26)
    token.insert(token.begin(), static_cast<char>('a' + place % 26));
  return token;
}
