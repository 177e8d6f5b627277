// News between missions, and what the company says about its heroes.
#pragma once

#include <string>

#include "gamedata/kinds/HeroClasses.h"

struct XmlElement;

class Bulletins {
public:
    // start-up
    static void readBulletins(const XmlElement& file);       // data/bulletins
    static void readHeroClassTexts(const XmlElement& file);  // data/heroClasses

    // The seeded ones stay the same until new seeds are drawn.
    static void GenerateNewBulletinSeeds();
    static std::string getBulletinCopy();                         // about the last mission
    static std::string getDebugBulletinCopy(int cheatIncrement);  // about one so many missions later
    static const std::string& GetRandomBulletinLoss();
    static const std::string& GetRandomBulletinExtra();
    static const std::string& GetRandomBulletinPropaganda();
    static const std::string& GetRandomFreeReviveMessage();
    static const std::string& GetRandomHeroDiedMessage();  // another one each time

    static std::string getClassDescription(ENUM_HeroClass heroClass);
    static std::string getClassEncyclopediaExtra(ENUM_HeroClass heroClass);
};
