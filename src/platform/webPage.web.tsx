import { useEffect, useRef } from 'react';
import type { WebPageProps } from './webPage.types';

export function WebPage({ url, onMessage, onFail }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const loads = useRef(0);

  useEffect(() => {
    const hear = ({ source, origin, data }: MessageEvent) => {
      const isPage = source === frame.current?.contentWindow && origin === new URL(url).origin;
      if (isPage && typeof data === 'string') onMessage(data);
    };
    window.addEventListener('message', hear);
    return () => window.removeEventListener('message', hear);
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
