/*
 * Holds the lookup ids as compile-time constants, and inline lets many sources include them while
 * sharing one definition. The values are keys, not wording: SessionNotice and NetworkPingInfo pass
 * such ids to GameTextManager to get the text to show, so a changed value must change in the text
 * data as well.
 */
#pragma once

/// Ids of the texts with which rooms are set up, joined and left.
namespace gearlock::SessionTexts {

inline constexpr char CREATING_ROOM[] = "multiplayer_ui_creatingRoom";
inline constexpr char ONLINE_TEXT_ID[] = "multiplayer_ui_onlineStatus";
inline constexpr char ROOM_CODE_TEXT_ID[] = "multiplayer_ui_roomCode";
inline constexpr char LOOKING_ROOM_ID[] = "multiplayer_ui_lookingForRoom";
inline constexpr char NO_ROOM_FOUND_ID[] = "multiplayer_ui_noRoomFound";
inline constexpr char NO_SERVER_ID[] = "multiplayer_ui_noServer";
inline constexpr char CONNECTION_TIMEOUT_ID[] = "multiplayer_ui_connectionTimeout";
inline constexpr char CONNECTION_FAILED_ID[] = "multiplayer_ui_connectionFailed";
inline constexpr char ROOM_NOT_AVAILABLE_ID[] = "multiplayer_ui_roomNotAvailable";
inline constexpr char ROOM_ALRADY_FULL_ID[] = "multiplayer_ui_roomAlreadyFull";
inline constexpr char APP_NOT_LATEST[] = "multiplayer_ui_appNotLatest";
inline constexpr char OTHER_VERSION_ID[] = "multiplayer_ui_otherVersion";
inline constexpr char HOST_LEFT_ID[] = "multiplayer_ui_hostLeft";
inline constexpr char CONNECTION_LOST_ID[] = "multiplayer_ui_connectionLost";
// NetworkPingInfo puts the seconds left after this text, so its wording has to read well before a
// number.
inline constexpr char HIGH_PING_INFO_DISCONNECT[] = "multiplayer_highPing_DisconnectInfo";

}  // namespace gearlock::SessionTexts
