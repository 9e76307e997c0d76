#pragma once

#include <string_view>

namespace game {

// Names of analytics events that show how far new players get. So far the game sends only PLAYER_AGE; the other names
// are kept for those who evaluate the events.
struct AnalyticsConstants {
    // --- The main menu ---
    static constexpr std::string_view START_GAME = "ftue_start_game";
    static constexpr std::string_view LOADING_SCREEN_COMPLETED = "ftue_loading_screen_completed";
    static constexpr std::string_view MAIN_MENU_SHOWN = "ftue_main_menu_shown";
    static constexpr std::string_view PLAY_BUTTON_TAPPED = "ftue_play_button_tapped";
    static constexpr std::string_view MAP_SELECTION_SHOWN = "ftue_map_selection_shown";
    static constexpr std::string_view MODE_SELECTION_SHOWN = "ftue_mode_selection_shown";
    static constexpr std::string_view MAP_SELECTION_IDLE_5 = "ftue_map_selection_idle_5";
    static constexpr std::string_view MAP_SELECTION_IDLE_10 = "ftue_map_selection_idle_10";
    static constexpr std::string_view MAP_SELECTION_IDLE_30 = "ftue_map_selection_idle_30";
    static constexpr std::string_view MAP_SELECTED = "ftue_map_selected";
    static constexpr std::string_view MULTIPLAYER_SELECTED = "ftue_main_menu_multiplayer_selected";
    static constexpr std::string_view KELVARY_SELECTED = "ftue_main_menu_kelvary_selected";
    static constexpr std::string_view AVATAR_SELECTED = "ftue_main_menu_avatar_selected";
    static constexpr std::string_view EDITORS_SELECTED = "ftue_main_menu_editors_selected";
    static constexpr std::string_view SETTINGS_SELECTED = "ftue_main_menu_settings_selected";
    static constexpr std::string_view BANK_SELECTED = "ftue_main_menu_bank_selected";
    static constexpr std::string_view SHOP_SELECTED = "ftue_main_menu_shop_selected";
    static constexpr std::string_view OFFERS_SELECTED = "ftue_main_menu_offers_selected";
    static constexpr std::string_view BACK_SELECTED = "ftue_back_selected";
    static constexpr std::string_view MAIN_MENU_MISCLICK = "ftue_main_menu_misclick";

    // --- The first steps on a map ---
    static constexpr std::string_view LOADING_MODE_SCREEN_COMPLETED = "ftue_loading_Mode_screen_completed";
    static constexpr std::string_view SPAWN_COMPLETED = "ftue_spawn_completed";
    static constexpr std::string_view MOVEMENT_COMPLETED = "ftue_movement_completed";
    static constexpr std::string_view CAMERA_CONTROL = "ftue_camera_control";
    static constexpr std::string_view INTERACTION_BOX = "ftue_interaction_box";
    static constexpr std::string_view GRAVITY_GUN_INTERACT = "ftue_gravity_gun_interact";
    static constexpr std::string_view ITEM_SPAWN = "ftue_item_spawn";
    static constexpr std::string_view GUN_PICKED_UP = "ftue_gun_up";
    static constexpr std::string_view GUN_INTERACT = "ftue_gun_interact";
    static constexpr std::string_view GUN_USED = "ftue_gun_used";
    static constexpr std::string_view GUN_SHOT = "ftue_gun_shot";
    static constexpr std::string_view GRAVITY_GUN_USED = "ftue_gravity_gun_used";
    static constexpr std::string_view KICK = "ftue_kick";
    static constexpr std::string_view JUMP = "ftue_up";
    static constexpr std::string_view ENEMY_REACTION = "ftue_enemy_reaction";
    static constexpr std::string_view DEATH_OR_ESCAPE = "ftue_death_or_escape";
    static constexpr std::string_view DEATH = "ftue_death";
    static constexpr std::string_view RAGE_QUIT_AFTER_DEATH = "ftue_rage_quit_after_death";
    static constexpr std::string_view MAP_AREA_EXPLORED = "ftue_map_area_explored";
    static constexpr std::string_view IDLE_30S = "ftue_idle_30s";
    static constexpr std::string_view IDLE_120S = "ftue_idle_120s";
    static constexpr std::string_view IDLE_IN_SPAWN_MENU_30S = "ftue_idle_in_spawn_menu_30s";
    static constexpr std::string_view IDLE_IN_SPAWN_MENU_120S = "ftue_idle_in_spawn_menu_120s";

