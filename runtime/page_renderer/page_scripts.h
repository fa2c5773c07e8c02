#pragma once

// Scripts that the renderer runs in web pages.
namespace engine {

// The name of the JavaScript world in which the renderer's scripts run. It isolates them from the scripts of the page.
constexpr char kScriptWorld[] = "game";

// Reports the width of the page, so that a page that is wider than the view is scaled down. A page that hides its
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

// Returns "drawn" if the page has drawn a text or a picture, or contains a frame that has arrived. Returns "text" if
// the page has a text that is not drawn yet, and "" if it is empty. The engine does not report when it draws the
// background picture of an element, so such a picture counts as drawn when it has arrived.
constexpr char kFindContentScript[] = R"(
const entries = performance.getEntries();
const isContent = ({entryType, initiatorType}) => entryType === 'paint' || /^i?frame$/.test(initiatorType);
if (entries.some(isContent)) return 'drawn';
if (document.body?.innerText.trim()) return 'text';
const cssFiles = entries.filter(({initiatorType}) => initiatorType === 'css').map(({name}) => name);
const hasPicture = element => cssFiles.some(file => getComputedStyle(element).backgroundImage.includes(file));
return [...document.querySelectorAll('*')].some(hasPicture) ? 'drawn' : '';
)";

// Prevents the browser engine from downloading a whole video before the player has tapped it. The engine would store
// the video in a temporary file, and report the page as loaded only after the download.
//
// With preload="metadata", the engine reads only the beginning of a video. The engine ignores a change of `preload`
// while the video has the attribute `autoplay`, so the script removes `autoplay` during the change. The script does not
// change a video with neither preload="auto" nor `autoplay`, because the engine does not download it in advance.
constexpr char kLimitVideoPreloadScript[] = R"(
addEventListener('loadstart', ({target: video}) => {
    const {autoplay} = video;
    if (video.localName !== 'video' || (video.preload !== 'auto' && !autoplay)) return;
    video.autoplay = false;
    video.preload = 'metadata';
    video.autoplay = autoplay;
}, true);
)";

// Pauses the videos and audio files of a page while the page is hidden. The script waits until a file is really
// playing, because an earlier pause would make it fail, or would have no effect.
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

// Shows the expected format, such as YYYY-MM-DD, when an empty date or time field receives the focus.
constexpr char kShowDateFormatScript[] = R"(
const formats = {date: 'YYYY-MM-DD', time: 'HH:MM', 'datetime-local': 'YYYY-MM-DDTHH:MM', month: 'YYYY-MM',
                 week: 'YYYY-Www'};
addEventListener('focusin', ({target}) => {
    const format = formats[target.getAttribute('type')];
    if (format) target.placeholder ||= format;
});
)";

// Shows the result of a form with target="_blank" in this window. There is no other window.
constexpr char kSubmitInSameWindowScript[] = R"(
addEventListener('submit', ({target: form}) => {
    if (form.target === '_blank') form.target = '_top';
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
