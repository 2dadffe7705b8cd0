import { useEffect, useImperativeHandle, useRef } from 'react';
import { onBackPress } from './backButton';
import type { WebPageProps, WebsiteProps } from './webPage.types';

export function WebPage({ url, onMessage, onFail }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const loads = useRef(0);

  useEffect(() => {
    const onPosted = ({ source, origin, data }: MessageEvent) => {
      const isPage = source === frame.current?.contentWindow && origin === new URL(url).origin;
      if (isPage && typeof data === 'string') onMessage(data);
    };
    window.addEventListener('message', onPosted);
    return () => window.removeEventListener('message', onPosted);
  }, [url, onMessage]);

  return (
    <iframe
      ref={frame}
      title="Page"
      src={url}
      sandbox="allow-scripts allow-same-origin"
      tabIndex={-1}
      style={{ flex: 1, border: 0 }}
      onLoad={() => {
        loads.current += 1;
        if (loads.current > 1) onFail();
      }}
    />
  );
}

/** How long a loaded page may take to say that it is one. */
const ANSWER_MS = 500;

/**
 * A frame tells its owner neither whether a page could be loaded nor whether there is a way back, so the stand-in's
 * pages do (`standin/framedPage.ts`). A page that says nothing counts as failed.
 */
export function Website({ ref, url, isPrivate, takesBackButton, onLoadEnd, onFail }: WebsiteProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const page = useRef({ canGoBack: false, loads: 0, messages: 0 });

  const goBack = () => {
    if (!page.current.canGoBack) return false;
    frame.current?.contentWindow?.postMessage('back', '*');
    return true;
  };
  useImperativeHandle(ref, () => ({ goBack }));
  useEffect(() => (takesBackButton ? onBackPress(goBack) : undefined), [takesBackButton]);

  useEffect(() => {
    const onPosted = ({ source, data }: MessageEvent) => {
      if (source !== frame.current?.contentWindow || typeof data?.canGoBack !== 'boolean') return;
      page.current.canGoBack = data.canGoBack;
      page.current.messages += 1;
    };
    window.addEventListener('message', onPosted);
    return () => window.removeEventListener('message', onPosted);
  }, []);

  return (
    <iframe
      // Keeps cookies and storage in memory, apart from all others.
      {...(isPrivate && { credentialless: 'true' })}
      ref={frame}
      title="Website"
      src={url}
      sandbox="allow-scripts allow-same-origin allow-forms"
      style={{ flex: 1, border: 0 }}
      onLoad={() => {
        page.current.loads += 1;
        const hasAnswered = () => page.current.messages >= page.current.loads;
        if (hasAnswered()) return onLoadEnd?.();
        setTimeout(() => {
          if (!frame.current) return;
          if (!hasAnswered()) {
            page.current.loads = page.current.messages;
            onFail?.();
          }
          onLoadEnd?.();
        }, ANSWER_MS);
      }}
    />
  );
}
