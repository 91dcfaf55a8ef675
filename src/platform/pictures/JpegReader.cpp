/*
 * Decodes JPEG data with libjpeg into a QImage of 32 bits a pixel. read() lets a Decoder parse the
 * head and choose the reduction, creates an image of the size that results, and has the decoder
 * write its lines straight into that image. Pictures in printing inks are turned into RGB last, in
 * place. A failure at any step gives a null image, so that no half-filled picture gets out.
 */
#include "JpegReader.h"

#include <csetjmp>
#include <cstdio>
#include <jerror.h>
#include <jpeglib.h>

namespace JpegReader {
namespace {

constexpr qint64 largestMemory = 1 << 30;
constexpr qint64 mostPixels = 1'000'000'000; // no camera makes them: decoding would take minutes
constexpr int mostPasses = 100;              // nor these: about ten make a picture sharper and sharper

// The library reports errors by a call that must not return: each step begins with a place to jump to, and
// has no objects that such a jump would forget.
class Decoder {
public:
    Decoder() {
        m_info.err = jpeg_std_error(&m_errors);
        m_errors.error_exit = [](j_common_ptr info) { std::longjmp(self(info).m_escape, 1); };
        m_errors.emit_message = [](j_common_ptr info, int level) {
            if (level < 0) self(info).warned(info->err->msg_code);
        };
        // Must be there before jpeg_create_decompress, which keeps err and client_data but clears
        // the rest; hence the other fields are set after it.
        m_info.client_data = this;
    }
    ~Decoder() { jpeg_destroy_decompress(&m_info); }
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    bool start(const QByteArray& data, QSize box) {
        if (setjmp(m_escape)) return false;
        jpeg_create_decompress(&m_info);
        m_progress.progress_monitor = [](j_common_ptr info) {
            if (self(info).m_info.input_scan_number > mostPasses) info->err->error_exit(info);
        };
        m_info.progress = &m_progress;
        m_info.mem->max_memory_to_use = largestMemory;
        jpeg_mem_src(&m_info, reinterpret_cast<const uchar*>(data.constData()), size_t(data.size()));
        if (jpeg_read_header(&m_info, TRUE) != JPEG_HEADER_OK) return false;
        if (qint64(m_info.image_width) * m_info.image_height > mostPixels) return false;

        const bool isCmyk = m_info.jpeg_color_space == JCS_CMYK || m_info.jpeg_color_space == JCS_YCCK;
        m_info.out_color_space = isCmyk ? JCS_CMYK : JCS_EXT_BGRA; // QImage's 32 bits
        m_info.scale_denom = 8;
        // Tries 1/8, 2/8 and 4/8 and stops at the first that reaches the box; without a box it
        // ends at 8/8. For 4000 x 3000 and a box of 1000 x 1000, 500 x 375 is too small, but 1000
        // x 750 will do.
        for (m_info.scale_num = 1; m_info.scale_num < 8; m_info.scale_num *= 2) {
            jpeg_calc_output_dimensions(&m_info);
            if (!box.isEmpty() && (size().width() >= box.width() || size().height() >= box.height())) break;
        }
        jpeg_calc_output_dimensions(&m_info);
        return qint64(m_info.output_width) * m_info.output_height * 4 <= largestMemory &&
               jpeg_start_decompress(&m_info);
    }

    QSize size() const { return {int(m_info.output_width), int(m_info.output_height)}; }
    bool isCmyk() const { return m_info.out_color_space == JCS_CMYK; }
    // Adobe's programs store such inks inverted.
    bool isInverted() const { return m_info.saw_Adobe_marker; }

    bool readLines(uchar* bits, qsizetype bytesPerLine) {
        // A place of its own: that of start() is gone once start() has returned.
        if (setjmp(m_escape)) return false;
        while (m_info.output_scanline < m_info.output_height && !m_cutOff) {
            JSAMPROW line = bits + m_info.output_scanline * bytesPerLine;
            jpeg_read_scanlines(&m_info, &line, 1);
        }
        return !m_cutOff;
    }

private:
    static Decoder& self(j_common_ptr info) { return *static_cast<Decoder*>(info->client_data); }

    // A missing end mark is harmless, missing picture data are not.
    void warned(int code) {
        // At the end of the data the library warns and puts in an end mark itself. Only if the
        // decoder then runs into that mark while it still wants bits is the picture cut off.
        if (code == JWRN_JPEG_EOF)
            m_ended = true;
        else if (code == JWRN_HIT_MARKER && m_ended)
            m_cutOff = true;
    }

    jpeg_decompress_struct m_info{};
    jpeg_error_mgr m_errors{};
    jpeg_progress_mgr m_progress{};
    std::jmp_buf m_escape;
    bool m_ended = false;
    bool m_cutOff = false;
};

void inksToRgb(QImage& image, bool inverted) {
    for (int y = 0; y < image.height(); ++y) {
        uchar* pixel = image.scanLine(y);
        for (int x = 0; x < image.width(); ++x, pixel += 4) {
            // Brings both ways of storing to 255 for no ink. A colour of 200 with a black of 128
            // then gives 200 * 128 / 255 = 100.
            const int turn = inverted ? 0 : 255;
            const int black = pixel[3] ^ turn;
            const QRgb color = qRgb((pixel[0] ^ turn) * black / 255, (pixel[1] ^ turn) * black / 255,
                                    (pixel[2] ^ turn) * black / 255);
            reinterpret_cast<QRgb&>(*pixel) = color;
        }
    }
}

} // namespace

QImage read(const QByteArray& data, QSize box) {
    Decoder decoder;
    if (!decoder.start(data, box)) return {};
    QImage image(decoder.size(), QImage::Format_RGB32);
    if (image.isNull() || !decoder.readLines(image.bits(), image.bytesPerLine())) return {};
    if (decoder.isCmyk()) inksToRgb(image, decoder.isInverted());
    return image;
}

} // namespace JpegReader
