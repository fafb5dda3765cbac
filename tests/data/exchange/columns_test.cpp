#include "data/exchange/columns.h"
#include "models/regions.h"

#include <gtest/gtest.h>

using Rows = QList<QStringList>;

TEST(Columns, AreFoundInElevenLanguages) {
    using enum CustomerField;
    const QList<CustomerField> customer{name, email, phone, address, notes};
    const QList<QStringList> customers{
        {"Customer name", "Email", "Mobile phone", "Street", "Notes"},
        {"Kundenavn", "E-mail", "Tlf.", "Postnr. og by", "Bemærkninger"},
        {"Namn", "E-post", "Telefon", "Adress", "Anteckningar"},
        {"Navn", "E-post", "Mobil", "Adresse", "Merknad"},
        {"Name", "E-Mail-Adresse", "Handy", "Anschrift", "Bemerkung"},
        {"Naam", "E-mail", "Telefoon", "Straat", "Opmerkingen"},
        {"Nom", "Courriel", "Téléphone", "Ville", "Remarques"},
        {"Nombre", "Correo", "Teléfono", "Dirección", "Notas"},
        {"Nome", "Posta elettronica", "Cellulare", "Indirizzo", "Commenti"},
        {"Nume", "E-mail", "Telefon", "Adresă", "Observații"},
        {"Imię i nazwisko", "E-mail", "Telefon komórkowy", "Ulica i miasto", "Uwagi"},
    };
    for (const QStringList& header : customers)
        EXPECT_EQ(initialMapping({header}, true), customer) << qPrintable(header.join(";"));
}

TEST(Columns, OfStockAreFoundInElevenLanguages) {
    using enum StockField;
    const QList<StockField> item{name, sku, cost, price, stock, minStock, supplier, location};
    const QList<QStringList> lists{
        {"Item name", "Item no.", "Purchase price", "Retail price", "On hand", "Minimum stock", "Supplier",
         "Shelf"},
        {"Varenavn", "Varenummer", "Indkøbspris", "Salgspris", "Antal på lager", "Min. lager", "Leverandør",
         "Hylde"},
        {"Benämning", "Artikelnr", "Inköpspris", "Pris", "Lagersaldo", "Beställningspunkt", "Leverantör",
         "Hylla"},
        {"Betegnelse", "Varenr.", "Innkjøpspris", "Utsalgspris", "Beholdning", "Min", "Leverandør",
         "Plassering"},
        {"Bezeichnung", "Artikelnummer", "EK", "VK", "Bestand", "Mindestbestand", "Lieferant", "Lagerplatz"},
        {"Naam", "Artikelnummer", "Inkoopprijs", "Verkoopprijs", "Voorraad", "Minimum", "Leverancier",
         "Locatie"},
        {"Désignation", "Référence", "Prix d’achat", "Prix", "Quantité", "Seuil", "Fournisseur",
         "Emplacement"},
        {"Nombre", "Código", "Coste", "Precio", "Existencias", "Mínimo", "Proveedor", "Ubicación"},
        {"Articolo", "Codice", "Prezzo di acquisto", "Prezzo", "Giacenza", "Minimo", "Fornitore", "Scaffale"},
        {"Denumire", "Cod", "Preţ de achiziţie", "Preţ", "Cantitate", "Minim", "Furnizor", "Raft"},
        {"Nazwa", "Kod", "Cena zakupu", "Cena", "Stan", "Minimum", "Dostawca", "Lokalizacja"},
    };
    for (const QStringList& header : lists)
        EXPECT_EQ(initialStockMapping({header}, true), item) << qPrintable(header.join(";"));
}

TEST(Columns, AreToldApartByTheirWholeNames) {
    using enum CustomerField;
    for (const auto& [title, field] : QList<std::pair<QString, CustomerField>>{{"E-mail address", email},
                                                                               {"Hotel", ignore},
                                                                               {"Firmanavn", company},
                                                                               {"Att.", contact},
                                                                               {"CVR-nr.", regNo},
                                                                               {"Kundenummer", ignore},
                                                                               {"Kundenr.", ignore},
                                                                               {"CustomerID", ignore},
                                                                               {"", ignore},
                                                                               {"Company no.", regNo},
                                                                               {"Organisationsnummer", regNo},
                                                                               {"N° client", ignore},
                                                                               {"Nº cliente", ignore},
                                                                               {"Codice cliente", ignore},
                                                                               {"Apellidos", name},
                                                                               {"Prénom", name},
                                                                               {"Postnummer", address},
                                                                               {"Adresse", address}})
        EXPECT_EQ(guessField(title), field) << qPrintable(title);
    for (const CountryPreset& country : countryPresets())
        EXPECT_EQ(guessField(country.registrationLabel), regNo);
    for (const auto& [title, field] :
         QList<std::pair<QString, StockField>>{{"Item", StockField::name},
                                               {"Stregkode (EAN)", StockField::barcode},
                                               {"Kategori", StockField::ignore},
                                               {"Artikelgroep", StockField::ignore},
                                               {"Beskrivelse", StockField::notes}})
        EXPECT_EQ(guessStockField(title), field) << qPrintable(title);
}

TEST(Columns, AreGuessedFromValuesWithoutAHeader) {
    using enum CustomerField;
    const Rows people{{"Company Street", "", "+45 12 34 56"}, {"Bo", "bo@shop.example", ""}};
    EXPECT_FALSE(looksLikeHeader(people));
    EXPECT_EQ(initialMapping(people, false), (QList{name, email, phone}));
    EXPECT_TRUE(looksLikeHeader({{"Navn"}}));
    EXPECT_FALSE(looksLikeHeader({}));

    const Rows items{{"1001", "Screen"}};
    EXPECT_FALSE(looksLikeStockHeader(items));
    EXPECT_EQ(initialStockMapping(items, false), (QList{StockField::ignore, StockField::name}));
    EXPECT_EQ(initialStockMapping({{"Price", "Price", "Beskrivelse", "Notes"}}, true),
              (QList{StockField::price, StockField::ignore, StockField::name, StockField::notes}));
}
