#pragma once

// What the game does in a page by script.
namespace engine {

constexpr char kOurWorld[] = "game";  // in which no page can touch them

// A page that is too wide for the view is shrunk until all of it is seen, unless it cuts off the rest itself.
constexpr char kTellWidth[] = R"(
if (document.readyState === 'loading') await new Promise(done => addEventListener('DOMContentLoaded', done));
const tellWidth = () => {
    const parts = [document.documentElement, document.body];
    if (parts.some(part => part && /hidden|clip/.test(getComputedStyle(part).overflowX))) return;
    webkit.messageHandlers.width.postMessage(document.documentElement.scrollWidth);
};
tellWidth();
addEventListener('load', tellWidth);
)";

// Without this the engine downloads each film whole into a temporary file, before anybody has tapped it, and only then
// tells that the page is loaded. It takes no notice of a new `preload` while `autoplay` is set.
constexpr char kDownloadAsFilmsPlay[] = R"(
addEventListener('loadstart', ({target: film}) => {
    if (film.localName !== 'video' || film.preload !== 'auto') return;
    const {autoplay} = film;
    film.autoplay = false;
    film.preload = 'metadata';
    film.autoplay = autoplay;
}, true);
)";

// Films wait until the player sees them again. A pause before their time moves would make them fail, or be lost while
// they play on.
constexpr char kPauseFilms[] = R"(
const held = new Set();
addEventListener('timeupdate', ({target: film}) => {
    if (!document.hidden || film.paused) return;
    held.add(film);
    film.pause();
}, true);
document.addEventListener('visibilitychange', () => {
    if (document.hidden) return;
    held.forEach(film => film.play());
    held.clear();
});
)";

// A field for a date tells how to type one.
constexpr char kTellFormat[] = R"(
const formats = {date: 'YYYY-MM-DD', time: 'HH:MM', 'datetime-local': 'YYYY-MM-DDTHH:MM', month: 'YYYY-MM',
                 week: 'YYYY-Www'};
addEventListener('focusin', ({target}) => {
    const format = formats[target.getAttribute('type')];
    if (format) target.placeholder ||= format;
});
)";

// There is only this window: a form that is sent to a new one would arrive nowhere.
constexpr char kSendHere[] = R"(
addEventListener('submit', ({target: form}) => {
    if (form.target === '_blank') form.target = '_top';
}, true);
)";

// What is wrong in a form that the player sends. The toolkit would tell it in a window of its own, which nobody sees.
// It also moves to the wrong field, unless the player has pressed Enter there. When a page only looks for mistakes, it
// does neither.
constexpr char kTellMistake[] = R"(
let isEntered = false;
addEventListener('keydown', ({key}) => {
    isEntered = key === 'Enter';
    setTimeout(() => isEntered = false);
}, true);
addEventListener('invalid', event => {
    const {target} = event;
    const {validationMessage} = target;
    const before = isEntered ? null : document.activeElement;
    setTimeout(() => {
        const isReported = document.activeElement === target && before !== target;
        if (isReported && !event.defaultPrevented) alert(validationMessage);
    });
}, true);
)";

// The toolkit's own list would open in a window of its own, which nobody sees.
constexpr char kOfferChoices[] = R"(
const add = (parent, style) => {
    const box = parent.appendChild(document.createElement('div'));
    box.style = 'all: initial; display: block; box-sizing: border-box; font: 18px sans-serif; ' + style;
    return box;
};
const dialog = document.activeElement?.closest('dialog');  // nothing else can be touched while one is open
const all = add(dialog ?? document.documentElement,
                'position: fixed; inset: 0; z-index: 2147483647; overflow: auto; padding: 40px 30px; ' +
                'background: #000a');
const looks = {' ': 'background: white', '*': 'background: #ffe08a', '-': 'background: white; color: #999',
               '#': 'background: #ddd; font-weight: bold'};
choices = choices.split('\n');
const rows = choices.map(choice => {
    const row = add(all, 'padding: 14px; border-bottom: 1px solid #ddd; ' + looks[choice[0]]);
    row.textContent = choice.slice(1);
    return row;
});
rows[choices.findIndex(choice => choice[0] === '*')]?.scrollIntoView({block: 'center'});
globalThis.listOfChoices = all;
all.addEventListener('mousedown', event => event.preventDefault());  // or the field would lose the focus, and its list
return new Promise(done => all.addEventListener('click', event => {
    event.stopPropagation();
    const row = rows.indexOf(event.target);
    if (/^[-#]/.test(choices[row])) return;
    all.remove();
    done(row);
}));
)";

}  // namespace engine
