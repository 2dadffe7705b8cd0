import { cpSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Copies the page as a phone with larger letters draws it: the browser's form of the toolkit knows only one size. */
export function enlargeLetters(page: string, folder: string, percent: number) {
  const factor = percent / 100;
  cpSync(page, folder, { recursive: true });
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const path = join(folder, name);
    if (name.endsWith('.js')) {
      writeFileSync(path, readFileSync(path, 'utf8').replaceAll(/fontScale:1\b/g, `fontScale:${factor}`));
    }
    if (name !== 'index.html') continue;
    // Icons keep their size.
    const script = `<script>
      const { insertRule } = CSSStyleSheet.prototype;
      CSSStyleSheet.prototype.insertRule = function (rule, place) {
        const larger = rule
          .replace(/(font-size|line-height):([\\d.]+)px/g, (_, name, size) => name + ':' + size * ${factor} + 'px')
          .replace(/font-family:\\s*"?ionicons"?/i, (family) => family + ';zoom:${1 / factor}');
        return insertRule.call(this, larger, place);
      };
    </script>`;
    writeFileSync(path, readFileSync(path, 'utf8').replace('<head>', `<head>${script}`));
  }
}
