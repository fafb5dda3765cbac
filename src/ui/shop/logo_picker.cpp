#include "ui/shop/logo_picker.h"
#include "data/edit.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/picture.h"
#include "ui/kit/progress.h"
#include "ui/kit/view.h"
#include "ui/shared/picking.h"

#include <QBuffer>
#include <QFile>
#include <QImageReader>

namespace {

// Width by height; none for what can't be read as a picture.
std::optional<double> aspectOf(const QByteArray& bytes) {
    QBuffer buffer;
    buffer.setData(bytes);
    buffer.open(QIODevice::ReadOnly);
    const QImage image = QImageReader(&buffer).read();
    if (image.isNull()) return {};
    return double(image.width()) / image.height();
}

class LogoPicker : public View {
public:
    LogoPicker() { follow(*store); }

private:
    Element build() override {
        const auto file = store->logo();
        const bool there = file && QFile::exists(*file);
        const Element shown = there ? Element(pictureFile(*file).whole().size(116, 48))
                                    : text(tr("No logo")).font(12).color(0xFF666E76);
        Elements buttons{
            outlinedButton(
                there ? tr("Change logo") : tr("Choose logo"), [this] { return choose(); }, "image")
                .enabled(!busy)};
        if (there)
            buttons.push_back(textButton(tr("Remove"), [] {
                                  edit([](AppStore& shop) { shop.removeLogo(); });
                              }).enabled(!busy));
        return row({box(centered(shown)).look({.fill = theme::white, .radius = 10}).size(132, 64),
                    column(
                        {text(tr("Logo on documents")).weight(theme::semibold),
                         text(tr("Shown at the top of invoices, quotes, receipts and reports. PNG or JPG."))
                             .font(12)
                             .color(theme::secondary),
                         space(8), wrap(std::move(buttons)),
                         when(!error.isEmpty(),
                              [this] {
                                  return padded({0, 6, 0, 0}, problem(error).font(12.5));
                              })})
                        .grow()})
            .gap(14)
            .across(Across::start);
    }

    Task<> choose() {
        busy = true;
        error.clear();
        refresh();
        try {
            error = co_await shown(take());
        } catch (const std::exception&) {
            error =
                tr("Could not save the logo: {error}", {{"error", friendlyError(std::current_exception())}});
        }
        busy = false;
        refresh();
    }

    // What is wrong with the chosen file, if anything is.
    static Task<QString> take() {
        const auto file = co_await pickFile({tr("Logo (PNG or JPG)"), {"png", "jpg", "jpeg"}});
        if (!file) co_return QString();
        const auto aspect = aspectOf(file->bytes);
        if (!aspect) co_return tr("This image could not be read. Use a PNG or JPG file.");
        const QString kind = file->name.toLower().endsWith(".png") ? "png" : "jpg";
        co_await shopKeeper().setLogo(file->bytes, kind, *aspect);
        co_return QString();
    }

    bool busy = false;
    QString error;
};

} // namespace

Element logoPicker() { return view<LogoPicker>(); }
