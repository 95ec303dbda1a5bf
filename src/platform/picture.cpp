/*
 * Turns rows of four-byte BGR pixels into PNG files and JPEG data. The PNG side works in pieces:
 * the constructor opens a temporary file and writes the header, writeRows adds rows over as many
 * calls as wanted, and finish gives the file its real name. If finish does not get that far, the
 * destructor removes the unfinished file. The JPEG side does a whole picture in one call, into
 * memory that the caller provides.
 */
#include "platform/picture.h"

#include <jpeglib.h>
#include <png.h>

#include <cerrno>
#include <csetjmp>
#include <cstdio>
#include <stdexcept>

#include "platform/system.h"

// Both libraries report errors by a call that must not return. PNG's throws; JPEG's cannot lose its one error
// (the buffer is full) and jumps.

namespace {

[[noreturn]] void failPng(png_structp, png_const_charp text) { throw std::runtime_error(text); }
void ignoreWarning(png_structp, png_const_charp) {}

}  // namespace

struct PngWriter::State {
    std::string path, temporary;  // its name once it is whole, and until then
    std::FILE* file = nullptr;
    png_structp png = nullptr;
    png_infop info = nullptr;

    ~State() {
        if (png) png_destroy_write_struct(&png, &info);
        // A file that is still open means finish() did not take it over, so the picture is
        // incomplete and is removed.
        if (!file) return;
        std::fclose(file);
        std::remove(temporary.c_str());
    }
};

namespace {

void writeFile(png_structp png, png_bytep bytes, png_size_t size) {
    if (std::fwrite(bytes, 1, size, static_cast<std::FILE*>(png_get_io_ptr(png))) != size) {
        // A short write need not set errno; then a general input/output error is reported.
        checkGraphics(errno > 0 ? -errno : -EIO);
    }
}
void flushFile(png_structp) {}

}  // namespace

PngWriter::PngWriter(const std::string& path, int width, int height) : state_(std::make_unique<State>()) {
    state_->path = path;
    state_->temporary = path + ".tmp";
    state_->file = std::fopen(state_->temporary.c_str(), "wbe");
    if (!state_->file) checkGraphics(-errno);
    state_->png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, failPng, ignoreWarning);
    state_->info = png_create_info_struct(state_->png);
    png_set_write_fn(state_->png, state_->file, writeFile, flushFile);
    png_set_IHDR(state_->png, state_->info, static_cast<png_uint_32>(width), static_cast<png_uint_32>(height),
                 8, PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                 PNG_FILTER_TYPE_DEFAULT);
    // One filter and light compression: a slice of rows is written inside a frame.
    png_set_filter(state_->png, 0, PNG_FILTER_SUB);
    png_set_compression_level(state_->png, 2);
    // Writes the header, so the size, filter and compression must be set before this.
    png_write_info(state_->png, state_->info);
    // The rows arrive as blue, green, red, alpha, while PNG stores red first; the library swaps
    // them as it writes.
    png_set_bgr(state_->png);
}

PngWriter::~PngWriter() = default;

// Goes on where the last call stopped, from top to bottom, so the calls together must bring
// exactly the height given at the start. The pitch may be larger than width * 4, as padding is
// skipped.
void PngWriter::writeRows(const void* firstRow, std::size_t rowPitch, int rows) {
    const auto* row = static_cast<const std::uint8_t*>(firstRow);
    for (int i = 0; i < rows; ++i, row += rowPitch) png_write_row(state_->png, row);
}

void PngWriter::finish() {
    png_write_end(state_->png, nullptr);
    std::FILE* file = state_->file;
    // From here on the destructor must neither close the file again nor remove it.
    state_->file = nullptr;
    const char* temporary = state_->temporary.c_str();
    // Closing comes first because it writes out what is still buffered and can fail too. The
    // rename then puts the whole picture in place in one step.
    if (std::fclose(file) == 0 && std::rename(temporary, state_->path.c_str()) == 0) return;
    // Kept, because remove() may change errno.
    const int problem = errno;
    std::remove(temporary);
    checkGraphics(-problem);
}

namespace {

// Writes into the caller's buffer and nowhere else.
struct JpegTarget {
    jpeg_destination_mgr manager = {};
    jpeg_error_mgr errors = {};
    std::jmp_buf full;
};

JpegTarget& target(j_common_ptr jpeg) { return *static_cast<JpegTarget*>(jpeg->client_data); }

}  // namespace

// Returns the number of bytes written, or 0 if the data does not fit or the library reports
// another error.
std::size_t encodeJpeg(const std::uint8_t* pixels, int width, int height, double quality, std::uint8_t* out,
                       std::size_t capacity) {
    JpegTarget to;
    jpeg_compress_struct jpeg = {};
    jpeg.err = jpeg_std_error(&to.errors);
    // Set after jpeg_std_error, which fills in the whole table and would overwrite it.
    to.errors.error_exit = [](j_common_ptr failed) { std::longjmp(target(failed).full, 1); };
    jpeg.client_data = &to;
    // The jump target must be set before the first library call that can fail. A jump lands here
    // with a value of 1, and the library's memory is freed.
    if (setjmp(to.full)) {
        jpeg_destroy_compress(&jpeg);
        return 0;
    }
    jpeg_create_compress(&jpeg);
    to.manager.next_output_byte = out;
    to.manager.free_in_buffer = capacity;
    to.manager.init_destination = [](j_compress_ptr) {};
    // The library has the whole buffer from the start, so it asks for more room only when the data
    // does not fit.
    to.manager.empty_output_buffer = [](j_compress_ptr full) -> boolean {
        std::longjmp(target(reinterpret_cast<j_common_ptr>(full)).full, 1);
    };
    to.manager.term_destination = [](j_compress_ptr) {};
    jpeg.dest = &to.manager;
    jpeg.image_width = static_cast<JDIMENSION>(width);
    jpeg.image_height = static_cast<JDIMENSION>(height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_BGRX;
    jpeg_set_defaults(&jpeg);
    // Rounds to a whole percentage: 0.756 becomes 76.1 and is cut to 76.
    jpeg_set_quality(&jpeg, static_cast<int>(quality * 100 + 0.5), TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        // Widened before multiplying, so that the offset into a large picture does not overflow an
        // int. The library takes a non-const pointer but only reads the row.
        auto* row = const_cast<JSAMPROW>(pixels + static_cast<std::size_t>(jpeg.next_scanline) * width * 4);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    // With a capacity of 100000 and 40000 bytes left over, the picture takes 60000.
    return capacity - to.manager.free_in_buffer;
}
