import { escapeHtml } from '../framedPage.ts';
import type { GuideText } from './text.ts';

// In the app's night colours: a page inside the app is told the phone's colour scheme, not the app's.
const STYLE = `
:root { color-scheme: dark; --ground: #17141c; --card: #211d29; --line: #332d3f; --ink: #efeae2; --soft: #b5adc0; --accent: #f08397; }
* { box-sizing: border-box; }
body { margin: 0; padding: 20px 20px 120px; background: var(--ground); color: var(--ink); font: 16px/1.6 Roboto, system-ui, sans-serif; }
main { max-width: 38rem; margin: 0 auto; }
h1 { margin: 8px 0 20px; font: 600 28px/1.25 Georgia, serif; }
h2 { margin: 0 0 8px; font: 600 21px/1.3 Georgia, serif; }
nav { margin-bottom: 36px; border: 1px solid var(--line); border-radius: 14px; background: var(--card); }
nav a { display: flex; gap: 14px; align-items: center; min-height: 48px; padding: 10px 16px; color: inherit; text-decoration: none; }
nav a + a { border-top: 1px solid var(--line); }
.number { min-width: 1.4em; color: var(--accent); font-weight: 700; font-variant-numeric: tabular-nums; }
section { margin-bottom: 36px; scroll-margin-top: 16px; }
.lead { margin: 0 0 12px; color: var(--soft); }
ol { margin: 0; padding-left: 1.5em; }
li { margin-bottom: 8px; padding-left: 4px; }
li::marker { color: var(--accent); font-weight: 700; }
.note { margin: 14px 0 0; padding: 12px 16px; border-left: 3px solid var(--accent); border-radius: 0 10px 10px 0; background: var(--card); }
`;

/** The written guide as one page that needs nothing from elsewhere. */
export function guidePage(lang: string, { title, contents, sections }: GuideText): string {
  const links = sections.map(
    (section, index) =>
      `<a href="#s${index + 1}"><span class="number">${index + 1}</span>${escapeHtml(section.title)}</a>`,
  );
  const chapters = sections.map(
    ({ title, lead, steps, note }, index) => `<section id="s${index + 1}">
<h2>${escapeHtml(title)}</h2>
<p class="lead">${escapeHtml(lead)}</p>
<ol>${steps.map((step) => `<li>${escapeHtml(step)}</li>`).join('')}</ol>
${note ? `<p class="note">${escapeHtml(note)}</p>` : ''}
</section>`,
  );
  return `<!doctype html>
<html lang="${lang}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>${STYLE}</style>
<main>
<h1>${escapeHtml(title)}</h1>
<nav aria-label="${escapeHtml(contents)}">${links.join('')}</nav>
${chapters.join('\n')}
</main>
</html>
`;
}
