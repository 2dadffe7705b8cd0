/** What the player page posts to the app, as JSON. */
export type PlayerMessage =
  | { type: 'wake'; on: boolean }
  | { type: 'close' }
  | { type: 'lang' }
  | { type: 'played30' }
  /** A video did not load. The page goes back to the one before it, whose name it says, where there is one. */
  | { type: 'failed'; name?: string };

/** What `playerPage.script.ts` does, as text for the page. */
const SCRIPT: string = require('./playerPage.script');

/** A value as it can stand inside a script: a "<" could end the script. */
const asData = (value: unknown) => JSON.stringify(value).replaceAll('<', '\\u003c');

/** The line of script that gives the page another video, at the same second. */
export const setSourceScript = (url: string, name: string) =>
  `window.__setSrc && window.__setSrc(${asData(url)}, ${asData(name)})`;

export const PAUSE_SCRIPT = 'window.__pause && window.__pause()';

/** The page that plays the tour and draws its own controls. */
export const playerHtml = (url: string, name: string, accent: string, top: number, bottom: number) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no, viewport-fit=cover">
<title>Tour</title>
<style>
* { box-sizing: border-box; -webkit-tap-highlight-color: transparent; }
html, body { margin: 0; height: 100%; overflow: hidden; background: #000; color: #fff; user-select: none;
  -webkit-user-select: none; font: 500 15px/1.3 Roboto, system-ui, sans-serif; }
video, #veil { position: absolute; top: ${Number(top)}px; left: 0; width: 100%; height: calc(100% - ${Number(top)}px); }
video { object-fit: contain; }
#veil { background: rgba(0, 0, 0, 0.45); }
#veil, .controls { opacity: 0; visibility: hidden; transition: opacity 0.2s, visibility 0.2s; }
.open #veil, .open .controls { opacity: 1; visibility: visible; }
button { border: 0; background: none; color: inherit; font: inherit; }
button:focus-visible { outline: 2px solid #fff; outline-offset: 2px; }
.controls { pointer-events: none; }
.open .controls button, .open #track { pointer-events: auto; }
#head { position: absolute; top: ${Number(top) + 10}px; left: 14px; right: 14px; display: flex; justify-content: space-between; gap: 12px; }
.pill { min-height: 48px; padding: 0 18px; border-radius: 24px; background: rgba(20, 17, 24, 0.78); }
#foot { position: absolute; left: 0; right: 0; bottom: 0; padding: 48px 20px ${Number(bottom) + 26}px;
  background: linear-gradient(transparent, rgba(0, 0, 0, 0.8)); }
#track { padding: 16px 0 8px; }
#track div { height: 6px; border-radius: 3px; overflow: hidden; background: rgba(255, 255, 255, 0.3); }
#track #fill { width: 0; background: ${accent}; }
#times { display: flex; justify-content: space-between; font-size: 13px; font-variant-numeric: tabular-nums; }
#buttons { display: flex; align-items: center; justify-content: center; gap: 28px; margin-top: 8px; }
.step { width: 56px; height: 56px; line-height: 1; font-size: 26px; }
.step small { display: block; margin-top: 2px; font-size: 12px; }
#play { width: 64px; height: 64px; border-radius: 32px; background: #fff; color: #000; font-size: 22px; }
#wait { position: absolute; top: 50%; left: 50%; width: 40px; height: 40px; margin: -20px; border-radius: 20px; display: none;
  border: 3px solid rgba(255, 255, 255, 0.25); border-top-color: ${accent}; animation: turn 0.9s linear infinite; pointer-events: none; }
.waiting #wait { display: block; }
@keyframes turn { to { transform: rotate(1turn); } }
@media (prefers-reduced-motion: reduce) { * { transition: none !important; } #wait { animation-duration: 4s; } }
</style>
<body class="waiting">
<video id="video" playsinline aria-label="Tour"></video>
<div id="veil"></div>
<div id="wait"></div>
<div id="head" class="controls">
  <button class="pill" id="close">\u2715 Close</button>
  <button class="pill" id="lang">\u{1F310} <span id="name"></span></button>
</div>
<div id="foot" class="controls">
  <div id="track"><div><div id="fill"></div></div></div>
  <div id="times"><span id="at">0:00</span><span id="length">0:00</span></div>
  <div id="buttons">
    <button class="step" id="back" aria-label="Back 10 seconds">\u21B6<small>10</small></button>
    <button id="play"></button>
    <button class="step" id="forward" aria-label="Forward 10 seconds">\u21B7<small>10</small></button>
  </div>
</div>
<script>
window.firstSource = { url: ${asData(url)}, name: ${asData(name)} };
${SCRIPT}</script>
`;
