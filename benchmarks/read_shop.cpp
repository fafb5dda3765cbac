#include "models/big_json.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/memory.h"

#include <nlohmann/json.hpp>

int main() {
    // Kept until the memory is measured: records in room that it left would seem to need none.
    std::optional<ShopDocument> made = makeBigShop();
    const std::string text = made->text();
    figure("shop_text", double(text.size()) / 1e6, "MB");

    const auto read = [&] { return ShopDocument::read(BigJson(text)); };
    const double before = residentBytes();
    {
        const ShopDocument shop = read();
        if (before > 0)
            figure("shop_memory_vs_text", (residentBytes() - before) / double(text.size()), "times");
        figure("write_shop", milliseconds(3, [&] { return shop.text(); }), "ms");
        if (shop.text() != text) return 1; // figures of a wrong result are worth nothing
    }

    made.reset();

    const double records = milliseconds(5, [&] { return read(); });
    const double plain = milliseconds(2, [&] { return nlohmann::ordered_json::parse(text); });
    figure("read_shop", records, "ms");
    figure("read_shop_vs_plain_parse", plain / records, "times");
}
