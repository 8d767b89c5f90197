#pragma once
// A kind of player that playcurve can simulate. Each has a file in people/: when he opens the game, what he does otherwise than the steady
// player, and what the game promises him.
//
//   const PersonEntry evenings({.name = "evenings", .visits = [](int) { return std::vector<Visit>{{20, 2}}; }, .reaches = {{7, 20801}}});
#include <string>
#include <vector>

struct Visit {
    double at, hours;  // o'clock, and for how long
};

struct Person {
    std::string name;
    std::vector<Visit> (*visits)(int day) = [](int) {
        return std::vector<Visit>{{8, 0.5}, {12.5, 0.25}, {17, 1.5}};
    };  // day 1 is a Saturday

    bool buysEverything = false;  // he buys everything that is sold for money
    bool watchesAds = false;      // he watches every ad that he is offered
    bool entersDungeons = true;
    bool savesGems = true;         // false: they go into the topmost card as soon as they are there
    bool seesMoreThanDots = true;  // false: he dresses and fills his sockets where a red dot shines, and nowhere else
    bool raisesAll = true;         // false: gold goes into attack alone
    bool goesByPrice = false;      // true: gold goes into the cheapest card, whatever it gives

    // Where he stands at the end of a day, at least and at most.
    struct Reach {
        int day, least, most = 999999;
    };
    std::vector<Reach> reaches;
    double slipsADay = 0;  // main quests, at least, from the second week on
    // Another kind of player whom this one may not leave behind: after `days` he is hardly further than the other after `hisDays`.
    struct Limit {
        int days = 0;
        const char* other = "";
        int hisDays = 0;
    } limit;
    bool isSteady = false;  // the game is made for him: he keeps to its plan, and nothing makes him wait
};

// Registers a person. All() has them in the order of their files.
class PersonEntry {
public:
    explicit PersonEntry(Person person) { All().push_back(std::move(person)); }
    static std::vector<Person>& All() {
        static std::vector<Person> all;
        return all;
    }
};
