// balance: writes the tables of prices, levels, foes and rewards from the files of numbers beside this one, and prints how strong a player
// becomes with his gold.
#include "balance.h"

#include <cmath>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>

#include "app/command_line.h"
#include "economy/big_number.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "engine/game.h"
#include "engine/text_lines.h"
#include "support/fresh_folder.h"

namespace fs = std::filesystem;

namespace {

// The functions that write the game's tables, each under the name of the file of numbers that it reads.
std::map<std::string, std::function<void(const NumbersFile&)>>& Writers() {
    static std::map<std::string, std::function<void(const NumbersFile&)>> writers;
    return writers;
}

// The functions that print a report when all tables are written.
std::vector<std::function<void()>>& Reports() {
    static std::vector<std::function<void()>> reports;
    return reports;
}

std::string currentFeature;  // the feature whose tables are being written
bool onlyCheck = false;      // --check: no table is written
int changed = 0;             // number of tables that differ from their files in assets/tables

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

// All lines that were read, each with its file and number.
static std::vector<std::pair<std::string, std::string>>& Lines() {
    static std::vector<std::pair<std::string, std::string>> lines;
    return lines;
}

// Ends the program with an error that names the line with these words. Lines of the feature that is being written come first, and whole
// words before parts of words.
[[noreturn]] static void FailAt(const std::string& words, const std::string& why) {
    for (const std::string& file : {currentFeature + ".txt:", std::string()})
        for (const char* end : {" ", ""})
            for (const auto& [place, text] : Lines())
                if (place.starts_with(file) && (" " + text + " ").find(end + words + end) != text.npos) Fail(place + ": " + why);
    Fail(why);
}

double ParseAmount(const std::string& text) {
    BigNumber number;
    if (!number.Parse(text)) FailAt(text, "\"" + text + "\" is no amount");
    return number.GetValueInDouble();
}

double ParseNumber(const std::string& word) {
    char* end = nullptr;
    const double figure = std::strtod(word.c_str(), &end);
    if (end == word.c_str() || !std::isfinite(figure)) FailAt(word, "\"" + word + "\" is no number");
    return figure;
}

int ParseInteger(const std::string& word) {
    const double figure = std::trunc(ParseNumber(word));
    if (std::abs(figure) > INT32_MAX) FailAt(word, "\"" + word + "\" is too much");
    return static_cast<int>(figure);
}

const std::string& NumbersFile::Row::operator[](size_t word) const {
    if (word < size()) return data()[word];
    std::string words;
    for (const std::string& one : *this) words += (words.empty() ? "" : " ") + one;
    FailAt(words, "something is missing behind \"" + words + "\"");
}

std::string ShortText(double amount) {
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
    if (star != word.npos) amount = std::atoi(word.c_str() + star + 1);
    if (amount == 0 || amount < -1) FailAt(word, "\"" + word + "\" is nothing");
    if (!engine::EnumValue<ResourceType>(kind)) FailAt(word, "there is no kind of reward called \"" + kind + "\"");
}

int Reward::Id() const {
    if (which.empty()) return -1;
    const auto money = engine::EnumValue<MoneyType>(which);
    return money ? static_cast<int>(*money) : ParseInteger(which);
}

std::string Reward::Cells() const { return kind + "," + std::to_string(Id()) + "," + std::to_string(amount); }

NumbersFile::NumbersFile(const fs::path& file) : _file(file.filename().string()) {
    if (!fs::exists(file)) Fail("cannot read " + file.string());
    for (const auto& [number, text] : engine::TextLines(file)) {
        std::istringstream words(text);
        Row row;
        std::string line;
        for (std::string word; words >> word; line += (line.empty() ? "" : " ") + word) row.push_back(word);
        if (row.empty() || row[0][0] == '#') continue;
        _rows.push_back(row);
        Lines().emplace_back(_file + ":" + std::to_string(number), line);
    }
}

// The number of words in `name` if the row begins with them and has more words after them; otherwise 0.
static ptrdiff_t CountNameWords(const NumbersFile::Row& row, const std::string& name) {
    std::istringstream words(name);
    const NumbersFile::Row wanted{std::istream_iterator<std::string>(words), {}};
    return row.size() > wanted.size() && std::equal(wanted.begin(), wanted.end(), row.begin()) ? static_cast<ptrdiff_t>(wanted.size()) : 0;
}

NumbersFile::Row NumbersFile::Words(const std::string& name) const {
    Row found;
    for (const Row& row : _rows)
        if (const ptrdiff_t words = CountNameWords(row, name)) found.insert(found.end(), row.begin() + words, row.end());
    if (found.empty()) Fail(_file + " has no line \"" + name + "\"");
    return found;
}

double NumbersFile::Number(const std::string& name) const {
    for (const Row& row : _rows) {
        const ptrdiff_t words = CountNameWords(row, name);
        if (words && IsNumber(row[static_cast<size_t>(words)])) return ParseNumber(row[static_cast<size_t>(words)]);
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

TableWriter::TableWriter(const std::string& name, std::function<void(const NumbersFile&)> write) { Writers()[name] = std::move(write); }
ReportPrinter::ReportPrinter(std::function<void()> print) { Reports().push_back(std::move(print)); }

int main(int count, char** words) {
    CommandLine line(
        "balance [--check]\n"
        "Writes the long tables of assets/tables from the few numbers in tools/balance/*.txt, and reports what they come to.");
    line.Switch("--check", "writes nothing; says which tables are old, and ends with 1 if any is", onlyCheck);
    if (const auto end = line.Read(count, words)) return *end;
    const FreshFolder folder;
    engine::Game game({.assets = fs::path(SOURCE_DIR) / "assets", .saves = folder / "saves", .cloud = folder / "cloud"});
    for (const auto& [name, write] : Writers()) {
        currentFeature = name;
        write(NumbersFile(fs::path(SOURCE_DIR) / "tools/balance" / (name + ".txt")));
    }
    if (onlyCheck) return changed ? 1 : 0;
    for (const auto& print : Reports()) print();
}
