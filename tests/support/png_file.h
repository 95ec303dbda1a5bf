// Reads back the pictures that a test has made.
#pragma once

#include <png.h>

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;  // blue, green, red, alpha; rows without gaps
};

inline Picture readPng(const std::string& path) {
    png_image header = {};
    header.version = PNG_IMAGE_VERSION;
    Picture picture;
    if (png_image_begin_read_from_file(&header, path.c_str())) {
        header.format = PNG_FORMAT_BGRA;
        picture.pixels.resize(PNG_IMAGE_SIZE(header));
        png_image_finish_read(&header, nullptr, picture.pixels.data(), 0, nullptr);
    }
    if (header.warning_or_error & PNG_IMAGE_ERROR) throw std::runtime_error(header.message);
    picture.width = static_cast<int>(header.width);
    picture.height = static_cast<int>(header.height);
    return picture;
}
