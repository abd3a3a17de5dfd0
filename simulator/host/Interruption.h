// Ctrl-C, kill, or a terminal that is gone: the first one asks for the end of the running command, the second
// one ends the program at once.
#pragma once

/// Comes first of all, and once. It works whatever handlers the component installs later; programs that the
/// component runs ignore all of it, so none is torn off while it puts a setting back.
void listenForInterrupts();

bool isInterrupted();
