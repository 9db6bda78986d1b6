#pragma once
#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "Classes/Template/TemplateManager.h"
#include "base/files.h"
#include "core/lines.h"

// An empty content folder, which the loaders read while the test runs.
class DataFolder : public testing::Test {
 protected:
    DataFolder() { base::Files::get().setSearchPaths({folder}); }
    ~DataFolder() override { std::filesystem::remove_all(folder); }

    // Data is written with ' for ".
    void put(const std::string& path, std::string text) const {
        std::ranges::replace(text, '\'', '"');
        std::filesystem::create_directories((folder / path).parent_path());
        std::ofstream(folder / path) << text;
    }

    // The table that a loader makes of one file.
    template <class T>
    const qd::TemplateManager<T>& load(void (*loader)(), const std::string& path, const std::string& text) const {
        qd::TemplateManager<T>::destroyInstance();
        put(path, text);
        loader();
        return *qd::TemplateManager<T>::getInstance();
    }

    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("data" + std::to_string(getpid()));
    Lines log;
};
