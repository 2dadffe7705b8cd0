import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { HtmlPageProps } from './htmlPage.types';

export function HtmlPage({ html, title, background, isPlayer = false, onMessage, ref }: HtmlPageProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({ run: (script) => view.current?.injectJavaScript(`${script}; true;`) }));
  return (
    <WebView
      ref={view}
      source={{ html }}
      accessibilityLabel={title}
      style={{ flex: 1, backgroundColor: background }}
      originWhitelist={['*']}
      domStorageEnabled
      allowFileAccess={false}
      setSupportMultipleWindows={false}
      showsVerticalScrollIndicator={false}
      allowsInlineMediaPlayback={isPlayer}
      mediaPlaybackRequiresUserAction={!isPlayer}
      scrollEnabled={!isPlayer}
      overScrollMode={isPlayer ? 'never' : 'always'}
      onMessage={onMessage && (({ nativeEvent }) => onMessage(nativeEvent.data))}
    />
  );
}
