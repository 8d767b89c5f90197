// balance: writes the tables of prices, levels, foes and rewards from the files of numbers beside this one, and prints what gold makes
// of a player.
#include "balance.h"

#include <cmath>
#include <fstream>
#include <iostream>
#include <map>

#include "app/command_line.h"
#include "economy/big_number.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "engine/game.h"

namespace fs = std::filesystem;

namespace {

std::map<std::string, std::function<void(const Numbers&)>>& Writers() {
    static std::map<std::string, std::function<void(const Numbers&)>> writers;
    return writers;
}

std::vector<std::function<void()>>& Reports() {
    static std::vector<std::function<void()>> reports;
    return reports;
}

bool onlyCheck = false;
int changed = 0;

std::string Contents(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

bool IsNumber(const std::string& word) { return std::isdigit(static_cast<unsigned char>(word[word[0] == '-' && word.size() > 1])); }

}  // namespace

void Fail(const std::string& why) {
    std::cerr << "balance: " << why << "\n";
    std::exit(1);
}

double Amount(const std::string& text) {
    BigNumber number;
    if (!number.Parse(text)) Fail("\"" + text + "\" is no amount");
    return number.GetValueInDouble();
}

std::string Text(double amount) {
    const double step = std::pow(10, std::floor(std::log10(std::max(amount, 1.0))) - 2);
    const double rounded = amount < 100 ? std::max(1.0, std::round(amount)) : std::round(amount / step) * step;
    std::string text = BigNumber(UnitType::normal, rounded).GetValueTextInNormal();
    std::erase(text, ',');
    return text;
}

Reward::Reward(const std::string& word) {
    const size_t slash = word.find('/'), star = word.find('*');
    kind = word.substr(0, std::min(slash, star));
    if (slash != word.npos) which = word.substr(slash + 1, star == word.npos ? star : star - slash - 1);
    if (star != word.npos) amount = std::stoi(word.substr(star + 1));
    if (!engine::EnumValue<ResourceType>(kind)) Fail("there is no kind of reward called \"" + kind + "\"");
}

int Reward::Id() const {
    if (which.empty()) return -1;
    const auto money = engine::EnumValue<MoneyType>(which);
    return money ? static_cast<int>(*money) : std::stoi(which);
}

std::string Reward::Cells() const { return kind + "," + std::to_string(Id()) + "," + std::to_string(amount); }

Numbers::Numbers(const fs::path& file) : _file(file.filename().string()) {
    std::ifstream in(file);
    if (!in) Fail("cannot read " + file.string());
    for (std::string text; std::getline(in, text);) {
        std::istringstream words(text);
        Row row;
        for (std::string word; words >> word;) row.push_back(word);
        if (!row.empty() && row[0][0] != '#') _rows.push_back(row);
    }
}

// How many words the name has, if the row begins with it and goes on.
static ptrdiff_t Named(const Numbers::Row& row, const std::string& name) {
    std::istringstream words(name);
    const Numbers::Row wanted{std::istream_iterator<std::string>(words), {}};
    return row.size() > wanted.size() && std::equal(wanted.begin(), wanted.end(), row.begin()) ? static_cast<ptrdiff_t>(wanted.size()) : 0;
}

Numbers::Row Numbers::Words(const std::string& name) const {
    Row found;
    for (const Row& row : _rows)
        if (const ptrdiff_t words = Named(row, name)) found.insert(found.end(), row.begin() + words, row.end());
    if (found.empty()) Fail(_file + " has no line \"" + name + "\"");
    return found;
}

double Numbers::Number(const std::string& name) const {
    for (const Row& row : _rows) {
        const ptrdiff_t words = Named(row, name);
        if (words && IsNumber(row[static_cast<size_t>(words)])) return std::stod(row[static_cast<size_t>(words)]);
    }
    Fail(_file + " has no number for \"" + name + "\"");
}

Table::Table(const std::string& type, const std::string& list) : _file(fs::path(SOURCE_DIR) / "assets/tables" / type / (list + ".csv")) {
    *this << "# written by tools/balance\n";
}

Table::~Table() {
    if (Contents(_file) == str()) return;
    ++changed;
    std::cout << (onlyCheck ? "old: " : "written: ") << fs::relative(_file, SOURCE_DIR).string() << "\n";
    if (onlyCheck) return;
    fs::create_directories(_file.parent_path());
    std::ofstream out(_file, std::ios::binary);
    if (!(out << str()).flush()) Fail("cannot write " + _file.string());
}

WritesTables::WritesTables(const std::string& name, std::function<void(const Numbers&)> write) { Writers()[name] = std::move(write); }
PrintsReport::PrintsReport(std::function<void()> print) { Reports().push_back(std::move(print)); }

int main(int count, char** words) {
    CommandLine line(
        "balance [--check]\n"
        "Writes the long tables of assets/tables from the few numbers in tools/balance/*.txt, and reports what they come to.");
    line.Switch("--check", "writes nothing; says which tables are old, and ends with 1 if any is", onlyCheck);
    if (const auto end = line.Read(count, words)) return *end;
    engine::Game game({.assets = fs::path(SOURCE_DIR) / "assets", .saves = fs::temp_directory_path(), .cloud = fs::temp_directory_path()});
    for (const auto& [name, write] : Writers()) write(Numbers(fs::path(SOURCE_DIR) / "tools/balance" / (name + ".txt")));
    if (onlyCheck) return changed ? 1 : 0;
    for (const auto& print : Reports()) print();
}
