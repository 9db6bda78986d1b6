// What the player has read of the chat, also in earlier sessions: the server tells the last lines anew at each login.
#pragma once

namespace qd {
class GameChatMsg;
}

void noteRead(qd::GameChatMsg&);
void recallRead();     // marks what was read then
bool isChatWaiting();  // something unread that was said to the guild or to the player alone
