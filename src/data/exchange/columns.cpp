#include "data/exchange/columns.h"

#include "models/regions.h"

#include <QRegularExpression>
#include <algorithm>

namespace {

// Small letters, each as one character: some programs write å as a and a ring, and ș with a cedilla.
QString prepared(const QString& columnName) {
    QString name = columnName.normalized(QString::NormalizationForm_C).toLower().trimmed();
    return name.replace(u'ţ', u'ț').replace(u'ş', u'ș');
}

QStringList wordsOf(const QString& name) {
    static const QRegularExpression between("[^\\p{L}\\p{N}]+");
    return name.split(between, Qt::SkipEmptyParts);
}

struct List : QStringList {
    List(const char* entries = "")
        : QStringList(QString(entries).split('|', Qt::SkipEmptyParts)) {}
};

template <class Field> struct Rule {
    Field field;
    List anywhere;     // one of these within the name, or
    List words = {};   // one of these as a word of it
    List besides = {}; // and always one of these as a word too
};

template <class Field> Field guess(const QList<Rule<Field>>& rules, const QString& name) {
    const QStringList words = wordsOf(name);
    const auto asWord = [&](const QString& word) { return words.contains(word); };
    const auto within = [&](const QString& part) { return name.contains(part); };
    for (const Rule<Field>& rule : rules)
        if ((rule.besides.isEmpty() || std::ranges::any_of(rule.besides, asWord)) &&
            (std::ranges::any_of(rule.anywhere, within) || std::ranges::any_of(rule.words, asWord)))
            return rule.field;
    return Field::ignore;
}

// The first rule that fits holds: a purchase price is a cost, and a customer number is no name.
const QList<Rule<CustomerField>>& customerRules() {
    using enum CustomerField;
    static const QList<Rule<CustomerField>> rules{
        {email, "e-mail|email|mail|courriel|correo|e-post|epost|posta elettronica"},
        {phone,
         "phone|téléphone|mobil|cell|handy|telefon|telefoon|teléfono|telefono|puhelin|cellulare|komórk",
         "tel|tlf|ph|mob"},
        {regNo, "organisationsn|organisasjonsn|company number|company no"},
        {company,
         "company|firma|firmă|firmy|companie|societate|virksomhed|business|organisation|organization|"
         "företag|empresa|société|bedrijf|azienda|ragione sociale|entreprise"},
        {contact, "contact|kontakt|ansprechpartner|contatto|referente", "att|attn"},
        {regNo, "registration|tax id|siret|moms|kvk",
         "cvr|vat|org|orgnr|reg|ein|abn|ust|nip|nif|btw|iva|tva|mva|cui|cif"},
        {address,
         "address|adresse|adress|adres|dirección|direccion|indirizzo|anschrift|street|straat|calle|straße|"
         "strasse|gade|vej|ulica|city|postnr|postnummer|postcode|postal|poștal|poczt|zip|stadt|miasto|ciudad|"
         "ville|poststed|postort|plaats|población|città|localit",
         "by|ort|plz|cap|post|town|state|country"},
        {notes, "note|nota|notitie|notiz|bemærk|bemerk|merknad|anteckning|comment|commento|kommentar|remark|"
                "remarque|"
                "opmerking|anmerkung|uwagi|notatki|observa"},
        {ignore, "number|nummer|numero|número|numéro|numer|număr",
         "id|no|nr|n|nº|code|codice|código|cod|numar|kundenr|kundennr|klantnr|customerno|clientno|kundeid|"
         "kundenid|klantid|customerid|"
         "clientid|idcliente"},
        {name,
         "name|navn|namn|naam|nombre|apellido|nome|prénom|prenume|nimi|kunde|klant|cliente|customer|client",
         "nom|nume|nazwa|nazwisko|imię|imie|klient"},
    };
    return rules;
}

const QList<Rule<StockField>>& stockRules() {
    using enum StockField;
    static const QList<Rule<StockField>> rules{
        {barcode,
         "barcode|bar code|stregkode|streckkod|strekkode|strichcode|code-barres|code barres|código de barras|"
         "codigo de barras|codice a barre|cod de bare|kod kreskowy|streepjescode|gtin",
         "ean|upc"},
        {minStock,
         "minimum|reorder|re-order|mindest|meldebestand|genbestil|bestillingspunkt|beställningspunkt|seuil|"
         "mínimo|minimo|minim|low stock|alert|warn",
         "min"},
        {cost,
         "cost|kostpris|kostnad|indkøb|inköp|innkjøp|einkauf|inkoop|achat|acquisto|achizi|compra|zakup|koszt|"
         "purchase price|buy price|wholesale|selbstkosten",
         "ek|kost"},
        {price, "price|pris|preis|prijs|prix|precio|prezzo|preț|pret|retail", "vk|pvp|msrp|rrp|cena"},
        {sku,
         "sku|varenummer|varenr|artikelnummer|artikelnr|artikkelnummer|artikkelnr|artnr|référence|reference|"
         "referencia|referință|referinta|codice|código|codigo|bestellnummer|part number|partnumber|item "
         "number|"
         "product number",
         "ref|code|kode|kod|cod|itemno|partno|productno|itemcode|productcode"},
        {sku, "item|part|product|produkt|artikel|artikkel|article|vare|artic|model", "",
         "no|nr|num|number|nummer|numero|número|numéro|numer"},
        {location,
         "location|placering|lokation|plassering|lagerplats|lagerplads|lagerplass|lagerort|lagerplatz|"
         "locatie|"
         "locație|emplacement|ubicación|ubicacion|ubicazione|posizione|lokalizacja|shelf|hylde|hylla|hylle|"
         "półka|drawer|skuffe|étagère|estante|scaffale",
         "bin|regal|raft|fach|plads|plats|plass|vak"},
        {stock,
         "stock|on hand|in "
         "hand|quantity|qty|antal|beholdning|lager|bestand|voorraad|aantal|quantité|quantite|"
         "cantidad|existencias|quantità|quantita|giacenza|cantitate|menge|inventory|ilość|magazyn",
         "stk|qté|stoc|saldo|stan"},
        {supplier, "supplier|vendor|leverandør|leverantör|lieferant|leverancier|fournisseur|proveedor|"
                   "fornitore|furnizor|"
                   "dostawca"},
        {notes, "note|nota|notitie|notiz|bemærk|bemerk|merknad|anteckning|comment|commento|kommentar|remark|"
                "remarque|"
                "opmerking|anmerkung|uwagi|observa|descri|beskriv|beschreib|omschrijv"},
        {ignore, "type|categor|kategori|grup|group|groep|famil",
         "typ|id|no|nr|itemid|productid|produktid|vareid"},
        {name,
         "name|navn|namn|naam|nombre|nome|nume|denumire|bezeichnung|benämning|betegnelse|title|titel|item|"
         "product|"
         "produkt|vare|artikel|artikkel|article|artículo|articulo|articolo|désignation|designation|libellé|"
         "nazwa",
         "nom|del|part"},
    };
    return rules;
}

// What the program itself writes over that column, in any country: "Company no." is no company.
bool isRegistrationLabel(const QString& name) {
    return std::ranges::any_of(countryPresets(), [&](const CountryPreset& country) {
        return name == country.registrationLabel.toLower() || name == tr(country.registrationLabel).toLower();
    });
}

bool isNumeric(const QString& value) {
    static const QRegularExpression number(QRegularExpression::anchoredPattern("[\\d\\s.,'’+\\-]+"));
    return number.match(value).hasMatch();
}

bool isDescription(const QString& columnName) {
    const QString name = prepared(columnName);
    return std::ranges::any_of(List("descri|beskriv|beschreib|omschrijv"),
                               [&](const QString& part) { return name.contains(part); });
}

qsizetype widthOf(const QList<QStringList>& rows) {
    qsizetype width = 0;
    for (const QStringList& row : rows) width = std::max(width, row.size());
    return width;
}

// The first column that isn't taken and whose first cells hold something that may be a name.
template <class Field, class Test>
void nameFirst(QList<Field>& mapping, const QList<QStringList>& sample, Test mayBeName) {
    for (qsizetype column = 0; column < mapping.size(); ++column)
        if (mapping[column] == Field::ignore && std::ranges::any_of(sample, [&](const QStringList& row) {
                return mayBeName(row.value(column));
            })) {
            mapping[column] = Field::name;
            return;
        }
}

CustomerField mostlyIn(const QList<QStringList>& sample, qsizetype column) {
    QList<std::pair<CustomerField, int>> counts;
    for (const QStringList& row : sample) {
        const CustomerField field = guessFromSample(row.value(column));
        if (field == CustomerField::ignore) continue;
        const auto known = std::ranges::find(counts, field, &std::pair<CustomerField, int>::first);
        if (known == counts.end())
            counts.append({field, 1});
        else
            ++known->second;
    }
    const auto most = std::ranges::max_element(counts, {}, &std::pair<CustomerField, int>::second);
    return most == counts.end() ? CustomerField::ignore : most->first;
}

} // namespace

