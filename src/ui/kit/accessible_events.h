#pragma once

class QAccessibleEvent;

// A secret that is typed is no business of whoever listens: dots are told in place of its letters.
void listenForSecrets();
void tellWithoutSecrets(QAccessibleEvent* event);
