#include "ui/shop/shop_network.h"
#include "data/store.h"
#include "ui/kit/messages.h"

std::function<Element()> shopNetworkPanel;
std::function<Task<>()> joinMyShop;

bool isMainComputer() {
    if (!store->memberClient) return true;
    snack(tr("This is done on the shop's main computer."));
    return false;
}
