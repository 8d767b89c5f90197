#pragma once
// What the program knows of itself.

struct Application {
    static constexpr const char* Version = "1.1.01";
};
