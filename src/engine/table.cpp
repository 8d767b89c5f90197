#include "engine/table.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/csv.h"

namespace engine {

std::vector<CsvLine> ReadCsv(std::string_view text) {
    std::vector<CsvLine> lines;
    if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);
    int number = 1;
    for (size_t i = 0; i < text.size();) {
        CsvLine line{number, {}};
        std::string cell;
        bool quoted = false, any = false;
        for (;; ++i) {
            const char c = i < text.size() ? text[i] : '\n';
            if (c == '\n') ++number;
            if (quoted) {
                if (i >= text.size()) {
                    line.hasUnclosedQuote = true;
                    line.cells.push_back(std::move(cell));
                    break;
                }
                if (c != '"') cell += c;
                else if (i + 1 < text.size() && text[i + 1] == '"') cell += '"', ++i;
                else quoted = false;
            } else if (c == '"') quoted = any = true;
            else if (c == ',' || c == '\n') {
                line.cells.push_back(std::move(cell));
                cell.clear();
                if (c == '\n') {
                    ++i;
                    break;
                }
                any = true;
            } else if (c != '\r') {
                cell += c;
                any = any || c != ' ';
            }
        }
        if (any && !line.cells.empty() && !line.cells[0].starts_with('#')) lines.push_back(std::move(line));
    }
    return lines;
}

static bool ReadFile(const std::filesystem::path& file, std::string& text) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return false;
    std::ostringstream all;
    all << in.rdbuf();
    text = std::move(all).str();
    return true;
}

static std::string ColumnOf(const Field& field) {
    std::string name(field.columns);
    if (name.ends_with("_{0}")) name.resize(name.size() - 4);
    return name;
}

static bool IsRowList(const Type& type) { return type.kind == Type::Kind::List && type.element().kind == Type::Kind::Record; }

namespace {

// The columns of one kind of row, and of the rows inside it.
struct RowColumns {
    // A field that is written in one column.
    struct PlainColumn {
        const Field* field;
        size_t column;
    };
    struct NestedRows {
        const Field* field;
        std::unique_ptr<RowColumns> inner;
    };
    std::vector<PlainColumn> plain;
    std::vector<NestedRows> nested;

    // Finds the column of each field and takes it out of `header`. Adds a line to `errors` for each column that is missing.
    RowColumns(const Record& record, const std::string& prefix, std::map<std::string, size_t>& header, const std::string& file,
        std::vector<std::string>& errors) {
        for (const Field& f : record.Fields()) {
            if (f.noColumn) continue;
            const std::string name = prefix + ColumnOf(f);
            const Type& type = f.type();
            if (IsRowList(type)) {
                nested.push_back({&f, std::make_unique<RowColumns>(type.element().record(), name + ".", header, file, errors)});
            } else if (type.kind == Type::Kind::Record) {
                nested.push_back({&f, std::make_unique<RowColumns>(type.record(), name + ".", header, file, errors)});
            } else if (const auto at = header.find(name); at != header.end()) {
                plain.push_back({&f, at->second});
                header.erase(at);
            } else {
                errors.push_back(fmt::format("{}:1: column \"{}\" is missing", file, name));
            }
        }
    }

    bool IsBlank(const CsvLine& line) const {
        for (const PlainColumn& p : plain)
            if (p.column < line.cells.size() && !line.cells[p.column].empty()) return false;
        for (const NestedRows& n : nested)
            if (n.field->type().kind == Type::Kind::Record && !n.inner->IsBlank(line)) return false;
        return true;
    }

    bool IsWhollyBlank(const CsvLine& line) const {
        return IsBlank(line) && std::ranges::all_of(nested, [&](const NestedRows& n) { return n.inner->IsWhollyBlank(line); });
    }

    void Fill(void* row, const CsvLine& line, const std::string& file, std::vector<std::string>& errors) const {
        for (const PlainColumn& p : plain) {
            const std::string& cell = p.column < line.cells.size() ? line.cells[p.column] : std::string();
            if (cell.empty()) continue;  // keeps the field's default
            if (!ParseText(p.field->type(), p.field->access(row), cell))
                errors.push_back(fmt::format("{}:{}: \"{}\" does not fit column \"{}\"", file, line.number, cell, ColumnOf(*p.field)));
        }
        for (const NestedRows& n : nested)
            if (n.field->type().kind == Type::Kind::Record) n.inner->Fill(n.field->access(row), line, file, errors);
            else n.inner->Read(n.field->type(), n.field->access(row), line, file, errors);
    }

