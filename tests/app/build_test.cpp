#include <cstdlib>

#include "support/fresh_folder.h"
#include "support/tests.h"

// Somebody who double-clicks ./run starts two builds in one folder.
TEST(Build, TwoAtOnceBothSucceed) {
    const FreshFolder folder;
    folder.Write(
        "CMakePresets.json", R"({"version": 4, "configurePresets": [{"name": "dev", "generator": "Ninja", "binaryDir": "build"}]})");
    folder.Write("CMakeLists.txt", R"(
cmake_minimum_required(VERSION 3.22)
project(game NONE)
set(NEWEST_CLANG /bin/true CACHE FILEPATH "")
add_custom_target(step ALL COMMAND sleep 0.3)
)");
    std::filesystem::create_directory(folder / "tools");
    std::filesystem::copy_file(SOURCE_DIR "/tools/build", folder / "tools/build");
    const std::string build = (folder / "tools/build").string() + " dev";
    EXPECT_EQ(std::system((build + " & " + build + " && wait $!").c_str()), 0);
}
