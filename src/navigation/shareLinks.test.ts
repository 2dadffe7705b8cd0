import { codeFromShareLink, SHARE_LINK_BASE, shareLinkForCode } from './shareLinks';

test.each(['kst-4Fq9', 'a#b c', 'ploy โป้ย 🦅', ' x ', '100%'])('the code "%s" comes back from its link', (code) => {
  expect(codeFromShareLink(shareLinkForCode(code))).toBe(code);
});

test.each([null, '', SHARE_LINK_BASE, `${SHARE_LINK_BASE}#`, `${SHARE_LINK_BASE}#  `, `${SHARE_LINK_BASE}#100%`])(
  '%s holds no code',
  (link) => {
    expect(codeFromShareLink(link)).toBeNull();
  },
);
