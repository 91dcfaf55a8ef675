// The library LXFLINF8.
#include "ComponentRegistry.h"
#include "Exif.h"
#include "LXFLINF8.h"

namespace {

class FileInfo final : public LXFLINF8::FileInfo {
public:
    bool GetExifInfo(const QString& path) override {
        const std::optional<Exif::Data> data = Exif::read(path);
        // When nothing could be read, the dates of the file before are cleared too, so the getters
        // never answer for the wrong picture.
        m_data = data.value_or(Exif::Data());
        return data.has_value();
    }
    QString ExifDateTimeOriginal() const override { return m_data.DateTimeOriginal; }
    QString ExifDateTime() const override { return m_data.DateTime; }
    QString ExifDateTimeDigitized() const override { return m_data.DateTimeDigitized; }

    // Writes to the file only: the getters keep what GetExifInfo read last.
    bool SetExifDateTime(const QString& path, const QDateTime& dateTime, const QDateTime& digitized,
                         const QDateTime& original) override {
        return Exif::writeDates(path, {dateTime, digitized, original});
    }

private:
    Exif::Data m_data;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    // Static, because the span that is returned only points to the array.
    static constexpr ComponentClass classes[] = {{"LXFLINF8.FileInfo", newComponent<FileInfo>}};
    return classes;
}
