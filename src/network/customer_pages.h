#pragma once

#include "data/store.h"
#include "network/http_server.h"

// What the main computer serves to the browsers of screens and tablets that customers see: the pickup board,
// the counter screen and the self check-in. They stand below /d/ and the shop's secret token; whoever
// doesn't know it finds nothing.
Task<HttpAnswer> customerPage(AppStore& store, HttpRequest request);
