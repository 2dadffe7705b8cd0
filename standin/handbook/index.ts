import type { CreateBackEnd } from '../backEnd.ts';
import { refuse } from '../http.ts';
import type { HandbookDocument } from './document.ts';
import { arrangements } from './documents/arrangements.ts';
import { basics } from './documents/basics.ts';
import { creators } from './documents/creators.ts';
import { escorts } from './documents/escorts.ts';
import { playrooms } from './documents/playrooms.ts';
import { stage } from './documents/stage.ts';

export const DOCUMENTS: HandbookDocument[] = [basics, escorts, arrangements, creators, playrooms, stage];

/** What the list says of a document: everything but the texts themselves. */
const listed = ({ sections, ...document }: HandbookDocument) => ({
  ...document,
  sections: sections.map(({ body, ...section }) => section),
});

/** The handbook: the list of its documents, and each of them whole. */
export const createHandbook: CreateBackEnd = ({ tokens }) => ({
  prefix: '/the-code',
  reset() {},
  routes: {
    'GET ': (call) => {
      tokens.requireUser(call);
      return { documents: DOCUMENTS.map(listed) };
    },

    'GET /:id': (call) => {
      tokens.requireUser(call);
      const document = DOCUMENTS.find(({ id }) => id === call.params.id);
      return { document: document ?? refuse(404, 'NOT_FOUND', 'There is no such document.') };
    },
  },
});
