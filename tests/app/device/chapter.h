#pragma once

#include <gtest/gtest.h>

#include "app/device/life.h"
#include "app/referee.h"
#include "app/visitor.h"
#include "practice/house/chance.h"
#include "screens/screen_world.h"

// The base class of the parts of a story. It holds the objects that all parts use.
class Chapter {
public:
    Chapter(ScreenWorld& world, Visitor& visitor, Referee& referee, practice::Chance& dice, Life& life)
        : world_(world), visitor_(visitor), referee_(referee), dice_(dice), life_(life) {}

protected:
    void complain(const char* what) const {  // Does nothing if the checker has already found an error.
        if (referee_.isContent()) ADD_FAILURE() << what << visitor_.whereabouts();
    }

    ScreenWorld& world_;
    Visitor& visitor_;
    Referee& referee_;
    practice::Chance& dice_;
    Life& life_;
};
