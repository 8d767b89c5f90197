#pragma once
// A file whose last line is a checksum of all before it: it shows whether a power cut, a full disk or a bad sector has
// damaged the file. Beside it lies what helps then: .bak, a good copy; .new, what was just being written; .broken, what
// could not be read, for somebody who can mend it.
#include "engine/files.h"

namespace engine {

std::string Sealed(std::string text);  // the text with its checksum as the last line
// Takes the checksum off again; false when it is wrong. A text that was edited by hand may lack it.
bool Unseal(std::string_view& text);

// A file with a checksum as its last line, and the copies beside it.
class SealedFile {
public:
    explicit SealedFile(std::filesystem::path file) : _file(std::move(file)) {}
    const std::filesystem::path& Path() const { return _file; }

    // Reads the whole file, or only the value under `name` unless that is empty. `isOlder` tells whether only the backup (.bak) could be
    // read. Throws Unreadable.
    ReadStatus Read(std::string_view name, Value& value, bool* isOlder = nullptr) const;
    std::error_code Write(const Value& value) const;  // both copies, and waits until they are on the disk
    // Writes the text, but does not wait until it is on the disk. With `keepsOld` the file's old text is kept as the backup (.bak).
    std::error_code Replace(std::string_view sealedText, bool keepsOld) const;
    std::error_code RenameToBroken() const;  // renames both copies to .broken, when neither can be read
    std::error_code Remove() const;

    // A good copy of what the file holds now is made in two steps, as many files are copied at once: PrepareGoodCopy() writes it as .bak.new,
    // and ReplaceGoodCopy() puts that in the place of .bak, once the disk has it.
    bool HasGoodCopy() const;
    bool PrepareGoodCopy() const;  // false if the file is damaged, or the copy could not be written
    void StartSync() const;
    bool ReplaceGoodCopy() const;   // puts the prepared copy in the place of the old one
    void DropPreparedCopy() const;  // deletes what PrepareGoodCopy() has written

private:
    // The path of a file in the same folder: this file's name with `end` added, such as ".bak".
    std::filesystem::path Beside(std::string_view end) const { return std::filesystem::path(_file) += end; }
    std::filesystem::path _file;
};

}  // namespace engine
