/*
 * Builds one narrated video for each language of the guide, next to the script. For every scene a
 * headless browser page is drawn and photographed, and the section's lead is spoken into a sound
 * file. ffmpeg then joins the stills and voices, each scene filling the same fixed time, so a
 * position in one language matches the same scene in another. The scene index holds it all
 * together: it picks the look, the text, the file names and the ffmpeg input. Languages run one
 * after another because they share a single browser page.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../../../e2e/chromium.ts';
import { GUIDE_TEXTS } from '../texts/index.ts';
import { SCENE_SECONDS, SCENES } from './scenes.ts';

// Makes the tour's videos anew: `npm run tour`. Needs ffmpeg and espeak-ng; the videos are kept in the repository.
const FOLDER = fileURLToPath(new URL('.', import.meta.url).href);
/**
 * Both folders are resolved from the script's own location and not from the working directory, so
 * the command may be started anywhere. Three steps up from here is the folder that contains `src`.
 */
const IMAGES = fileURLToPath(new URL('../../../src/assets/images/', import.meta.url).href);
/**
 * Voice names as espeak-ng knows them; the part after the plus selects a variant of the voice. A
 * language that is not listed is spoken by the voice named like its code.
 */
const VOICES: Record<string, string> = { en: 'en-gb+f3', pt: 'pt+f2', es: 'es+f4', th: 'th+f5' };
/**
 * Sets the viewport, and through it the size of the stills and of the video. Both numbers have to
 * stay even, because yuv420p stores colour at half the width and half the height.
 */
const SIZE = { width: 432, height: 768 };
/** Silence before and after the words of a scene. */
const PAUSE = 0.35;
/**
 * In words per minute, the unit of espeak-ng's `-s`.
 */
const USUAL_SPEED = 155;

/**
 * Waits until the program has ended, so a file it writes is complete when the next step reads it.
 * Arguments go to the program directly without a shell, which lets quotes and spaces in a lead
 * pass unchanged. A non-zero exit code throws and stops the whole run, while the program's own
 * error output still appears in the terminal.
 */
const run = (program: string, args: string[]) =>
  execFileSync(program, args, { stdio: ['ignore', 'pipe', 'inherit'] }).toString();

/**
 * Length in seconds. The ffprobe options strip the key and the section name, so the output is a
 * bare number that `Number` can read despite the line break at its end.
 */
const lengthOf = (file: string) =>
  Number(run('ffprobe', ['-v', 'error', '-show_entries', 'format=duration', '-of', 'csv=p=0', file]));

/** Says one scene, faster where the words would not fit. */
function speak(lang: string, text: string, file: string) {
  // The time left for words once both pauses are taken off: 6 - 2 * 0.35 = 5.3 seconds.
  const room = SCENE_SECONDS - 2 * PAUSE;
  // Each call writes the same file again, so a second, faster attempt replaces the first.
  const say = (speed: number) => run('espeak-ng', ['-v', VOICES[lang] ?? lang, '-s', `${speed}`, '-w', file, text]);
  say(USUAL_SPEED);
  // The length has to be measured from real speech, as it depends on the voice and the language
  // and cannot be told from the text.
  const length = lengthOf(file);
  // Raises the speed in proportion to the overrun, with 4 per cent on top because speech does not
  // shorten exactly in step with the speed. A lead of 6.2 seconds gives 155 * 6.2 * 1.04 / 5.3 =
  // 188.6, rounded up to 189, which aims at about 5.1 seconds.
  if (length > room) say(Math.ceil((USUAL_SPEED * length * 1.04) / room));
  // The second attempt may use up the closing pause, but no more: 5.3 + 0.35 = 5.65 seconds, which
  // together with the opening pause fills the six seconds exactly. Longer speech would stretch its
  // scene and push all later voices away from their pictures, so the lead has to be shortened
  // instead.
  if (lengthOf(file) > room + PAUSE) throw new Error(`Too long for one scene (${lang}): ${text}`);
}

/**
 * Fills the shared page with one scene and saves it as a PNG. Whatever the page showed before is
 * replaced, so calls must not overlap.
 */
async function draw(page: Page, lang: string, index: number, file: string) {
  // A scene has either an image or a sign. The one that is absent comes out as undefined, and that
  // decides what the box in the middle shows.
  const { image, sign, glow } = SCENES[index] ?? {};
  // The same index reads the guide's sections. Where a language has no section at that place,
  // title and lead are empty and the scene is still drawn.
  const { title = '', lead = '' } = GUIDE_TEXTS[lang]?.sections[index] ?? {};
  // The picture is embedded in the page as base64, since a page made with `setContent` has no
  // folder of its own from which a relative file name could be loaded.
  const picture = image && `data:image/png;base64,${readFileSync(join(IMAGES, image)).toString('base64')}`;
  // The paragraph keeps a height of at least 6em, which at 20px is 120px or four lines of 30px, so
  // leads of one to four lines leave the centred title and sign in the same place. The `40` after
  // the glow colour is its alpha in hex, about a quarter. CSS counts children from 1, hence `index
  // + 1`: scene 0 widens the first dot. The number of dots follows SCENES, so it needs no change
  // when a scene is added.
  await page.setContent(`<!doctype html><meta charset="utf-8"><style>
    body { margin: 0; height: 100vh; display: flex; flex-direction: column; align-items: center; justify-content: center;
      gap: 28px; padding: 0 34px; box-sizing: border-box; text-align: center; color: #efeae2;
      background: #17141c radial-gradient(circle at 50% 32%, ${glow}40, transparent 60%); font-family: Roboto, 'Noto Sans Thai', sans-serif; }
    .sign { width: 150px; height: 150px; border-radius: 40px; display: grid; place-items: center; overflow: hidden;
      border: 3px solid ${glow}; background: #211d29; color: ${glow}; font: 700 76px Roboto, 'DejaVu Sans', sans-serif; }
    img { width: 100%; }
    h1 { margin: 0; font: 600 31px/1.25 Georgia, 'Noto Serif Thai', serif; }
    p { margin: 0; min-height: 6em; font-size: 20px; line-height: 1.5; color: #c9c1d2; }
    .steps { position: absolute; bottom: 190px; display: flex; gap: 8px; }
    .steps i { width: 8px; height: 8px; border-radius: 4px; background: #4a4356; }
    .steps i:nth-child(${index + 1}) { width: 24px; background: ${glow}; }
  </style>
  <div class="sign">${picture ? `<img src="${picture}">` : sign}</div>
  <h1>${title}</h1><p>${lead}</p><div class="steps">${'<i></i>'.repeat(SCENES.length)}</div>`);
  // Without further options this captures the viewport, so the PNG has exactly the size of the
  // video and nothing needs scaling.
  await page.screenshot({ path: file });
}

