import { escapeHtml, framedPageScript } from '../framedPage.ts';
import { Answer, type Call, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { inOrder, isAvailable, isPublic, type Listing } from './listings.ts';
import { mediaUrl } from './media.ts';
import { DISTRICTS, VOCABULARY } from './vocabulary.ts';

const SYMBOLS: Record<string, string> = { GBP: '£', EUR: '€', USD: '$' };
const DAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** The public web site, as any visitor sees it. */
export function directoryRoutes({ clock }: World, listings: Map<string, Listing>): Routes {
  const approved = ({ media }: Listing) => inOrder(media).filter(({ state }) => state === 'approved');
  const badge = (listing: Listing) =>
    isAvailable(listing, clock.now()) ? '<strong class="badge">Available now</strong>' : '';
  const place = ({ postcodeDistrict }: Listing) => {
    const district = DISTRICTS.find(({ code }) => code === postcodeDistrict);
    return district ? `${district.city} · ${district.code}` : '';
  };
  const search = ({ query }: Call) => (query.size > 0 ? `?${escapeHtml(String(query))}` : '');

  const photo = (call: Call, listing: Listing, index: number) => {
    const item = approved(listing).filter(({ kind }) => kind === 'photo')[index];
    const name = escapeHtml(listing.workingName);
    return item ? `<img src="${mediaUrl(call, item)}" alt="Photo ${index + 1} of ${name}" data-id="${item.id}">` : '';
  };

  const front = (call: Call) => {
    const cards = [...listings.values()].filter(isPublic).map(
      (listing) => `<li><a href="/directory/p/${listing.id}${search(call)}">${photo(call, listing, 0)}
        <h2>${escapeHtml(listing.workingName)}</h2><p>${place(listing)}</p>${badge(listing)}</a></li>`,
    );
    return page(`<h1>Directory</h1><ul class="cards">${cards.join('')}</ul>`);
  };

  return {
    'GET ': front,
    'GET /': front,

    'GET /p/:id': (call) => {
      const listing = [...listings.values()].find(({ id }) => id === call.params.id);
      if (!listing || !isPublic(listing)) return refuse(404, 'not_found', 'This listing is not here.');
      // The preview inside the app counts no visit.
      if (!call.query.has('preview')) listing.views += 1;
      const valuesOf = (wanted: string) =>
        listing.attributes.flatMap(({ kind, value }) => (kind === wanted ? value : []));
      const nameOf = (code: string) => VOCABULARY.languages.find((language) => language.code === code)?.name ?? code;
      const price = (amount: number | null, currency: string) =>
        amount === null ? '' : `${SYMBOLS[currency]}${amount}`;
      const rates = listing.rates.map(
        ({ label, incallAmount, outcallAmount, currency }) =>
          `<tr><td>${escapeHtml(label)}<td>${price(incallAmount, currency)}<td>${price(outcallAmount, currency)}</tr>`,
      );
      const videos = approved(listing).filter(({ kind }) => kind === 'video');
      return page(`<p><a href="/directory/${search(call)}">All listings</a></p>
        <h1>${escapeHtml(listing.workingName)}</h1><p>${place(listing)}</p>${badge(listing)}
        <div class="photos">${approved(listing)
          .map((_, index) => photo(call, listing, index))
          .join('')}</div>
        ${videos.map((item) => `<video src="${mediaUrl(call, item)}" controls></video>`).join('')}
        <p class="text">${escapeHtml(listing.bio)}</p>
        ${section('Sees', valuesOf('sees'))}${section('Services', valuesOf('service'))}
        ${section('Languages', valuesOf('language').map(nameOf))}
        ${section('I do', valuesOf('do'))}${section('I do not', valuesOf('dont'))}
        <h2>Rates</h2><table><tr><th>Length<th>Incall<th>Outcall</tr>${rates.join('')}</table>
        ${section(
          'Working hours',
          listing.hours.map(({ dayOfWeek, startTime, endTime }) => `${DAYS[dayOfWeek]} ${startTime} to ${endTime}`),
        )}
        <h2>Good to know</h2><p class="text">${escapeHtml(listing.contactTerms)}</p>`);
    },
  };
}

const section = (title: string, lines: string[]) =>
  lines.length > 0 ? `<h2>${title}</h2><ul>${lines.map((line) => `<li>${escapeHtml(line)}</li>`).join('')}</ul>` : '';

const page = (content: string) =>
  new Answer(
    200,
    `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Directory</title>
<style>
  body { margin: 0; padding: 20px; font: 16px/1.5 Roboto, sans-serif; color: #efeae2; background: #17141c }
  h1 { margin: 0 } h2 { margin: 20px 0 4px; font-size: 18px } p { margin: 4px 0 } a { color: #e4566e }
  img, video { width: 100%; border-radius: 12px; object-fit: cover; aspect-ratio: 3 / 4 }
  .cards, .photos { display: grid; grid-template-columns: 1fr 1fr; gap: 16px; padding: 0; list-style: none }
  .cards a { color: inherit; text-decoration: none } .cards h2 { margin-top: 4px } .text { white-space: pre-line }
  .badge { padding: 2px 10px; border-radius: 12px; color: #0d1f14; background: #6fcf97; font-size: 14px }
  table { width: 100%; text-align: left } td, th { padding: 4px 0 }
</style>
${framedPageScript}
${content}</html>`,
    { 'content-type': 'text/html; charset=utf-8' },
  );
