// The wire format of every packet, as both sides must read and write it.
#include <gtest/gtest.h>

#include "base/Reflect.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"

namespace {

// b bool, i int32 and enumerations, l int64, U uint64, s int16, a int8, H uint16, B uint8, f float, d double, t text,
// T time, n nothing, [x] list, <kv> map, {...} record, #1 the packet with that id as a record, ? before what can be absent.
struct {
  // The test finds the packet by this id, and a # in another row points to it, so an id may stand
  // in the table only once. A packet that is added needs a row of its own, since there must be as
  // many rows as packet types.
  uint16_t id;
  // The fields stand without separators, in the order in which the record lists them, and a ?
  // belongs to the one type that follows it. So "t?f?fib" of packet 2 has five: a text, two floats
  // that can be absent, an int32 and a bool. "<B[{iii}]>" of packet 87 has one, a map from uint8
  // to lists of records with three int32 each. An empty text means no fields, as for packet 1.
  const char *name, *fields;
} const kPackets[] = {
    {1, "PKS_ZC_ZONE_READY", ""},
    {2, "PKS_CZ_ENTER_WORLD", "t?f?fib"},
    {3, "PKS_CZ_ENTER_TESTMODE", ""},
    {4, "PKS_CZ_LEAVE_WORLD", "i"},
    {5, "PKS_CZ_LEAVE_CHANNEL", "it"},
    {6, "PKS_CZ_MOVE_DUNGEON", "ibb[{ttbbb}]"},
    {7, "PKS_CZ_ONLOAD_ZONE", "i"},
    {8, "PKS_CZ_PING", ""},
    {9, "PKS_CZ_ENTER_DUNGEON", "ttb"},
    {10, "PKS_CZ_LEAVE_DUNGEON", ""},
    {11, "PKS_CZ_FIELDOBJECT_MOVEDEST", "fffibi"},
    {12, "PKS_CZ_FIELDOBJECT_STOP_MOVEDEST", ""},
    {13, "PKS_CZ_FIELDOBJECT_JUMP_REQUEST", ""},
    {14, "PKS_CZ_FIELDOBJECT_WARPDEST", "ffff"},
    {15, "PKS_CZ_FIELDOBJECT_MOVEDIR", "ff"},
    {16, "PKS_CZ_FIELDOBJECT_MOVEDIR_START", "ffff"},
    {17, "PKS_CZ_FIELDOBJECT_LOOKDIR", "ff"},
    {18, "PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY", "ffiiffff"},
    {19, "PKS_CZ_FIELDOBJECT_CANCEL_SKILL", "i"},
    {20, "PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED", "i"},
    {21, "PKS_CZ_FIELDOBJECT_TRIGGER", "[i]i"},
    {22, "PKS_CZ_FIELDOBJECT_CHEER_REQUEST", "ii"},
    {23, "PKS_ZC_FIELDOBJECT_CHEER_RESULT", "i"},
    {24, "PKS_CZ_MAPFOG_TRIGGER", "idd"},
    {25, "PKS_CZ_MAPFOG_OPENED_GROUP", "i"},
    {26, "PKS_CZ_STATUE_WARP", "bi"},
    {27, "PKS_CZ_POINT_WARP", "bi"},
    {28, "PKS_CZ_WARP", "biffff"},
    {29, "PKS_CZ_ITEM_EQUIP", "ii"},
    {30, "PKS_CZ_ITEM_UNEQUIP", "i"},
    {31, "PKS_CZ_ITEM_DROP", "i"},
    {32, "PKS_CZ_ITEM_USE", "i"},
    {33, "PKS_CZ_ITEM_USE_ALL", "i"},
    {34, "PKS_CZ_ITEMBOX_USE", "i[i]"},
    {35, "PKS_CZ_ITEMBOX_USE_ALL", "i"},
    {36, "PKS_CZ_ITEM_BIND_UNLOCK_USE", "ii"},
    {37, "PKS_CZ_ITEM_RECYCLE", "<ii>"},
    {38, "PKS_CZ_EXTEND_INVEN_SLOTS", "ii"},
    {39, "PKS_CZ_STANCE_CHNAGE", "i"},
    {40, "PKS_CZ_JOB_ACQUIRE", "i"},
    {41, "PKS_CZ_JOB_CHANGE", "i"},
    {42, "PKS_CZ_CHAT", "it"},
    {43, "PKS_CZ_DIALOG_CHOICE", "ti"},
    {44, "PKS_CZ_RESURRECT_CHOICE", "ti"},
    {45, "PKS_CZ_SHOP_TRADE", "tiit"},
    {46, "PKS_CZ_RESTORE_PURCHASE", "tti"},
    {47, "PKS_CZ_PICK_UP_TRADE", "ii"},
    {48, "PKS_CZ_DIALOG_CANCEL", "i"},
    {49, "PKS_CZ_DIALOG_END", "i"},
    {50, "PKS_CZ_MOVIE_END", "i"},
    {51, "PKS_CZ_VIDEO_END", "i"},
    {52, "PKS_CZ_ITEM_FUSION", "ii"},
    {53, "PKS_CZ_CARD_ITEM_FUSION", "i[i]"},
    {54, "PKS_CZ_CARD_ITEM_EQUIP", "ii"},
    {55, "PKS_CZ_CARD_ITEM_UNEQUIP", "iU"},
    {56, "PKS_CZ_ITEM_SELL", "ii"},
    {57, "PKS_CZ_ITEMS_SELL", "<ii>"},
    {58, "PKS_CZ_ITEM_TRANSCENDENCE", "ii<ii>"},
    {59, "PKS_CZ_ITEM_REINFORCE", "i<ii>"},
    {60, "PKS_CZ_ITEM_ENCHANT", "i[i]<ii><ii>"},
    {61, "PKS_CZ_ITEM_LEVEL_UP", "i<ii>"},
    {62, "PKS_CZ_ITEM_CRAFT", "ii"},
    {63, "PKS_CZ_QUEST_PROGRESS_CHECK", ""},
    {64, "PKS_CZ_QUEST_CANCEL", "i"},
    {65, "PKS_CZ_CRAFT_QUEST_CANCEL", "i"},
    {66, "PKS_CZ_CREATE_CRAFT_QUEST", "i[{Biiiiii}]"},
    {67, "PKS_CZ_START_SUB_QUEST", "i"},
    {68, "PKS_CZ_QUEST_EVENT_CHECK", "Bi"},
    {69, "PKS_CZ_CREATE_GUILD", "ttibbii"},
    {70, "PKS_CZ_DONATION_MONEY_GUILD", "i"},
    {71, "PKS_CZ_GUILD_MEMBER_SHOP_BUY", "i"},
    {72, "PKS_CZ_GUILD_RELOAD", "i"},
    {73, "PKS_CZ_MARKET_CALCULATE_LOAD", ""},
    {74, "PKS_CZ_MARKET_MY_LOAD", ""},
    {75, "PKS_CZ_MARKET_CALCULATE", "[U]"},
    {76, "PKS_CZ_MARKET_REGISTER", "iii"},
    {77, "PKS_CZ_MARKET_ACTION", "tUi"},
    {78, "PKS_CZ_MARKET_EXPIRE", "[U]"},
    {79, "PKS_ZC_PROPERTY", "Hd"},
    {80, "PKS_ZC_IESOBJECT", "Bii[#79]"},
    {81, "PKS_ZC_ITEM_OBJECT", "?#80?#177"},
    {82, "PKS_ZC_IESOBJECT_ADD", "i?#80"},
    {83, "PKS_ZC_IESOBJECT_UPDATE", "i?#80"},
    {84, "PKS_ZC_IESOBJECT_REMOVE", "iiBi"},
    {85, "PKS_ZC_IESOBJECT_ADD_LIST", "i[#80]b"},
    {86, "PKS_ZC_IESOBJECT_UPDATE_LIST", "i[#80]"},
    {87, "PKS_ZC_IESOBJECT_REMOVE_LIST", "<B[{iii}]>"},
    {88, "PKS_CZ_FAMILY_STORAGE_UPDATE", "iii"},
    {89, "PKS_ZC_FAMILY_STORAGE_IESOBJECT_LIST", "i[#81]<ii>"},
    {90, "PKS_ZC_FAMILY_STORAGE_STATUS_CODE", "i"},
    {91, "PKS_CZ_FAMILY_ITEM_CONTENTS", "iii"},
    {92, "PKS_ZC_FAMILY_ITEM_CONTENTS", "ii<ii>"},
    {93, "PKS_CZ_FAMILY_DISPLAY_SLOT_SET", "ii"},
    {94, "PKS_ZC_FAMILY_DISPLAY_SLOT_SET", "iii"},
    {95, "PKS_ZC_EQUIP", "ii"},
    {96, "PKS_ZC_INVENTORY_EQUIP", "[#95]"},
    {97, "PKS_ZC_ENTER_WORLD", "i?#96ii"},
    {98, "PKS_ZC_LEAVE_WORLD", "i"},
    {99, "PKS_ZC_LEAVE_CHANNEL", "ibtitt?f?f"},
    {100, "PKS_ZC_VIEW_REFRESH", "[#120][i][i][#82]"},
    {101, "PKS_ZC_FIELDOBJECT_ACTIONFSM", "idi?#102?#103i"},
    {102, "PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK", "iifffiiibff"},
    {103, "PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACHED", "iii"},
    {104, "PKS_ZC_FIELDOBJECT_MOVE_INFO", "idbffff"},
    {105, "PKS_ZC_FIELDOBJECT_MOVEDEST_COMPLETE", "i"},
    {106, "PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL", "iff"},
    {107, "PKS_ZC_FIELDOBJECT_LOOK", "iffd"},
    {108, "PKS_ZC_FIELDOBJECT_MOVEFSM_RESET", "?#104d"},
    {109, "PKS_ZC_FIELDOBJECT_IES", "i[#79]"},
    {110, "PKS_ZC_FIELDMAP_IES_PROPERTY", "tf"},
    {111, "PKS_ZC_FIELDOBJECT_BATTLE_ACTIVE", "b"},
    {112, "PKS_ZC_FIELDOBJECT_AGGRO_TABLE", "i<id>"},
    {113, "PKS_ZC_FIELDOBJECT_UISPRITEEMOTION", "ii"},
    {114, "PKS_ZC_FIELDMAP_IES", "i[#110]"},
    {115, "PKS_ZC_FIELDOBJECT_EQUIPMENTS", "i[{iiiiii}]"},
    {116, "PKS_ZC_FIELDOBJECT_STANCE_INFO", "iii"},
    {117, "PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION", "i?#80"},
    {118, "PKS_ZC_FIELDOBJECT_FACTION", "ii"},
    {119, "PKS_ZC_FIELDOBJECT_CUSTOMIZEINFO", "it"},
    {120, "PKS_ZC_FIELDOBJECT_INFO", "iBi?#101?#104?#107?#109?#116?#118?#285?#121"},
    {121, "PKS_ZC_FIELDOBJECT_INFO_PC", "itiitttit?#115?#117"},
    {122, "PKS_ZC_FIELDOBJECT_GUILD_INFO", "iti"},
    {123, "PKS_ZC_FIELDOBJECT_MOVIE", "tib"},
    {124, "PKS_ZC_VIDEO", "ti"},
    {125, "PKS_ZC_FIELDOBJECT_LEAVE", "i"},
    {126, "PKS_ZC_ENTER_ZONE", "iitdnff"},
    {127, "PKS_ZC_EXIT_DUNGEON_ZONE", "b"},
    {128, "PKS_ZC_FAILED_MOVE_TO_DUNGEON", "ibb"},
    {129, "PKS_ZC_BACK_LOCAL_SERVER", ""},
    {130, "PKS_ZC_BACK_LAST_SERVER", ""},
    {131, "PKS_ZC_PING", "d"},
    {132, "PKS_ZC_PRIVATE_CHANNEL_ONLY", ""},
    {133, "PKS_ZC_PLAYER_QUEST_UNLOCK", "[i]"},
    {134, "PKS_ZC_PLAYER_QUEST_END", "iBi"},
    {135, "PKS_ZC_PLAYER_QUEST_SKIPPED", "[i]"},
    {136, "PKS_ZC_PLAYER_QUEST_FAILED", "iBi"},
    {137, "PKS_ZC_FIELDOBJECT_WARP", "ii"},
    {138, "PKS_ZC_FADE_IN_OUT", "fff"},
    {139, "PKS_ZC_WAIT_USER_DUNGEON", "b"},
    {140, "PKS_ZC_START_DUNGEON", "i"},
    {141, "PKS_ZC_SEQUENCE_DUNGEON", "iitd"},
    {142, "PKS_ZC_DUNGEON_ASK_RESURRECT", ""},
    {143, "PKS_CZ_RESET_DUNGEON_FEE", "s"},
    {144, "PKS_CZ_RESET_DUNGEON_CLEARED", ""},
    {145, "PKS_ZC_RESET_DUNGEON_FEE", "is"},
    {146, "PKS_ZC_DUNGEON_REWARD", "id<ti><ti>biiiia"},
    {147, "PKS_ZC_RANK_DUNGEON_REWARD", "id<ti><ti>biaiiib"},
    {148, "PKS_ZC_DUNGEON_ALERT", "i"},
    {149, "PKS_ZC_SANCTUMWAR_RESULT", "i?{biii<ti>}?{biii<ti>}?{biii<ti>}iii<ti><ti>i"},
    {150, "PKS_ZC_RANK_REWARD_CHECK_NOTIFY", "bbb"},
    {151, "PKS_ZC_FIELDOBJECT_DAMAGE", "iidiiidib[i]"},
    {152, "PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL", "iii"},
    {153, "PKS_ZC_FIELDOBJECT_ATTACK_HIT", "iii"},
    {154, "PKS_ZC_REWARD", "i[#79]<ii>b"},
    {155, "PKS_ZC_PLAYER_DEAD", "ifi"},
    {156, "PKS_ZC_PLAYER_RESURRECTION_RESULT", "ifi"},
    {157, "PKS_ZC_ITEM_EQUIP", "iii"},
    {158, "PKS_ZC_ITEM_UNEQUIP", "iii"},
    {159, "PKS_ZC_ITEM_USE_RESULT", "iif"},
    {160, "PKS_ZC_ITEMBOX_USE_RESULT", "iifii<ti><ti>[i][i][i]"},
    {161, "PKS_ZC_EXTEND_INVEN_SLOTS", "ii"},
    {162, "PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO", "iddddffffii"},
    {163, "PKS_ZC_SKILLOBJECT_SPAWNED", "iiiff?f?ffiddi"},
    {164, "PKS_ZC_SKILLOBJECT_DESPAWNED", "i"},
    {165, "PKS_ZC_CHAT", "itti"},
    {166, "PKS_ZC_POPUP_MSG", "i"},
    {167, "PKS_ZC_DIALOGByName", "titi<tt>"},
    {168, "PKS_ZC_FIELDOBJECT_TRIGGER", "i"},
    {169, "PKS_ZC_NPC_NOTICE", "ii[t]"},
    {170, "PKS_ZC_EXITDIALOG_CHECK", "ii"},
    {171, "PKS_ZC_EXITMOVIE", "it"},
    {172, "PKS_ZC_TRADEENTRY", "ii"},
    {173, "PKS_ZC_SHOP_INFO", "i?Ti"},
    {174, "PKS_ZC_SHOP_TRADERESULT", "iBii?#173"},
    {175, "PKS_ZC_PICK_UP_TRADE", "iBi"},
    {176, "PKS_ZC_EQUIP_ITEM_FUSION_RESULT", "ii"},
    {177, "PKS_ZC_CARD_SLOT", "i[{iiU}]"},
    {178, "PKS_ZC_CARD_ITEM_FUSION_RESULT", "i"},
    {179, "PKS_ZC_CARD_ITEM_EQUIP_RESULT", "i"},
    {180, "PKS_ZC_ITEM_SELL_RESULT", "i"},
    {181, "PKS_ZC_ITEMS_SELL_RESULT", "<ii>i"},
    {182, "PKS_ZC_ITEM_TRANSCENDENCE_RESULT", "i"},
    {183, "PKS_ZC_ITEM_REINFORCE_RESULT", "iii"},
    {184, "PKS_ZC_ITEM_ENCHANT_RESULT", "i"},
    {185, "PKS_ZC_ITEM_LEVEL_UP_RESULT", "ii"},
    {186, "PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE", "i"},
    {187, "PKS_ZC_ITEM_RECYCLE", "i"},
    {188, "PKS_ZC_ITEM_CRAFT_RESULT", "i[{ii}]bi[i]i"},
    {189, "PKS_CZ_CHANGE_CUSTOMIZE", "b[i][{iii}]i"},
    {190, "PKS_ZC_CHANGE_CUSTOMIZE", "<ii><ii>i[i][t]"},
    {191, "PKS_CZ_MAPFOG", "i"},
    {192, "PKS_ZC_MAPFOG_UPDATE", "iibi"},
    {193, "PKS_ZC_FAMILY_MAPFOG_LIST", "ib<ib>"},
    {194, "PKS_ZC_SERVER_EXIT", "t"},
    {195, "PKS_ZC_KICKOUT", "i"},
    {196, "PKS_ZC_GAME_MONEY", "ii"},
    {197, "PKS_ZC_NOTIFY_MAIL_RECV_FINISH", "[U]i<ii>ii[i]<ii>i<Ui>"},
    {198, "PKS_CZ_RECEIVE_CHAR_MAILS", "[U]"},
    {199, "PKS_CZ_RECEIVE_FAMILY_MAILS", "[U]Ub"},
    {200, "PKS_CZ_RECEIVE_MARKET_MAIL", "[U]U"},
    {201, "PKS_CZ_CHECK_EVENT", "i"},
    {202, "PKS_ZC_CHECK_EVENT", "ii<ii>i"},
    {203, "PKS_ZC_JOB_ACQUIRE", "ii"},
    {204, "PKS_ZC_JOB_CHANGE", "ii"},
    {205, "PKS_ZC_CREATE_GUILD_RESULT", "iti"},
    {206, "PKS_ZC_DONATION_MONEY_GUILD_RESULT", "iiiii"},
    {207, "PKS_ZC_GUILD_SHOP_BUY_RESULT", "ii"},
    {208, "PKS_ZC_FAMILY_PROPERTY_UPDATE", "<ti>"},
    {209, "PKS_ZC_FAMILY_PROPERTY_CHANGE", "iU"},
    {210, "PKS_ZC_FAMILY_LEVEL_UP", "ii"},
    {211, "PKS_CZ_ACHIEVEMENT_REWARD", "[i]b"},
    {212, "PKS_ZC_ACHIEVEMENT_REWARD", "i[i]ii<ii>[i]"},
    {213, "PKS_ZC_ACHIEVEMENT_UPDATE_VALUE", "<ii>"},
    {214, "PKS_ZC_ACHIEVEMENT_UPDATE_LEVEL", "<i{bi}>"},
    {215, "PKS_ZC_ACHIEVEMENT_NOTIFY_SUCCESS", "[i]"},
    {216, "PKS_ZC_ACHIEVEMENT_REDDOT_NOTIFY", "i"},
    {217, "PKS_ZC_FIELDACHIEVEMENT_UPDATE", "<i{iib}>"},
    {218, "PKS_CZ_FIELDACHIEVEMENT_REWARD", "i"},
    {219, "PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL", ""},
    {220, "PKS_ZC_FIELDACHIEVEMENT_REWARD", "ii[i][i]<ii>[i]"},
    {221, "PKS_ZC_UPDATE_DAILY_QUEST", "b[#222]"},
    {222, "PKS_ZC_UPDATE_DAILY_QUEST_ONCE", "ii[i]"},
    {223, "PKS_ZC_GET_DAILY_QUEST_TOTAL_REWARD_LIST", "[i]"},
    {224, "PKS_CZ_DAILY_QUEST_REWARD_REQUEST", "i"},
    {225, "PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST", "i"},
    {226, "PKS_ZC_DAILYQUEST_REWARD_RESULT", "iii[i][i]"},
    {227, "PKS_ZC_DAILY_QUEST_TOTAL_REWARD_COUNT", "i"},
    {228, "PKS_ZC_DAILY_QUEST_TOTAL_REWARD_RESULT", "i[i][i][i]"},
    {229, "PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST", "ii"},
    {230, "PKS_CZ_MASTER_ACHIEVEMENT_RANKPOINT_REWARD_REQUEST", "i"},
    {231, "PKS_ZC_MASTER_ACHIEVEMENT_LIST", "[{iiiis}]"},
    {232, "PKS_ZC_MASTER_ACHIEVEMENT_UPDATE", "<ii>"},
    {233, "PKS_ZC_MASTER_ACHIEVEMENT_REWARD_INFO", "<ii>n<ii>iiiiisi"},
    {234, "PKS_CZ_SET_CHARACTERTITLE", "bi"},
    {235, "PKS_ZC_CHARACTERTITLE", "[i]"},
    {236, "PKS_CZ_LOOTBOX_OPEN", "i"},
    {237, "PKS_ZC_LOOTBOX_RESULT", "i[i]"},
    {238, "PKS_CZ_EMOTION", "i"},
    {239, "PKS_ZC_EMOTION", "ii"},
    {240, "PKS_CZ_EMOTICON", "t"},
    {241, "PKS_ZC_EMOTICON", "it"},
    {242, "PKS_ZC_FAMILY_CASH", "ii"},
    {243, "PKS_ZC_FAMILY_ITEMS", "b<ii>"},
    {244, "PKS_ZC_FAMILY_FELLOWS", "b[{iiiiibbi}]"},
    {245, "PKS_ZC_FAMILY_VIDARUS", "b[{iii}]i"},
    {246, "PKS_CZ_VIDARU_BOX_OPEN", "i"},
    {247, "PKS_ZC_VIDARU_BOX_OPEN_RESULT", "i[{ibi}]"},
    {248, "PKS_CZ_VIDARU_PRESENT_ITEM", "iii"},
    {249, "PKS_CZ_VIDARU_RANKUP", "i"},
    {250, "PKS_ZC_VIDARU_PRESENT_ITEM_RESULT", "iiib"},
    {251, "PKS_ZC_VIDARU_RANKUP", "ii"},
    {252, "PKS_CZ_VIDARU_EQUIP", "i"},
    {253, "PKS_CZ_VIDARU_UNEQUIP", ""},
    {254, "PKS_ZC_VIDARU_EQUIP_RESULT", "i"},
    {255, "PKS_ZC_FAMILY_COMPANION_ADD_LIST", "b[#80]"},
    {256, "PKS_ZC_FAMILY_COMPANION_REMOVE_LIST", "[i]"},
    {257, "PKS_CZ_COMPANION_STATUS", "is"},
    {258, "PKS_CZ_COMPANION_FEEDING", "iii"},
    {259, "PKS_ZC_COMPANION_FEEDING_RESULT", "ibi"},
    {260, "PKS_CZ_FELLOW_LOOTBOX_OPEN", "i"},
    {261, "PKS_ZC_FELLOW_LOOTBOX_RESULT", "i[{ibi}]"},
    {262, "PKS_CZ_FELLOW_SUMMON", "i"},
    {263, "PKS_ZC_FELLOW_SUMMON", "biiii"},
    {264, "PKS_CZ_FELLOW_LEVEL_UP", "iii"},
    {265, "PKS_CZ_FELLOW_RANK_UP", "i"},
    {266, "PKS_ZC_FELLOW_LEVEL_UP", "iii"},
    {267, "PKS_ZC_FELLOW_RANK_UP", "iii"},
    {268, "PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM", "ii"},
    {269, "PKS_ZC_FELLOW_STAMINA_RECOVERY_ITEM_RESULT", "iiii"},
    {270, "PKS_CZ_FELLOW_STAMINA_RECOVERY_TP", "i"},
    {271, "PKS_ZC_FELLOW_STAMINA_RECOVERY_TP_RESULT", "iiii"},
    {272, "PKS_ZC_FIELD_BOSS_REWARD", "titi[{iiti}]"},
    {273, "PKS_ZC_PLAY_WIKI_UPDATE", "<B<ii>>"},
    {274, "PKS_ZC_MARKET_MY_LOAD", "[{UtiiiTiii<ti>[{ii}]b}]"},
    {275, "PKS_ZC_MARKET_CALCULATE_LOAD", "[{UiiiT}]"},
    {276, "PKS_ZC_MARKET_RESPONSE", "iiUi"},
    {277, "PKS_CC_LOCAL_PROGRESSCHECKER_CLEAR", "tib"},
    {278, "PKS_CC_REFRESH_QUEST_UI", ""},
    {279, "PKS_CC_REMOVE_DIALOG_UI", "ti"},
    {280, "PKS_CC_SKILL_AREA_SHOW", "itffffffddti"},
    {281, "PKS_CC_SKILL_RANGE_SHOW", "i"},
    {282, "PKS_CC_SKILL_RANGE_HIDE", "i"},
    {283, "PKS_CZ_LEARN_ABILITY", "i<ii>"},
    {284, "PKS_ZC_LEARN_ABILITY", "iiib"},
    {285, "PKS_ZC_FIELDOBJECT_PARTNERID", "ii"},
    {286, "PKS_ZC_SANCTUM_WAR_START_INFO", "[{iitii}]"},
    {287, "PKS_CZ_SANCTUM_WAR_SHOP_BUY", "i"},
    {288, "PKS_ZC_SANCTUM_WAR_SHOP_BUY", "iid"},
    {289, "PKS_ZC_LOCAL_REWARDS_INIT", "liiiiiii"},
    {290, "PKS_ZC_LOCAL_REWARDS_UPDATE", "tii"},
    {291, "PKS_CZ_TUTORIALCLEAR", "i"},
    {292, "PKS_ZC_DEBUGMSG_FSM", "itt"},
    {293, "PKS_ZC_DEBUGMSG_SKILLNAME", "it"},
    {294, "PKS_ZC_DEBUGMSG_POSITION", "ifffff"},
    {295, "PKS_CZ_GET_REST_POINT_REWARD", ""},
    {296, "PKS_ZC_GET_REST_POINT_REWARD", "ii"},
};

// What the reading and writing sees, item by item of a live packet.
std::string Text(const base::Type& type, void* value);

// Strings together what Text says of each field, without braces, which Text adds where a record
// stands inside another. The two call each other down to the plain kinds. Only a packet's id cuts
// that descent short, so a record that isn't a packet must not hold itself, not even by way of a
// list: each list gets an item here, and the descent would never end.
std::string Fields(const RecordInfo& record, void* value) {
  std::string text;
  // Offsets count bytes from the start of the record, hence the step by way of char*. So value has
  // to be the very beginning of the object; with another address, Resize and Put below would work
  // on the wrong memory.
  for (const Field& field : record.Fields) text += Text(*field.Of, static_cast<char*>(value) + field.Offset);
  return text;
}

// Needs a live value, as only an item that exists has an address for what lies in it. It changes
// that value: lists, maps and nullables come out with an item in them. Callers therefore hand in a
// packet that they have just made and use for little else.
std::string Text(const base::Type& type, void* value) {
  switch (type.Kind) {
    case Kind::List:
      // One item is enough, since the items of a list share their type. Resize gives back where
      // the first one lies. A list of uint64, as in packet 75, becomes "[U]".
      return '[' + Text(*type.Item, type.Resize(value, 1)) + ']';
    case Kind::Nullable:
      // Size 1 makes the value present; an absent one would have no place to look into. No closing
      // sign is needed, as one whole type follows, such as "?#80" or "?{biii<ti>}".
      return '?' + Text(*type.Item, type.Resize(value, 1));
    case Kind::Map: {
      std::string key;
      // Put hands over the new key to be filled in; the function leaves it as it is and only
      // writes down its type. What comes back is the place of the value that belongs to it. This
      // has to be a statement of its own: inside the sum below, key could be added before Put has
      // set it.
      void* item = type.Put(value, [&](const base::Type& keyType, void* place) { key = Text(keyType, place); });
      return '<' + key + Text(*type.Item, item) + '>';
    }
    case Kind::Record:
      // Compares addresses, so the field must refer to the very type object that the packet has as
      // its Fields, not to an equal one. A hit doesn't look into the packet: a change to packet 79
      // shows in its own row, but not in rows 80 and 109, which just say "#79".
      for (const Packet::PacketClass* packet : Packet::PacketList::PacketTypes())
        if (packet->Fields == &type) return '#' + std::to_string(packet->Id);
      // A record that is no packet has no row to point to, so its fields are written out on the
      // spot, as in "[{iitii}]" of packet 286.
      return '{' + Fields(type.Record(), value) + '}';
    case Kind::Reserved:
      // Has its place in the order like any other field: in "iitdnff" of packet 126 it is the
      // fifth of seven.
      return "n";
    default:
      // The number of the kind picks the letter, so the letters must keep the order of the
      // enumeration Kind: 0 gives b, 3 gives i, 11 gives t. A kind put in between others there
      // needs a letter at the same place here, or the later ones turn wrong. The x and the blank
      // occur in no row, so a field that gives one of them can't match the table. The braces make
      // a text of one letter, as a char alone doesn't turn into a std::string.
      return {"basilBHxUfdt T"[static_cast<int>(type.Kind)]};
  }
}

// Holds each row against the packet with its id. Differences in name or fields are only noted, so
// one run lists all the rows that differ; a wrong count or an unknown id ends it.
TEST(Catalogue, FieldsInTheirOrder) {
  // The loop below starts from the rows and would never come upon a packet without one. Equal
  // counts close that gap: if each row finds its packet and no id stands twice, no packet is left
  // over.
  ASSERT_EQ(Packet::PacketList::PacketTypes().size(), std::size(kPackets));
  for (const auto& expected : kPackets) {
    const Packet::PacketClass* packet = Packet::PacketList::Get(expected.id);
    ASSERT_TRUE(packet) << expected.id;
    EXPECT_EQ(packet->Name, expected.name);
    const Ref<Packet::PKS_BASE> value = packet->Make();
    // The qualified call goes to the base's own ToString even where a packet overrides it, and
    // that has to give the bare name.
    EXPECT_EQ(value->PKS_BASE::ToString(), expected.name);
    // The cast to void* gives the start of the whole object, from which the offsets count; the
    // part that is PKS_BASE need not begin there. Fields is called rather than Text, because Text
    // would answer with the packet's id, "#2" for packet 2, instead of looking inside.
    EXPECT_EQ(Fields(packet->Fields->Record(), dynamic_cast<void*>(value.get())), expected.fields) << expected.name;
  }
}

// A number that changes with the catalogue. Zones know the first one as 258150345, which the summand makes of it.
int32_t HashOfCatalogue() {
  // This start value and the factor below are those of the 32-bit FNV-1a hash: each byte is first
  // xored in, then the whole is multiplied. It counts on unsigned arithmetic, which wraps at 2^32;
  // signed overflow would be undefined.
  uint32_t hash = 2166136261;
  // Each step builds on the one before, so the same packets in another order give another number.
  // FieldsInTheirOrder looks packets up by id and wouldn't notice that.
  for (const Packet::PacketClass* packet : Packet::PacketList::PacketTypes()) {
    const Ref<Packet::PKS_BASE> value = packet->Make();
    const std::string fields = Fields(packet->Fields->Record(), dynamic_cast<void*>(value.get()));
    // Packet 2 adds "2 PKS_CZ_ENTER_WORLD t?f?fib" and a line break. The blanks and the line break
    // keep the parts distinct, so a letter that moves from one part to the next changes the text
    // too.
    for (const char c : std::to_string(packet->Id) + ' ' + std::string(packet->Name) + ' ' + fields + '\n')
      hash = (hash ^ static_cast<uint8_t>(c)) * 16777619;
  }
  // Wraps as the hash does: 3875153955 + 677963686 is 4553117641, and less 2^32 that is 258150345.
  // Sums from 2^31 on come out negative, which is as good a number as any. When packets change,
  // the summand stays and PacketHashCode follows.
  return static_cast<int32_t>(hash + 677963686u);
}

// The number comes from the live packets, not from the table above, so it follows a change made by
// mistake just as well as one that was meant. FieldsInTheirOrder tells which packet differs; see
// that its rows are right before the constant takes the number printed here.
TEST(Catalogue, HasItsOwnNumber) {
  EXPECT_EQ(Packet::PacketList::PacketHashCode, HashOfCatalogue()) << "The catalogue has changed: give PacketHashCode the new number.";
}

}  // namespace
