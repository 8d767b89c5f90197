#pragma once
// Tables that are written from a few numbers. A feature has its numbers in <feature>.txt and beside it, in <feature>.cpp, what makes
// tables of them:
//
//   const TableWriter pets("pets", [](const Numbers& numbers) {
//       auto levels = Table("Pet.PetConfigData", "levels");
//       levels << "level,copies\n";
//       …
//   });
#include <filesystem>
#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <vector>

[[noreturn]] void Fail(const std::string& why);
double ParseAmount(const std::string& text);  // reads an amount as the game shows it, such as "12.5A"
double ParseNumber(const std::string& word);  // reads "2.5" or "3%", which gives 3
int ParseInteger(const std::string& word);    // reads a number as ParseNumber does, and drops its fraction
std::string ShortText(double amount);         // the amount as the game shows it, rounded to three digits: 12.3A

constexpr double SECONDS_OF_A_WAVE = 8;
double SecondsBetweenHits(const std::string& foe, bool isBoss);  // seconds from one hit to the next

// The number of a stage, counted from the first: 1 for 10101.
int NumberOfStage(int stage);
struct BossStrength {
    double health, attack, gold;  // attack: damage per second; gold: what one wave before the boss gives
};
BossStrength BossBetweenStages(double number);  // the boss of the stage with this number; 2.5 lies between the second and the third

// A file of numbers: a line is a row of words. What begins with # is a remark.
class NumbersFile {
public:
    explicit NumbersFile(const std::filesystem::path& file);
    struct Row : std::vector<std::string> {
        using vector::vector;
        const std::string& operator[](size_t word) const;  // ends the program if there is no such word, and names the line
        const std::string& at(size_t word) const { return (*this)[word]; }
    };
    const std::vector<Row>& Rows() const { return _rows; }
    // What follows these words, in all the lines that begin with them.
    Row Words(const std::string& name) const;
    // The first number after these words: of "idle share  20  percent of what fighting on would bring" the 20, of "3%" the 3.
    double Number(const std::string& name) const;

private:
    std::string _file;
    std::vector<Row> _rows;
};

// Lines such as "level 4  20301": a fight of that level is as hard as the boss of that stage. For levels between two lines the stage is
// interpolated.
class DifficultyByLevel {
public:
    explicit DifficultyByLevel(const NumbersFile& numbers, const std::string& name = "level");
    BossStrength BossAt(int level) const;
    int LastLevel() const { return _stages.rbegin()->first; }

private:
    std::map<int, int> _stages;  // by the level of each line: the number of the campaign stage that is as hard
};

// A reward as the files of numbers write it: "money/gem*300" is 300 gems, "hero/108*1" the hero 108.
struct Reward {
    std::string kind, which;
    int amount = 1;
    explicit Reward(const std::string& word);  // reads "kind/which*amount", such as "money/gem*10"
    int Id() const;                            // the number that `which` stands for; -1 if it is empty
    std::string Cells() const;                 // kind, id and amount, as all tables have them
};

// Writes a table of assets/tables: what was streamed into it goes to the file when it is destroyed, unless the file says that already.
class Table : public std::ostringstream {
public:
    Table(const std::string& type, const std::string& list);
    ~Table() override;

private:
    std::filesystem::path _file;
};

// Registers a feature's function that writes tables, under the name of its file of numbers. They run in the order of their names, and each
// may read the tables of those before it.
class TableWriter {
public:
    TableWriter(const std::string& name, std::function<void(const NumbersFile&)> write);
};
// Registers a report that is printed when all tables are written.
class ReportPrinter {
public:
    explicit ReportPrinter(std::function<void()> print);
};
