#pragma once

// The scripts that the renderer runs in web pages.
namespace engine {

// Scripts in this world are isolated from the scripts of the page.
constexpr char kScriptWorld[] = "game";

// Reports the width of a page that is wider than the view, so that the page is scaled down. A page that hides its
// overflow is not scaled.
constexpr char kReportWidthScript[] = R"(
if (document.readyState === 'loading') await new Promise(done => addEventListener('DOMContentLoaded', done));
const tellWidth = () => {
    const parts = [document.documentElement, document.body];
    if (parts.some(part => part && /hidden|clip/.test(getComputedStyle(part).overflowX))) return;
    webkit.messageHandlers.width.postMessage(document.documentElement.scrollWidth);
};
tellWidth();
addEventListener('load', tellWidth);
)";

// Prevents the browser engine from downloading a whole video before the player has tapped it. The engine would store
// the video in a temporary file, and report the page as loaded only after the download. While `autoplay` is set, the
// engine ignores changes of `preload`, so `autoplay` is removed for a moment.
constexpr char kLimitVideoPreloadScript[] = R"(
addEventListener('loadstart', ({target: film}) => {
    if (film.localName !== 'video' || film.preload !== 'auto') return;
    const {autoplay} = film;
    film.autoplay = false;
    film.preload = 'metadata';
    film.autoplay = autoplay;
}, true);
)";

// Pauses videos while the player cannot see them. The script waits until a video is really playing, because an earlier
// pause would make the video fail, or would have no effect.
constexpr char kPauseHiddenVideosScript[] = R"(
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

// Shows in an empty date or time field in which format to type the value.
constexpr char kShowDateFormatScript[] = R"(
const formats = {date: 'YYYY-MM-DD', time: 'HH:MM', 'datetime-local': 'YYYY-MM-DDTHH:MM', month: 'YYYY-MM',
                 week: 'YYYY-Www'};
addEventListener('focusin', ({target}) => {
    const format = formats[target.getAttribute('type')];
    if (format) target.placeholder ||= format;
});
)";

// Shows the result of a form in this window, even if the form requests a new one. There is no other window.
constexpr char kSubmitInSameWindowScript[] = R"(
addEventListener('submit', ({target: form}) => {
    if (form.target === '_blank') form.target = '_top';
}, true);
)";

// Shows why a form is invalid when the player submits it. GTK would show the reason in a separate window, which is
// invisible. The `invalid` event is also raised when a script only checks the form, and then no message is shown. The
// focus shows the difference: only a submitted form moves the focus to the invalid field. If the player has submitted
// the form with the Enter key, this field may already have the focus.
constexpr char kShowFormErrorScript[] = R"(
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

// Shows the choices of a <select> element in the page. GTK would show them in a separate window, which is invisible.
constexpr char kShowOptionMenuScript[] = R"(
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
