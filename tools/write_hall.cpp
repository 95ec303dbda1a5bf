// write_hall FILE: the hall's mesh for the baker. An unchanged file keeps its date, so nothing is baked anew.
#include <fstream>
#include <iterator>

#include "vimana/hall.h"
#include "vimana/house_light.h"

int main(int, char** arguments) {
    MeshBuilder hall;
    buildVimanaMesh(hall);

    std::string content;
    const auto add = [&](const void* data, std::size_t size) {
        content.append(static_cast<const char*>(data), size);
    };
    const std::uint64_t header[] = {hallMeshHash(hall), hall.vertices.size(), hall.indices.size()};
    add(header, sizeof header);
    add(hall.vertices.data(), hall.vertices.size() * sizeof(MeshVertex));
    add(hall.indices.data(), hall.indices.size() * sizeof(std::uint32_t));

    std::ifstream old(arguments[1], std::ios::binary);
    if (old && std::string(std::istreambuf_iterator<char>(old), {}) == content) return 0;
    std::ofstream file(arguments[1], std::ios::binary);
    return file.write(content.data(), static_cast<std::streamsize>(content.size())).flush() ? 0 : 1;
}
