// Plays, replays and compares matches without players or a screen: vortiglade-sim COMMAND [options]

#include "devtools/Commands.h"

int main(int count, char** arguments)
{
    return Krel::RunCommand(count, arguments);
}
