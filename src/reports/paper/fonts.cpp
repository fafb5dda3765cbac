#include "reports/paper/fonts.h"

#include <QFile>
#include <QTemporaryDir>
#include <fontconfig/fontconfig.h>
#include <memory>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

namespace paper {
namespace {

template <class T> struct Unref {
    void operator()(T* object) const { g_object_unref(object); }
};
template <class T> using Owned = std::unique_ptr<T, Unref<T>>;

// Font libraries read files only, and the fonts are part of the program.
FcConfig* fontsWithOurs() {
    static const QTemporaryDir folder;
    FcConfig* config = FcInitLoadConfigAndFonts();
    for (const char* name : {"NotoSans-Regular.ttf", "NotoSans-Bold.ttf"}) {
        const QString path = folder.filePath(name);
        if (QFile::copy(QStringLiteral(":/assets/fonts/") + name, path))
            FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(QFile::encodeName(path).data()));
    }
    return config;
}

struct ThreadFonts {
    Owned<PangoFontMap> map{pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT)};
    Owned<PangoContext> context;

    ThreadFonts() {
        static FcConfig* const config = fontsWithOurs();
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(map.get()), config);
        pango_cairo_font_map_set_resolution(PANGO_CAIRO_FONT_MAP(map.get()), 72);
        context.reset(pango_font_map_create_context(map.get()));
        pango_context_set_round_glyph_positions(context.get(), FALSE);

        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(context.get(), options);
        cairo_font_options_destroy(options);
    }
};

} // namespace

PangoContext* textContext() {
    thread_local const ThreadFonts fonts;
    return fonts.context.get();
}

} // namespace paper
