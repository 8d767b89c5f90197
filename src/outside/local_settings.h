#pragma once
// Reads the text files with which an operator sets up the local services (store, gift codes, remote configuration, time): "key = value" a
// line. A line that nobody understands does not count, and the log names its file, its number and the word.
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace outside {

const std::filesystem::path& Folder();  // Options::cloud, where the local services keep their files

// Takes one line of a file. Returns the word in it that it does not understand, or an empty text.
using LineReader = std::function<std::string(const std::string& key, const std::string& value)>;
void ReadLines(const std::filesystem::path& file, const LineReader& read);

using Settings = std::map<std::string, std::string, std::less<>>;
Settings ReadSettings(std::string_view name);  // empty when there is no such file
// The part of the game that uses a file registers a check for its lines here, and CheckLine runs it.
void SetLineCheck(std::string_view name, LineReader check);
// Returns the word that the check of the file `name` does not understand, or an empty text.
std::string CheckLine(std::string_view name, const std::string& key, const std::string& value);
// Whether the text is a number from `from` to `to`, with or without a decimal point.
bool IsNumber(const std::string& text, double from, double to);
bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> words);

bool AreLocalServicesReachable();                 // false without a network, or when an operator has switched the services off
std::string LocalizedText(std::string_view key);  // a text in the game's language

std::string FindAccountOfGuest(const std::string& guest);  // the account that this guest has signed in to since; empty: none
bool IsSignInSaved();  // whether the next start will know who is signed in; false while the disk refuses to write it

// Holds a lock for as long as this object lives, since two games on one machine may share Folder(). To change a file there, take the lock that
// has the default name, read the file anew and write it.
class FolderLock {
public:
    // `name`: the file in Folder() that stands for the lock; it is made if it is missing. If another game holds the lock, this one waits until it
    // is free. With `waits` = false it goes on without the lock and sets `isHeldByAnother`.
    explicit FolderLock(const std::filesystem::path& name = "lock", bool waits = true);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();
    bool isHeldByAnother = false;

private:
    int _lockFile;
};

// Reads a file anew each time it is needed, as another game may have changed it. While it cannot be read, what was read last counts.
class CachedFile {
public:
    bool Renew(const std::function<void()>& read);  // false: no reading has succeeded yet; the log says why
    void Forget() { _nextReadAt = 0; }

private:
    bool _hasBeenRead = false;
    double _nextReadAt = 0;
};

}  // namespace outside
