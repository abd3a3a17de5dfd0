#include "hwaccess/cpu/tests/Test.h"

#include "events/Canceled.h"

bool Test::run(UI_Facade& facade) {
    try {
        getTestAlgorithm().run(facade);
        return true;
    } catch (const Canceled&) {
        return false;
    }
}
