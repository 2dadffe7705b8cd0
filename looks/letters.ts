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
    const script = `<script>
      const { insertRule } = CSSStyleSheet.prototype;
      CSSStyleSheet.prototype.insertRule = function (rule, place) {
        const larger = (_, name, size) => name + ':' + size * ${factor} + 'px';
        return insertRule.call(this, rule.replace(/(font-size|line-height):([\\d.]+)px/g, larger), place);
      };
      // Some texts grow less, or not at all. Only the component that draws a text knows.
      const limitOf = (element) => {
        const name = Object.keys(element).find((key) => key.startsWith('__reactFiber'));
        for (let fiber = element[name]?.return; fiber && typeof fiber.type !== 'string'; fiber = fiber.return) {
          const { allowFontScaling, maxFontSizeMultiplier } = fiber.memoizedProps ?? {};
          if (allowFontScaling === false) return 1;
          if (maxFontSizeMultiplier >= 1) return Math.min(maxFontSizeMultiplier, ${factor});
        }
        return ${factor};
      };
      const limit = (element) => {
        // Sizes in the element's own style are no rules, and have not grown yet.
        const part = limitOf(element) / (element.style.fontSize ? 1 : ${factor});
        if (part === 1 || element.dataset.limited) return;
        element.dataset.limited = 'yes';
        const { fontSize, lineHeight } = getComputedStyle(element);
        element.style.fontSize = parseFloat(fontSize) * part + 'px';
        if (lineHeight !== 'normal') element.style.lineHeight = parseFloat(lineHeight) * part + 'px';
      };
      new MutationObserver((changes) => {
        for (const { addedNodes } of changes)
          for (const node of addedNodes)
            if (node instanceof Element) for (const element of [node, ...node.querySelectorAll('*')]) limit(element);
      }).observe(document, { childList: true, subtree: true });
    </script>`;
    writeFileSync(path, readFileSync(path, 'utf8').replace('<head>', `<head>${script}`));
  }
}