    // Reads one line into a list: as a new row or, when its own columns are blank, as more rows inside the last one.
    void Read(const Type& list, void* rows, const CsvLine& line, const std::string& file, std::vector<std::string>& errors) const {
        if (!IsBlank(line)) return Fill(list.add(rows), line, file, errors);
        const size_t count = list.count(rows);
        if (!count && !IsWhollyBlank(line))
            errors.push_back(fmt::format("{}:{}: there is no row above to which this belongs", file, line.number));
        if (!count) return;
        void* last = list.item(rows, count - 1);
        for (const NestedRows& n : nested)
            if (n.field->type().kind == Type::Kind::List) n.inner->Read(n.field->type(), n.field->access(last), line, file, errors);
    }
};

}  // namespace

bool LoadRows(const std::filesystem::path& path, const Type& list, void* rows, std::vector<std::string>& errors) {
    const std::string file = path.string();
    std::string text;
    if (!ReadFile(path, text)) {
        errors.push_back(fmt::format("{}: cannot be read", file));
        return false;
    }
    const size_t before = errors.size();
    const auto lines = ReadCsv(text);
    if (lines.empty()) {
        errors.push_back(fmt::format("{}:1: has no line of column names", file));
        return false;
    }
    std::map<std::string, size_t> header;
    for (size_t i = 0; i < lines[0].cells.size(); ++i)
        if (!lines[0].cells[i].empty() && !header.emplace(lines[0].cells[i], i).second)
            errors.push_back(fmt::format("{}:1: column \"{}\" stands there twice", file, lines[0].cells[i]));

    for (const CsvLine& line : lines)
        if (line.hasUnclosedQuote) errors.push_back(fmt::format("{}:{}: a quote is never closed", file, line.number));
        else if (line.cells.size() != lines[0].cells.size())
            errors.push_back(fmt::format(
                "{}:{}: has {} cells, and line {} has {}", file, line.number, line.cells.size(), lines[0].number, lines[0].cells.size()));

    list.clear(rows);
    if (list.element().kind != Type::Kind::Record) {  // plain values, one a line
        for (size_t i = 1; i < lines.size(); ++i)
            if (!ParseText(list.element(), list.add(rows), lines[i].cells[0]))
                errors.push_back(fmt::format("{}:{}: \"{}\" does not fit", file, lines[i].number, lines[i].cells[0]));
        return errors.size() == before;
    }
    const RowColumns columns(list.element().record(), "", header, file, errors);
    for (const auto& [name, at] : header)
        if (!name.starts_with('#')) errors.push_back(fmt::format("{}:1: column \"{}\" is unknown", file, name));
    if (errors.size() == before)
        for (size_t i = 1; i < lines.size(); ++i) columns.Read(list, rows, lines[i], file, errors);
    return errors.size() == before;
}

bool LoadTable(const std::filesystem::path& folder, const Record& record, void* table, std::vector<std::string>& errors) {
    const size_t before = errors.size();
    std::map<std::string, const Field*> values;
    for (const Field& f : record.Fields()) {
        if (f.noColumn) continue;
        const Type& type = f.type();
        if (IsRowList(type)) LoadRows(folder / (ColumnOf(f) + ".csv"), type, f.access(table), errors);
        else values[ColumnOf(f)] = &f;
    }
    if (values.empty()) return errors.size() == before;

    const std::filesystem::path path = folder / "values.csv";
    std::string text;
    if (!ReadFile(path, text)) errors.push_back(fmt::format("{}: cannot be read", path.string()));
    else {
        const auto lines = ReadCsv(text);
        for (size_t i = 0; i < lines.size(); ++i) {
            const auto& cells = lines[i].cells;
            if (i == 0 && cells[0] == "name") continue;
            const auto at = values.find(cells[0]);
            if (at == values.end()) {
                errors.push_back(fmt::format("{}:{}: \"{}\" is unknown or stands there twice", path.string(), lines[i].number, cells[0]));
                continue;
            }
            if (cells.size() != 2 || !ParseText(at->second->type(), at->second->access(table), cells[1]))
                errors.push_back(fmt::format("{}:{}: \"{}\" does not fit \"{}\"", path.string(), lines[i].number,
                    fmt::join(cells.begin() + 1, cells.end(), ","), cells[0]));
            values.erase(at);
        }
        for (const auto& [name, field] : values) errors.push_back(fmt::format("{}: \"{}\" is missing", path.string(), name));
    }
    return errors.size() == before;
}

}  // namespace engine
