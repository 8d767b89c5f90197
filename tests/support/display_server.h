#pragma once
// A display that nobody sees, with a server of its own: what a window shows there can be read. Throws when the machine has no Xvfb, so
// ask IsInstalled first.
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <stdexcept>
#include <string>

#include "support/fresh_folder.h"

class DisplayServer {
public:
    static bool IsInstalled() { return std::system("command -v Xvfb > /dev/null") == 0; }

    // An `extension` of the X protocol that the display shall lack, such as "GLX".
    explicit DisplayServer(const char* extension = nullptr) {
        int number[2];
        if (pipe(number) != 0) throw std::runtime_error("there is no pipe");
        _server = fork();
        if (_server == 0) {
            const std::string out = std::to_string(number[1]);
            execlp("Xvfb", "Xvfb", "-displayfd", out.c_str(), "-screen", "0", "600x1000x24", "-nolisten", "tcp", "-fbdir",
                _folder.path.c_str(), extension ? "-extension" : nullptr, extension, nullptr);
            _exit(1);
        }
        close(number[1]);
        char name[16]{};
        const ssize_t length = read(number[0], name, sizeof name - 1);
        close(number[0]);
        if (length <= 0) throw std::runtime_error("Xvfb does not start");
        _name = ":" + std::string(name, strcspn(name, "\n"));
    }
    DisplayServer(const DisplayServer&) = delete;
    ~DisplayServer() { Die(); }

    const std::string& Name() const { return _name; }  // the value that the variable DISPLAY needs, such as ":1"
    // Kills the server's process, as if it had crashed.
    void Die() {
        if (_server <= 0) return;
        kill(_server, SIGKILL);
        waitpid(_server, nullptr, 0);
        _server = 0;
    }

    // 0xRRGGBB, counted from the upper left.
    uint32_t PixelAt(int x, int y) const {
        std::ifstream screen(_folder / "Xvfb_screen0", std::ios::binary);
        uint32_t header[25]{};
        screen.read(reinterpret_cast<char*>(header), sizeof header);
        for (uint32_t& field : header) field = __builtin_bswap32(field);
        constexpr int kSize = 0, kBytesInALine = 12, kColors = 19;
        screen.seekg(header[kSize] + header[kColors] * 12 + uint32_t(y) * header[kBytesInALine] + uint32_t(x) * 4);
        uint32_t pixel = 0;
        screen.read(reinterpret_cast<char*>(&pixel), sizeof pixel);
        return pixel & 0xFFFFFF;
    }

private:
    const FreshFolder _folder;
    std::string _name;
    pid_t _server = 0;
};
