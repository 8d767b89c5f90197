#pragma once
// A kind of player that playcurve can simulate. Each has a file in people/: when this player opens the game, what differs from the steady
// player, and the goals of the game's balance that his progress has to meet.
//
//   const PersonEntry evenings({.name = "evenings", .visits = [](int) { return std::vector<Visit>{{20, 2}}; }, .reaches = {{7, 20801}}});
#include <string>
#include <vector>

// One time that the simulated player opens the game.
struct Visit {
    double at, hours;  // the hour of the day at which the game is opened, and for how many hours
};

// What one kind of simulated player does, and the progress that is expected of him.
struct Person {
    std::string name;
    // Returns the player's visits on a day. Day 1 is a Saturday.
    std::vector<Visit> (*visits)(int day) = [](int) { return std::vector<Visit>{{8, 0.5}, {12.5, 0.25}, {17, 1.5}}; };

    bool buysEverything = false;  // buys everything that is sold for money
    bool watchesAds = false;      // watches every ad that is offered
    bool entersDungeons = true;
    bool savesGems = true;          // false: gems are spent on the first kind of summons as soon as they are there
    bool seesMoreThanDots = true;   // false: equips things only where a red dot shines
    bool raisesAllStats = true;     // false: gold goes into attack alone
    bool buysCheapestStat = false;  // true: gold goes into the cheapest card, whatever it gives

    // The stages between which this player has to be at the end of a day.
    struct Reach {
        int day, least, most = 999999;  // least, most: numbers of stages
    };
    std::vector<Reach> reaches;  // the progress that this player has to make
    double mainQuestsADay = 0;   // how many main quests this player has to complete a day on average, from the second week on
    // Compares two kinds of player: after `days` days this player may be at most about a day's progress ahead of where the player
    // named `other` is after `daysPlayedByOther` days.
    struct Comparison {
        int days = 0;            // days that this player has played at the comparison
        const char* other = "";  // the name of the player to compare with
        int daysPlayedByOther = 0;
    } progressComparedWith;  // this player may be at most about a day ahead of that one
    bool isSteady = false;   // the player for whom the game is balanced: follows the plan, and is never stuck for long
};

// Adds a kind of player to those that playcurve can simulate. All() returns them in the order of their files.
class PersonEntry {
public:
    explicit PersonEntry(Person person) { All().push_back(std::move(person)); }
    static std::vector<Person>& All() {
        static std::vector<Person> all;
        return all;
    }
};
