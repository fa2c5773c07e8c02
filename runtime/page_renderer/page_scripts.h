#pragma once

// The scripts that the renderer runs in web pages.
namespace engine {

// Scripts in this world are isolated from the scripts of the page.
constexpr char kScriptWorld[] = "game";

// Reports the width of a page that is wider than the view, so that the page is scaled down. A page that hides its
// overflow is not scaled.
constexpr char kReportWidthScript[] = R"(
if (document.readyState === 'loading') await new Promise(done => addEventListener('DOMContentLoaded', done));
const reportWidth = () => {
    const elements = [document.documentElement, document.body];
    if (elements.some(element => element && /hidden|clip/.test(getComputedStyle(element).overflowX))) return;
    webkit.messageHandlers.width.postMessage(document.documentElement.scrollWidth);
};
reportWidth();
addEventListener('load', reportWidth);
)";

// Prevents the browser engine from downloading a whole video before the player has tapped it. The engine would store
// the video in a temporary file, and report the page as loaded only after the download. While `autoplay` is set, the
// engine ignores changes of `preload`, so `autoplay` is removed for a moment.
constexpr char kLimitVideoPreloadScript[] = R"(
addEventListener('loadstart', ({target: video}) => {
    if (video.localName !== 'video' || video.preload !== 'auto') return;
    const {autoplay} = video;
    video.autoplay = false;
    video.preload = 'metadata';
    video.autoplay = autoplay;
}, true);
)";

// Pauses videos while the player cannot see them. The script waits until a video is really playing, because an earlier
// pause would make the video fail, or would have no effect.
constexpr char kPauseHiddenVideosScript[] = R"(
const pausedVideos = new Set();
addEventListener('timeupdate', ({target: video}) => {
    if (!document.hidden || video.paused) return;
    pausedVideos.add(video);
    video.pause();
}, true);
document.addEventListener('visibilitychange', () => {
    if (document.hidden) return;
    pausedVideos.forEach(video => video.play());
    pausedVideos.clear();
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
let isEnterPressed = false;
addEventListener('keydown', ({key}) => {
    isEnterPressed = key === 'Enter';
    setTimeout(() => isEnterPressed = false);
}, true);
addEventListener('invalid', event => {
    const {target} = event;
    const {validationMessage} = target;
    const previousFocus = isEnterPressed ? null : document.activeElement;
    setTimeout(() => {
        const hasReceivedFocus = document.activeElement === target && previousFocus !== target;
        if (hasReceivedFocus && !event.defaultPrevented) alert(validationMessage);
    });
}, true);
)";

// Shows the choices of a <select> element in the page. GTK would show them in a separate window, which is invisible.
constexpr char kShowOptionMenuScript[] = R"(
const add = (parent, style) => {
    const element = parent.appendChild(document.createElement('div'));
    element.style = 'all: initial; display: block; box-sizing: border-box; font: 18px sans-serif; ' + style;
    return element;
};
// While a modal dialog is open, only its own elements can be touched.
const dialog = document.activeElement?.closest('dialog');
const menu = add(dialog ?? document.documentElement,
                'position: fixed; inset: 0; z-index: 2147483647; overflow: auto; padding: 40px 30px; ' +
                'background: #000a');
const styles = {' ': 'background: white', '*': 'background: #ffe08a', '-': 'background: white; color: #999',
               '#': 'background: #ddd; font-weight: bold'};
choices = choices.split('\n');
const rows = choices.map(choice => {
    const row = add(menu, 'padding: 14px; border-bottom: 1px solid #ddd; ' + styles[choice[0]]);
    row.textContent = choice.slice(1);
    return row;
});
rows[choices.findIndex(choice => choice[0] === '*')]?.scrollIntoView({block: 'center'});
globalThis.optionMenu = menu;
// Otherwise the field would lose the focus, and its list would close.
menu.addEventListener('mousedown', event => event.preventDefault());
return new Promise(done => menu.addEventListener('click', event => {
    event.stopPropagation();
    const row = rows.indexOf(event.target);
    if (/^[-#]/.test(choices[row])) return;
    menu.remove();
    done(row);
}));
)";

}  // namespace engine
