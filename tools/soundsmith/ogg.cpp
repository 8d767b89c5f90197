#include "ogg.h"

#include <vorbis/vorbisenc.h>
#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <fstream>
#include <stdexcept>
#include <string>

namespace {

constexpr float kQuality = 0.4f;  // of -0.1 to 1

// The encoder and all that belongs to it, freed in the right order.
struct Encoder {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state{};
    vorbis_block block{};
    ogg_stream_state stream{};
    std::string file;

    // `sections`: the samples at which the sections of the piece begin. They are written into the file.
    Encoder(int channels, const std::vector<size_t>& sections) {
        vorbis_info_init(&info);
        vorbis_comment_init(&comment);
        for (size_t start : sections) vorbis_comment_add_tag(&comment, "SECTION", std::to_string(start).c_str());
        if (vorbis_encode_init_vbr(&info, channels, kRate, kQuality) != 0) throw std::runtime_error("music cannot be packed like this");
        vorbis_analysis_init(&state, &info);
        vorbis_block_init(&state, &block);
        ogg_stream_init(&stream, 1);
        ogg_packet head[3];
        vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
        for (ogg_packet& packet : head) ogg_stream_packetin(&stream, &packet);
        for (ogg_page page; ogg_stream_flush(&stream, &page);) Add(page);  // the music begins on a page of its own
    }
    Encoder(const Encoder&) = delete;
    ~Encoder() {
        ogg_stream_clear(&stream);
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    }

    void Add(const ogg_page& page) {
        file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
        file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
    }

    // Tells the encoder that so many samples have been put into its buffer, and adds the finished pages to `file`. 0 samples end the piece.
    void Pack(int samples) {
        vorbis_analysis_wrote(&state, samples);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) ogg_stream_packetin(&stream, &packet);
            for (ogg_page page; ogg_stream_pageout(&stream, &page);) Add(page);
        }
    }
};

}  // namespace

void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::vector<size_t>& sections) {
    Encoder encoder(static_cast<int>(channels.size()), sections);
    const size_t length = channels[0].size();
    for (size_t at = 0; at < length; at += 4096) {
        const size_t count = std::min<size_t>(4096, length - at);
        float** to = vorbis_analysis_buffer(&encoder.state, static_cast<int>(count));
        for (size_t c = 0; c < channels.size(); ++c) std::copy_n(channels[c].data() + at, count, to[c]);
        encoder.Pack(static_cast<int>(count));
    }
    encoder.Pack(0);
    std::ofstream out(path, std::ios::binary);
    out.write(encoder.file.data(), static_cast<std::streamsize>(encoder.file.size()));
    out.close();
    if (!out) throw std::runtime_error(path.string() + ": cannot be written");
}

std::vector<Samples> ReadOgg(const std::filesystem::path& path) {
    OggVorbis_File file;
    if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error(path.string() + ": missing, or no music");
    std::vector<Samples> channels(static_cast<size_t>(ov_info(&file, -1)->channels));
    float** samples = nullptr;
    for (long count; (count = ov_read_float(&file, &samples, 4096, nullptr)) > 0;)
        for (size_t c = 0; c < channels.size(); ++c) channels[c].insert(channels[c].end(), samples[c], samples[c] + count);
    ov_clear(&file);
    return channels;
}