CustomerField guessField(const QString& columnName) {
    const QString name = prepared(columnName);
    return isRegistrationLabel(name) ? CustomerField::regNo : guess(customerRules(), name);
}

StockField guessStockField(const QString& columnName) { return guess(stockRules(), prepared(columnName)); }

CustomerField guessFromSample(const QString& value) {
    static const QRegularExpression email(
        QRegularExpression::anchoredPattern("[^@\\s]+@[^@\\s]+\\.[^@\\s]+"));
    static const QRegularExpression phone(QRegularExpression::anchoredPattern("[\\d\\s+\\-().]+"));
    const QString text = value.trimmed();
    if (email.match(text).hasMatch()) return CustomerField::email;
    const auto digits = std::ranges::count_if(text, [](QChar c) { return c >= '0' && c <= '9'; });
    return digits >= 6 && phone.match(text).hasMatch() ? CustomerField::phone : CustomerField::ignore;
}

bool looksLikeHeader(const QList<QStringList>& rows) {
    const QStringList first = rows.value(0);
    return std::ranges::all_of(
               first, [](const QString& cell) { return guessFromSample(cell) == CustomerField::ignore; }) &&
           std::ranges::any_of(first,
                               [](const QString& cell) { return guessField(cell) != CustomerField::ignore; });
}

