#include "ui/shop/shop_network.h"

std::function<Element()> shopNetworkPanel;
std::function<Task<>()> joinMyShop;