/**
 * Makes the film of one language in two stages: first all stills and voices go into a temporary
 * folder, then a single ffmpeg call joins them. The lists `pictures` and `words` are filled in the
 * same pass and must keep the same order, because ffmpeg matches picture and voice by place alone.
 */
async function makeTour(page: Page, lang: string) {
  // A fresh folder with a random ending, so files of another language or an earlier run cannot
  // slip into this film.
  const work = mkdtempSync(join(tmpdir(), 'tour-'));
  const pictures: string[] = [];
  const words: string[] = [];
  // The scenes decide how long the film is, not the sections of the text: a section beyond the
  // last scene is not filmed.
  for (const index of SCENES.keys()) {
    const picture = join(work, `${index}.png`);
    const voice = join(work, `${index}.wav`);
    await draw(page, lang, index, picture);
    // Only the lead is spoken; the title is just shown.
    speak(lang, GUIDE_TEXTS[lang]?.sections[index]?.lead ?? '', voice);
    // An entry for ffmpeg's concat list. The `duration` line applies to the `file` line above it
    // and holds the still for the whole scene.
    pictures.push(`file '${picture}'\nduration ${SCENE_SECONDS}`);
    words.push(voice);
  }
  const list = join(work, 'pictures.txt');
  writeFileSync(list, `${pictures.join('\n')}\n`);

  // With ten scenes of 6 seconds this is 60.
  const total = SCENE_SECONDS * SCENES.length;
  // Builds one filter chain per voice. Input 0 is the list of pictures, so voice `index` is input
  // `index + 1`: scene 2 becomes `[3:a]adelay=350:all=1,apad=whole_dur=6[w2]`. `adelay` counts in
  // milliseconds and puts the opening pause before the words, and `apad` adds silence until the
  // track lasts the full scene. `apad` cannot shorten anything, which is why `speak` turns away
  // speech that is too long.
  const scenes = words.map(
    (_, index) => `[${index + 1}:a]adelay=${PAUSE * 1000}:all=1,apad=whole_dur=${SCENE_SECONDS}[w${index}]`,
  );
  // Lists the labels in scene order, `[w0][w1]` and so on. The concat filter plays its inputs in
  // this order, and its `n` has to equal the number of labels.
  const joined = words.map((_, index) => `[w${index}]`).join('');
  const file = join(FOLDER, `${lang}.webm`);
  // The list must be the first input, as the filter labels count from it. `-safe 0` is needed
  // because the list names absolute paths, which the concat reader refuses otherwise. At 5 frames
  // a second, `-g 15` gives the three seconds between key frames, so the two values have to change
  // together; a six-second scene then spans two such groups. `-b:v 0` makes `-crf` the sole
  // measure of quality. `-t` cuts the film at the computed total, and `-y` replaces the film of
  // the last run.
  run('ffmpeg', [
    ...['-v', 'error', '-y', '-f', 'concat', '-safe', '0', '-i', list],
    ...words.flatMap((voice) => ['-i', voice]),
    ...[
      '-filter_complex',
      `[0:v]fps=5,format=yuv420p[v];${scenes.join(';')};${joined}concat=n=${words.length}:v=0:a=1[a]`,
    ],
    ...['-map', '[v]', '-map', '[a]', '-t', `${total}`],
    // A key frame every three seconds makes a seek quick.
    ...['-c:v', 'libvpx-vp9', '-crf', '40', '-b:v', '0', '-g', '15', '-row-mt', '1'],
    ...['-c:a', 'libopus', '-b:a', '20k', '-ac', '1', '-cues_to_front', '1', file],
  ]);
  // Comes after ffmpeg, which reads the stills and voices from this folder until it ends.
  rmSync(work, { recursive: true });
  // A quick check by eye: the length should come out near the 60 seconds of `total`. One kB is
  // counted as 1000 bytes here.
  process.stdout.write(`${lang}: ${lengthOf(file).toFixed(1)} s, ${Math.round(statSync(file).size / 1000)} kB\n`);
}

const browser = await chromium.launch({ executablePath: findChromium() });
/**
 * The page is opened once and reused, so the viewport set here holds for all languages.
 */
const page = await browser.newPage({ viewport: SIZE });
// Awaited one by one: two tours at the same time would overwrite each other's page between drawing
// and screenshot.
for (const lang of Object.keys(GUIDE_TEXTS)) await makeTour(page, lang);
// An open browser would keep the script from ending.
await browser.close();