    // --- The buttons of the play screen ---
    static constexpr std::string_view MENU_LAB_SELECTED = "ftue_menu_LAB_selected";
    static constexpr std::string_view MENU_SHOP_SELECTED = "ftue_menu_shop_selected";
    static constexpr std::string_view MENU_SAVES_SELECTED = "ftue_menu_saves_selected";
    static constexpr std::string_view MENU_STORE_SELECTED = "ftue_menu_Store_selected";
    static constexpr std::string_view MENU_CAM_SELECTED = "ftue_menu_CAM_selected";
    static constexpr std::string_view MENU_TURN_OFF_UI_SELECTED = "ftue_menu_turnoff_UI_selected";
    static constexpr std::string_view MENU_SLOWMO_SELECTED = "ftue_menu_SLOWMO_selected";
    static constexpr std::string_view MENU_SETUP_SELECTED = "ftue_menu_Setup_selected";
    static constexpr std::string_view MENU_LOOK_SENSITIVITY_SELECTED = "ftue_menu_Look sensitivity_selected";
    static constexpr std::string_view MENU_MASTER_VOLUME_SELECTED = "ftue_menu_Master volume_selected";
    static constexpr std::string_view MENU_DAY_NIGHT_SELECTED = "ftue_menu_Day night_selected";

    // --- The catalogue ---
    static constexpr std::string_view IDLE_IN_SPAWN_MENU_CLOSE_LOOP = "ftue_idle_in_spawn_menu_close_loop";
    static constexpr std::string_view SPAWN_FAILED = "ftue_spawn_failed";
    static constexpr std::string_view NPC_SPAWNED = "ftue_npc_spawned";
    static constexpr std::string_view VORLIM_SPAWNED = "ftue_vorlim_spawned";
    static constexpr std::string_view MENU_SELECTED_VORLIMS = "ftue_menu_selected_Vorlims";
    static constexpr std::string_view MENU_SELECTED_ENEMIES = "ftue_menu_selected_Enemies";
    static constexpr std::string_view MENU_SELECTED_ALLIES = "ftue_menu_selected_Allies";
    static constexpr std::string_view MENU_SELECTED_VEHICLES = "ftue_menu_selected_Vehicles";
    static constexpr std::string_view MENU_SELECTED_BUILDINGS = "ftue_menu_selected_Buildings";
    static constexpr std::string_view MENU_SELECTED_SYRINGES = "ftue_menu_selected_Syringes";
    static constexpr std::string_view MENU_SELECTED_MODES = "ftue_menu_selected_Modes";
    static constexpr std::string_view MENU_SELECTED_ANIMALS = "ftue_menu_selected_Animals";
    static constexpr std::string_view MENU_SELECTED_WEAPONS = "ftue_menu_selected_Weapons";
    static constexpr std::string_view MENU_SELECTED_MY_CONTENT = "ftue_menu_selected_MyContent";
    static constexpr std::string_view MENU_SELECTED_TRAPS = "ftue_menu_selected_Traps";
    static constexpr std::string_view MENU_SELECTED_ANOMALIES = "ftue_menu_selected_Anomalies";
    static constexpr std::string_view MENU_SELECTED_MORPH = "ftue_menu_selected_Morph";
    static constexpr std::string_view MENU_SELECTED_MAGIC = "ftue_menu_selected_Magic";
    static constexpr std::string_view VORLIM_CUSTOM_SPAWNED = "ftue_vorlim_custom_spawned";
    static constexpr std::string_view VORLIMS_SPAWNED = "ftue_Vorlims_spawned";
    static constexpr std::string_view ENEMIES_SPAWNED = "ftue_Enemies_spawned";
    static constexpr std::string_view ALLIES_SPAWNED = "ftue_Allies_spawned";
    static constexpr std::string_view VEHICLES_SPAWNED = "ftue_Vehicles_spawned";
    static constexpr std::string_view BUILDINGS_SPAWNED = "ftue_Buildings_spawned";
    static constexpr std::string_view SYRINGES_SPAWNED = "ftue_Syringes_spawned";
    static constexpr std::string_view MODES_SPAWNED = "ftue_Modes_spawned";
    static constexpr std::string_view ANIMALS_SPAWNED = "ftue_Animals_spawned";
    static constexpr std::string_view WEAPONS_SPAWNED = "ftue_Weapons_spawned";
    static constexpr std::string_view MY_CONTENT_SPAWNED = "ftue_MyContent_spawned";
    static constexpr std::string_view TRAPS_SPAWNED = "ftue_Traps_spawned";
    static constexpr std::string_view ANOMALIES_SPAWNED = "ftue_Anomalies_spawned";
    static constexpr std::string_view MORPH_SPAWNED = "ftue_Morph_spawned";
    static constexpr std::string_view MAGIC_SPAWNED = "ftue_Magic_spawned";

