// Shows what the main computer has to show, again and again. Everything is put in as text, never as markup.
const {from, every} = document.body.dataset;
const main = document.querySelector('main'), quiet = document.querySelector('.quiet');
let shown;

function element(name, ...content) {
    const made = document.createElement(name);
    made.append(...content);
    return made;
}

// A number is large after its last hyphen: that is what people look for.
function tile(number) {
    const large = number.lastIndexOf('-', number.length - 2) + 1;
    const part = (name, text) => {
        const made = element(name, text);
        made.style.setProperty('--length', text.length);
        return made;
    };
    const parts = [part('b', number.slice(large))];
    if (large) parts.unshift(part('small', number.slice(0, large)));
    return element('div', ...parts);
}

function row(line) {
    return element('tr', element('td', line.qty + ' ×'), element('td', line.text), element('td', line.amount));
}

function show({ready, lines, total}) {
    if (ready) main.querySelector('.ready').replaceChildren(...ready.map(tile));
    if (lines) {
        main.querySelector('table').replaceChildren(...lines.map(row));
        main.querySelector('.total').textContent = lines.length ? total : '';
        scrollTo(0, document.body.scrollHeight); // to what was rung up last
    }
    quiet.hidden = (ready || lines).length > 0;
}

async function refresh() {
    try {
        const answer = await fetch(from, {cache: 'no-store'});
        if (!answer.ok) return;
        const news = await answer.text();
        if (news !== shown) show(JSON.parse(news));
        shown = news;
    } catch {
        // Not to be reached just now: what is shown stays.
    }
}
refresh();
setInterval(refresh, every * 1000);
