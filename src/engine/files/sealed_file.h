#pragma once
// A file whose last line is the sum of all before it, which shows whether a power cut, a full disk or a bad sector has damaged it. Beside
// it lies what helps then: .bak, a good copy; .new, what was just being written; .broken, what nobody could read, for whoever can mend it.
#include "engine/files.h"

namespace engine {

std::string Sealed(std::string text);
// Takes the sum off again; false when it is wrong. A text that was edited by hand may lack it.
bool Unseal(std::string_view& text);

class SealedFile {
public:
    explicit SealedFile(std::filesystem::path file) : _file(std::move(file)) {}
    const std::filesystem::path& Path() const { return _file; }

    // All of it, or what stands there under a name. `isOlder` tells whether only the good copy could be read. Throws Unreadable.
    ReadStatus Read(std::string_view name, Value& value, bool* isOlder = nullptr) const;
    std::error_code Write(const Value& value) const;                            // both copies, and waits until they are on the disk
    std::error_code Replace(std::string_view sealedText, bool keepsOld) const;  // waits for nothing; the old one becomes the good copy
    std::error_code LayAside() const;                                           // both copies, of which neither can be read
    std::error_code Remove() const;

    // A good copy of what the file holds now. Many are made together: first all are written, then each takes its place.
    bool HasGoodCopy() const;
    bool PrepareGoodCopy() const;
    void StartSync() const;
    bool TakeGoodCopy() const;
    void DropGoodCopy() const;

private:
    std::filesystem::path Beside(std::string_view end) const { return std::filesystem::path(_file) += end; }
    std::filesystem::path _file;
};

}  // namespace engine
