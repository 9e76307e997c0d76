#include "room_server/RoomServer.h"