    // --- Whatever comes later ---
    static constexpr std::string_view SETTINGS_USED = "ftue_settings_used";
    static constexpr std::string_view VEHICLE_ENTERED = "ftue_vehicle_entered";
    static constexpr std::string_view VEHICLE_PROBLEM = "ftue_vehicle_problem";
    static constexpr std::string_view VEHICLE_ENTER_FAILED = "ftue_vehicle_enter_failed";
    static constexpr std::string_view MENU_ELEMENT_MISCLICK = "ftue_menu_element_misclick";
    static constexpr std::string_view BINOCULARS_USED = "ftue_binoculars_used";
    static constexpr std::string_view SHOP_OPENED = "ftue_shop_opened";
    static constexpr std::string_view SHOP_CLOSED = "ftue_shop_closed";
    static constexpr std::string_view OFFER_POPUP_SHOWN = "ftue_offer_popup_shown";
    static constexpr std::string_view OFFER_POPUP_CLOSED = "ftue_offer_popup_closed";
    static constexpr std::string_view OFFER_CARD_TAPPED = "ftue_offer_card_tapped";
    static constexpr std::string_view REWARDED_AD_OFFER_SEEN = "ftue_rewarded_ad_offer_seen";
    static constexpr std::string_view REWARDED_AD_OFFER_SHOWN = "ftue_rewarded_ad_offer_shown";
    static constexpr std::string_view REWARDED_AD_SKIPPED = "ftue_rewarded_ad_skipped";
    static constexpr std::string_view REWARDED_AD_REWARD_CLAIMED = "ftue_rewarded_ad_reward_claimed";
    static constexpr std::string_view UNLOCK_ITEM_TAPPED = "ftue_unlock_item_tapped";
    static constexpr std::string_view REWARDED_AD_OFFER_CLICKED = "ftue_rewarded_ad_offer_clicked";
    static constexpr std::string_view REWARDED_AD_COMPLETED = "ftue_rewarded_ad_completed";
    static constexpr std::string_view MENU_SETTINGS_BUTTON_TAPPED = "ftue_Menu_settings_button_tapped";
    static constexpr std::string_view MENU_SETTINGS_SCREEN_OPENED = "ftue_Menu_settings_screen_opened";
    static constexpr std::string_view MENU_CONTROLS_SETTINGS_OPENED = "ftue_Menu_controls_settings_opened";
    static constexpr std::string_view APP_BACKGROUNDED = "ftue_app_backgrounded";
    static constexpr std::string_view APP_RETURNED = "ftue_app_returned";
    static constexpr std::string_view PLAYER_AGE = "ftue_age_";  // is followed by the player's age
};

}  // namespace game
