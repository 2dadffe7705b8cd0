import { randomBytes, randomUUID } from 'node:crypto';
import { choiceField, fields, optionalText, textField } from '../body.ts';
import { HOUR, iso, SECOND } from '../clock.ts';
import { Answer, type Call, type Part, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { createCards } from './cards.ts';
import { classify, type IdentifierType, isPossible, normalise, type Report } from './records.ts';
import type { Photo, Reports } from './reports.ts';
import { GREEN_CATEGORIES, RED_CATEGORIES } from './stories.ts';

const LIFE = HOUR / 2;
const TYPES = ['phone', 'username', 'email'] as const;
const MOST_PHOTOS = 5;
const LARGEST_PHOTO = 12_000_000;

const invalid = (field: string, message: string) =>
  refuse(422, 'VALIDATION_ERROR', message, { fieldErrors: { [field]: [message] }, formErrors: [] });

/** The client-report service: members file, search and share what happened to them. */
export function createService({ clock, handoff }: World, reports: Reports) {
  const sessions = new Map<string, { userId: string; until: number }>();
  const cards = createCards(clock, reports);

  const caller = (call: Call): string => {
    const session = sessions.get((call.headers.authorization ?? '').replace(/^Bearer /, ''));
    if (!session || session.until <= clock.now()) return refuse(401, 'SESSION_EXPIRED', 'Your session has expired.');
    return session.userId;
  };

  const ownReport = (call: Call): Report =>
    reports.find(caller(call), call.params.id) ?? refuse(404, 'NOT_FOUND', 'There is no such report.');

  const shown = (call: Call) => (report: Report) => {
    const { reporterId, photoIds, withdrawalReason, updates, createdAt, ...open } = report;
    return {
      ...open,
      createdAt: iso(createdAt),
      photoUrls: photoIds.map((id) => `http://${call.headers.host}/caveo/photos/${id}`),
    };
  };

  const routes: Routes = {
    'POST /auth/handoff': (call) => {
      const userId = handoff.redeem(fields(call).token, 'caveo');
      const sessionToken = randomBytes(24).toString('base64url');
      sessions.set(sessionToken, { userId, until: clock.now() + LIFE });
      return { sessionToken, expiresInSeconds: LIFE / SECOND };
    },

    'POST /reports': (call) => {
      const reporterId = caller(call);
      // A form's lines end in both marks on their way, whatever the member's phone has written.
      const field = (name: string) =>
        call.parts
          .find((part) => part.name === name && !part.fileName)
          ?.data.toString()
          .replaceAll('\r\n', '\n');
      const category = RED_CATEGORIES.find(({ slug }) => slug === field('category'));
      if (!category) return invalid('category', 'Choose a category.');
      const photos = call.parts.filter(({ name, fileName }) => name === 'photos' && fileName).map(readPhoto);
      if (photos.length > MOST_PHOTOS) invalid('photos', `A report takes up to ${MOST_PHOTOS} photos.`);
      const filed = reports.file({
        ...about(field('identifierType'), field('identifierValue')),
        reporterId,
        flagType: 'red',
        category: category.slug,
        categories: [category.slug],
        location: field('location') ?? null,
        incidentDate: pastDay(field('incidentDate'), clock.now()),
        incidentTime: field('incidentTime') ?? null,
        details: field('details') ?? null,
        photos,
      });
      return new Answer(201, shown(call)(filed));
    },

    'POST /reports/green': (call) => {
      const reporterId = caller(call);
      const { categories } = fields(call);
      const known = Array.isArray(categories) && categories.every((slug) => GREEN_CATEGORIES.includes(slug));
      if (!known || categories.length < 1 || categories.length > 4) return invalid('categories', 'Choose 1 to 4.');
      const filed = reports.file({
        ...about(fields(call).identifierType, fields(call).identifierValue),
        reporterId,
        flagType: 'green',
        category: categories[0],
        categories,
        location: textField(call, 'location', 200),
        incidentDate: pastDay(textField(call, 'incidentDate', 10), clock.now()),
        incidentTime: textField(call, 'incidentTime', 5),
        details: textField(call, 'details', 5000),
        photos: [],
      });
      return new Answer(201, shown(call)(filed));
    },

    'GET /reports/mine': (call) => {
      const mine = reports.by(caller(call), call.query.get('flagType'));
      const offset = Number(call.query.get('offset') ?? 0);
      const end = offset + Math.min(100, Number(call.query.get('limit') ?? 20));
      return { reports: mine.slice(offset, end).map(shown(call)), hasMore: end < mine.length };
    },

    'GET /reports/:id': (call) => {
      const report = ownReport(call);
      return { ...shown(call)(report), updates: report.updates.map(shownUpdate) };
    },

    'POST /reports/:id/updates': (call) => {
      const update = { id: randomUUID(), createdAt: clock.now(), note: textField(call, 'note', 5000) };
      ownReport(call).updates.push(update);
      return new Answer(201, shownUpdate(update));
    },

    'POST /reports/:id/withdrawal': (call) => {
      const report = ownReport(call);
      if (report.withdrawalReason) refuse(409, 'ALREADY_REQUESTED', 'You have asked for this before.');
      report.withdrawalReason = textField(call, 'reason', 1000);
    },

    'GET /users/me': (call) => {
      const userId = caller(call);
      return { redFlagCount: reports.by(userId, 'red').length, greenFlagCount: reports.by(userId, 'green').length };
    },

    'GET /search/history': (call) =>
      reports.searchesBy(caller(call)).map((entry) => ({ ...entry, createdAt: iso(entry.createdAt) })),

    'GET /search/:type/:value': (call) => {
      const userId = caller(call);
      const { type, valueNormalized } = subject(call.params.type, call.params.value);
      const found = reports.about(type, valueNormalized);
      const redFlags = found.filter(({ flagType }) => flagType === 'red').map(shown(call));
      const greenFlags = found.filter(({ flagType }) => flagType === 'green').map(shown(call));
      const outcome = redFlags.length > 0 ? 'flagged' : 'clear';
      reports.logSearch(userId, {
        type,
        valueNormalized,
        outcome,
        reportCount: redFlags.length,
        createdAt: clock.now(),
      });
      const counts = { redFlagCount: redFlags.length, greenFlagCount: greenFlags.length };
      return { type, redFlags, greenFlags, ...counts };
    },

    'POST /share/card': (call) => {
      const userId = caller(call);
      const { type, valueNormalized } = subject(choiceField(call, 'type', TYPES), textField(call, 'value', 200));
      return new Answer(200, cards.make(userId, type, valueNormalized), { 'content-type': 'image/png' });
    },

    // Pictures are loaded without a session; their addresses cannot be guessed.
    'GET /photos/:id': (call) => {
      const photo = reports.photo(call.params.id) ?? refuse(404, 'NOT_FOUND', 'There is no such photo.');
      return new Answer(200, photo.data, { 'content-type': photo.type, 'cache-control': 'private, max-age=86400' });
    },
  };

  const control: Routes = {
    /** Switches the warning cards on or off. */
    'POST /caveo/cards': (call) => cards.switch(fields(call).open !== false),

    /** Files many red flags in one person's name. */
    'POST /caveo/fill': (call) => {
      const reporterId = textField(call, 'userId');
      const count = Number(optionalText(call, 'count') ?? 2000);
      for (let index = 0; index < count; index += 1) {
        const { slug, accounts } = RED_CATEGORIES[index % RED_CATEGORIES.length] ?? {};
        reports.file({
          reporterId,
          flagType: 'red',
          category: slug ?? 'other',
          categories: [slug ?? 'other'],
          identifierType: 'phone',
          valueNormalized: `4477009${String(index % 1000).padStart(5, '0')}`,
          location: null,
          incidentDate: null,
          incidentTime: null,
          details: `${index}: ${accounts?.[0]}`,
          photos: [],
        });
      }
    },
  };

  return {
    routes,
    control,
    reset() {
      sessions.clear();
      cards.reset();
    },
  };
}

const shownUpdate = (update: Report['updates'][number]) => ({ ...update, createdAt: iso(update.createdAt) });

const NOT_POSSIBLE: Record<IdentifierType, string> = {
  phone: 'That is not a phone number.',
  username: 'That is not a username.',
  email: 'That is not an email address.',
};

function subject(type: unknown, value: unknown): { type: IdentifierType; valueNormalized: string } {
  const asked = TYPES.find((known) => known === type) ?? refuse(400, 'VALIDATION_ERROR', 'Unknown kind of search.');
  const kind = classify(asked, String(value));
  if (!isPossible(kind, String(value))) return invalid('identifierValue', NOT_POSSIBLE[kind]);
  return { type: kind, valueNormalized: normalise(kind, String(value)) };
}

function about(type: unknown, value: unknown) {
  if (!value) return invalid('identifierValue', 'Who is this about?');
  const { type: identifierType, valueNormalized } = subject(type, value);
  return { identifierType, valueNormalized };
}

function pastDay(day: string | undefined, now: number): string | null {
  if (day && Date.parse(day) > now) return invalid('incidentDate', 'The date is in the future.');
  return day ?? null;
}

function readPhoto({ type = '', data }: Part): Photo {
  if (!type.startsWith('image/')) invalid('photos', 'Only photos can be added.');
  if (data.length === 0 || data.length > LARGEST_PHOTO) invalid('photos', 'That photo is too large.');
  return { type, data };
}
