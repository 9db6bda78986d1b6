// Tasks.
#include "net/send.h"
#include "proto/task_messages.h"

using namespace qd;

void NetHandler::getTasksIsFinished() { send<MessageTaskIsFinished>({.wait = false}); }
