#pragma once
// The command line of a program, of the game and of every tool: a row for each option, which --help prints. An option that nobody knows
// is refused.
//
//   double seconds = 2;
//   CommandLine line("shoot [options] out.png view…\nDraws views.");
//   line.Option("--seconds", "N", "how long it has been open", seconds).SetWordCount(2);
//   if (const auto end = line.Read(count, arguments)) return *end;
#include <fmt/format.h>

#include <charconv>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

class CommandLine {
public:
    using SetValue = std::function<bool(const std::string& value)>;  // false: the value does not fit

    explicit CommandLine(std::string about) : _description(std::move(about)) {}

    // Adds an option without a value. It sets `on` to true.
    CommandLine& Switch(std::string name, std::string text, bool& on) {
        return Option(std::move(name), "", std::move(text), [&on](const std::string&) { return on = true; });
    }
    CommandLine& Option(std::string name, std::string value, std::string text, SetValue take) {
        _options.push_back({std::move(name), std::move(value), std::move(text), std::move(take)});
        return *this;
    }
    // Adds an option that sets `target`: a number from 0 on, a text, a path, or several of them with commas between.
    template <class T>
    CommandLine& Option(std::string name, std::string value, std::string text, T& target) {
        return Option(
            std::move(name), std::move(value), std::move(text), SetValue([&target](const std::string& v) { return ReadValue(v, target); }));
    }
    // How many words the line has to have beside its options. Without this call it may have none.
    CommandLine& SetWordCount(size_t least, size_t most = SIZE_MAX) {
        _minWords = least;
        _maxWords = most;
        return *this;
    }
    std::vector<std::string> words;  // the arguments that are not options

    // Reads the arguments. Gives what is wrong with them, in words for whoever wrote them; empty when nothing is.
    std::string Parse(const std::vector<std::string>& arguments) {
        for (size_t i = 0; i < arguments.size(); ++i) {
            std::string name = arguments[i], value;
            if (!name.starts_with("--") && words.size() < _maxWords) {
                words.push_back(name);
                continue;
            }
            const size_t equals = name.find('=');
            if (equals != name.npos) value = name.substr(equals + 1), name.resize(equals);
            if (name == "--help") {
                _isHelpWanted = true;
                continue;
            }
            const Row* option = nullptr;
            for (const Row& row : _options)
                if (row.name == name) option = &row;
            if (!option) return fmt::format("There is no option {}. --help lists them.", name);
            if (!option->value.empty() && equals == std::string::npos) {
                if (++i >= arguments.size()) return fmt::format("{} wants {} behind it.", name, option->value);
                value = arguments[i];
            }
            if (!option->take(value)) return fmt::format("\"{}\" does not fit {} {}.", value, name, option->value);
        }
        return _isHelpWanted || words.size() >= _minWords ? "" : "Something is missing. --help says what.";
    }
    bool IsHelpWanted() const { return _isHelpWanted; }
    std::string Help() const {
        std::string text = _description + "\n\n";
        for (const Row& row : _options) text += fmt::format("  {:<20} {}\n", row.name + " " + row.value, row.text);
        return text + fmt::format("  {:<20} {}\n", "--help", "this text");
    }

    // Reads the command line and prints its mistake or the help. Gives the exit code with which the program has to end then; none: it goes
    // on.
    std::optional<int> Read(int count, char** arguments) {
        if (const std::string wrong = Parse({arguments + 1, arguments + count}); !wrong.empty())
            return std::fprintf(stderr, "%s\n", wrong.c_str()), 2;
        if (_isHelpWanted) return std::fputs(Help().c_str(), stdout), 0;
        return std::nullopt;
    }

    static bool ReadValue(const std::string& text, std::string& target) { return target = text, !text.empty(); }
    static bool ReadValue(const std::string& text, std::filesystem::path& target) { return target = text, !text.empty(); }
    template <class N>
        requires std::is_arithmetic_v<N>
    static bool ReadValue(const std::string& text, N& number) {
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        return error == std::errc() && end == text.data() + text.size() && number >= 0;
    }
    template <class T>
    static bool ReadValue(const std::string& text, std::vector<T>& list) {
        list.clear();
        for (size_t at = 0; at <= text.size();) {
            const size_t comma = std::min(text.find(',', at), text.size());
            if (!ReadValue(text.substr(at, comma - at), list.emplace_back())) return false;
            at = comma + 1;
        }
        return true;
    }
    // Reads a size such as "1080x1920".
    template <class N>
    static bool ReadSize(const std::string& text, N& width, N& height) {
        const size_t x = text.find('x');
        return x != text.npos && ReadValue(text.substr(0, x), width) && ReadValue(text.substr(x + 1), height) && width > 0 && height > 0;
    }

private:
    struct Row {
        std::string name, value, text;  // `value`: what --help calls the option's value; empty for a switch
        SetValue take;                  // reads the option's value
    };
    std::string _description;
    std::vector<Row> _options;
    size_t _minWords = 0, _maxWords = 0;
    bool _isHelpWanted = false;
};
