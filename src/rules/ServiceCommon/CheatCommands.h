// Keywords of the operator console and of cheat lines in the chat.
#pragma once

#include "rules/Names.h"

namespace ServiceCommon::StringNames {

namespace CheatCommands {
// Entries here give an identifier and no text of their own; a keyword whose text differs from its
// identifier goes below with NAME. Underscores and case are not uniform, so copy a name as it
// stands: family_login_reset has underscores, familylevelup has none, and item_Enchant is the one
// entry with a capital. Several names begin with another whole name, such as joblevelup2 with
// joblevelup, fieldbosspoint1 with fieldbosspoint and unlockdungeon with unlock. Code that looks
// them up must therefore compare the whole word, as a test of the beginning alone would confuse
// them.
NAMES(createmonster, createstaticnpc, createnpccategory, createallnpcincurrentmap, createcollectingresource, createitemat, createfamilyitem,
      removefamilyitem, removeallfamilyitem, family_login_reset, family_restpoint_set, family_buff_clear, item_transcendence,
      item_reinforce, item_reinforce_rate, item_levelup, item_Enchant, item_max_levelup, item_set_level, item_durability_zero, item_split,
      item_option, inventory_max, useskill, addfamilybuff, addbuff, removebuff, removebuffname, removeallbattlebuff, removekupolecooldown,
      fullstacktostackbuff, removeallitembuff, spawnnpcat, spawnstaticnpcat, removefieldobject, removecharacters, levelup, levelreset,
      setexp99, setlevel, setjobexp99, joblevelup, setfamilypoint, familylevelup, familylevelreset, familyproperty, addgamemoney,
      setgamemoney, settp, setbonustp, changefaction, addproperty, changeproperty, addjobproperty, changejobproperty, joblevelup2,
      acquirejob, jobchange, addfamilyproperty, resetfamilycash, learncraft, learnallrecipe, craft_delete_all, learnchartitle,
      learnallchartitle, warpdest, findallwarpstatue, nodie, resetdie, skillareaactive, mulexp, muljobexp, fieldequipitemdrop,
      fieldequipitemdrop100, fieldmatitemdrop, fieldmatitemdrop100, fieldbosscooldown, fieldbossevent, fieldbosspoint1, fieldbosspoint,
      fieldbossinit, nocool, resetcool, aggrotable, changestance, resetability, setability, ownabilitymaxlevel, jobabilitymaxlevel,
      jobcategoryabilitymaxlevel, addstatuspoint, usestatuspoint, initstatuspoint, overallbroadcast, unlockdungeon, dungeon_reward_rate,
      tutorial_reset, dungeon_reward_rate_serv, unlock, unlockremove, allunlock, guildproperty, guildfamilyproperty, guildlevelupfree,
      guild_donation_reset, clearfieldmap, dungeonclearforce, enterregionforce, truncatequest, truncatemainquest, truncatesubquest,
      changequest, startsubquest, questclearforce, pushquestrecord, selectqueststartpos, setquestcount, creatallfurniture, createcompanion,
      removecompanion, cleanupcompanion, createkupole, addallkupole, cleanupkupole, shownpc, familymailcheat, familymailcheat_2,
      charmailcheat, marketmailcheat, marketexposetime, marketexpire, marketcalculate, dungeonclear, dungeon_fee_reset, dungeon_fee_clear,
      dungeon_infinitedungeon_alllock, setfellowexp99, fellowlevelup, fellowcleanup, guildpenaltyreset, guildattendancereset,
      guildmastershoptime, setfieldobjectmsg, requestkupoleemotion, resetlocalrewards, daily_quest_reset, daily_quest_yesterday,
      addlastrankingsanctumwar, addlastrankingrepeatquest, addlastrankingenchant, ranking_setoverallpoint, ranking_setdungeonhighscorepoint,
      ranking_setdungeondailypoint, ranking_setdungeonperiodpoint, ranking_setmasterachievementpoint, ranking_setrepeatquestpoint,
      ranking_setfieldbosspoint, ranking_rewardoverallpoint, ranking_rewarddungeonhighscorepoint, ranking_rewarddungeondailypoint,
      ranking_rewarddungeonperiodpoint, ranking_rewardmasterachievementpoint, ranking_rewardrepeatquestpoint, ranking_rewardfieldbosspoint,
      mapfog_complete, field_achieve_complete, field_achievement_all_complete, field_achievement_reset, achievement_complete,
      achievement_all_complete, achievement_reset, master_achievement_complete, master_achievement_complete_all, master_achievement_reset,
      move_zone, battlepass_rm, friend_force, daily_event_yesterday, change_job, createfielditem, jobs, mail_send);
// The text differs from the identifier in case alone; the texts from here on are all lower case
// and without underscores.
NAME(removeAccount, "removeaccount");
NAME(createItem, "createitem");
// The text has three l's in a row and the identifier two, so a search for one does not find the
// other.
NAME(allevelreset, "alllevelreset");
// The text shortens the last word to "cond", so it cannot be derived from the identifier by
// dropping underscores.
NAME(unlock_dungeon_condition, "unlockdungeoncond");
// "Quest" is in the identifier but not in the text; questclearforce in the list above is a
// separate keyword.
NAME(EnterZoneQuestClearForce, "enterzoneclearforce");
// The text drops the underscore, in line with fellowlevelup and fellowcleanup above.
NAME(fellow_add, "fellowadd");
// Its text begins with the whole of "fellowadd", so these two also need a comparison of the full
// word.
NAME(fellow_add_all, "fellowaddall");
}  // namespace CheatCommands

}  // namespace ServiceCommon::StringNames
