#include "support/big_shop.h"
#include "support/figure.h"
#include "support/memory.h"

#include <nlohmann/json.hpp>

int main() {
    const std::string text = dataFileOf(makeBigShop());
    figure("shop_text", double(text.size()) / 1e6, "MB");

    const double before = residentBytes();
    {
        const BigShop shop = readBigShop(text);
        if (before > 0)
            figure("shop_memory_vs_text", (residentBytes() - before) / double(text.size()), "times");
        figure("write_shop", milliseconds(3, [&] { return dataFileOf(shop); }), "ms");
        if (dataFileOf(shop) != text) return 1; // figures of a wrong result are worth nothing
    }

    const double records = milliseconds(5, [&] { return readBigShop(text); });
    const double plain = milliseconds(2, [&] { return nlohmann::ordered_json::parse(text); });
    figure("read_shop", records, "ms");
    figure("read_shop_vs_plain_parse", plain / records, "times");
}
