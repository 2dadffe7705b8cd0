import { useEffect, useImperativeHandle, useRef } from 'react';
import type { HtmlPageProps } from './htmlPage.types';

/** What the phone's web view puts into a page that may speak to the app. */
const CHANNEL = `<script>
window.ReactNativeWebView = { postMessage: (text) => parent.postMessage(text, '*') };
addEventListener('message', ({ source, data }) => source === parent && new Function(data)());
</script>`;

/** Without it a link to another place of the page would lead to the address of the app, which then opens in the frame. */
const BASE = '<base href="about:srcdoc">';
const withBase = (html: string) => html.replace(/^\s*(<!doctype[^>]*>)?/i, (start) => start + BASE);

export function HtmlPage({ html, title, background, onMessage, ref }: HtmlPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const canSpeak = onMessage !== undefined;
  useImperativeHandle(ref, () => ({ run: (script) => frame.current?.contentWindow?.postMessage(script, '*') }));

  useEffect(() => {
    if (!onMessage) return;
    const hear = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow && typeof data === 'string') onMessage(data);
    };
    window.addEventListener('message', hear);
    return () => window.removeEventListener('message', hear);
  }, [onMessage]);

  return (
    <iframe
      ref={frame}
      title={title}
      srcDoc={withBase(canSpeak ? html.replace('<script>', (first) => CHANNEL + first) : html)}
      // Without an origin of its own the page cannot reach what the app stores.
      sandbox="allow-scripts"
      allow="autoplay"
      style={{ flex: 1, width: '100%', border: 0, background }}
    />
  );
}
