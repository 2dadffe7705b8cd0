import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { CreateBackEnd } from '../backEnd.ts';
import { Answer, type Call, refuse } from '../http.ts';
import { guidePage } from './page.ts';
import { fileAnswer } from './range.ts';
import { GUIDE_TEXTS } from './texts/index.ts';
import { SCENE_SECONDS, SCENES } from './tour/scenes.ts';

/** The written guide and the tour's videos, each in four languages. */
export const createGuide: CreateBackEnd = ({ tokens }) => {
  const videos = new Map<string, Buffer>();
  const language = (id: string | null) =>
    id && Object.hasOwn(GUIDE_TEXTS, id) ? id : refuse(400, 'VALIDATION_ERROR', 'There is no guide in that language.');

  const video = (lang: string) => {
    const known = videos.get(lang) ?? readFileSync(fileURLToPath(new URL(`./tour/${lang}.webm`, import.meta.url).href));
    videos.set(lang, known);
    return known;
  };

  return {
    prefix: '/guide',
    reset() {},
    routes: {
      'GET /html': (call) => {
        const { professional } = tokens.requireUser(call);
        if (!professional) refuse(403, 'NOT_VERIFIED', 'The guide is for verified members.');
        const lang = language(call.query.get('lang'));
        const text = GUIDE_TEXTS[lang];
        return text && new Answer(200, guidePage(lang, text), { 'content-type': 'text/html; charset=utf-8' });
      },

      'GET /tour-video': (call) => {
        tokens.requireUser(call);
        const lang = language(call.query.get('lang'));
        return {
          url: `http://${call.headers.host}/guide/tour/${lang}.webm`,
          durationSeconds: SCENES.length * SCENE_SECONDS,
        };
      },

      // A video element sends no token.
      'GET /tour/:file': ({ params, headers }: Call) => {
        const lang = /^(\w+)\.webm$/.exec(params.file ?? '')?.[1] ?? '';
        return fileAnswer(video(language(lang)), 'video/webm', headers.range);
      },
    },
  };
};