bool looksLikeStockHeader(const QList<QStringList>& rows) {
    const QStringList first = rows.value(0);
    return std::ranges::none_of(first, isNumeric) && std::ranges::any_of(first, [](const QString& cell) {
               return guessStockField(cell) != StockField::ignore;
           });
}

QList<CustomerField> initialMapping(const QList<QStringList>& rows, bool hasHeader) {
    QList<CustomerField> mapping(widthOf(rows), CustomerField::ignore);
    const auto sample = rows.first(std::min<qsizetype>(rows.size(), 5));
    for (qsizetype column = 0; column < mapping.size(); ++column)
        mapping[column] = hasHeader ? guessField(rows[0].value(column)) : mostlyIn(sample, column);
    if (!hasHeader) nameFirst(mapping, sample, [](const QString& cell) { return !cell.isEmpty(); });
    return mapping;
}

QList<StockField> initialStockMapping(const QList<QStringList>& rows, bool hasHeader) {
    QList<StockField> mapping(widthOf(rows), StockField::ignore);
    if (!hasHeader) {
        nameFirst(mapping, rows.first(std::min<qsizetype>(rows.size(), 5)),
                  [](const QString& cell) { return !cell.isEmpty() && !isNumeric(cell); });
        return mapping;
    }
    const QStringList names = rows.value(0);
    const auto takeWhatIsFree = [&] {
        for (qsizetype column = 0; column < names.size(); ++column)
            if (const StockField field = guessStockField(names[column]);
                mapping[column] == StockField::ignore && !mapping.contains(field))
                mapping[column] = field;
    };
    takeWhatIsFree();
    if (mapping.contains(StockField::name)) return mapping;
    for (qsizetype column = 0; column < names.size(); ++column)
        if (mapping[column] == StockField::notes && isDescription(names[column])) {
            mapping[column] = StockField::name;
            takeWhatIsFree(); // the notes that stand beside the description
            break;
        }
    return mapping;
}
