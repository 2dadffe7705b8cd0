import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPage.types';

/** Whether a message was sent by the page's own site. A frame may name no address at all. */
function isFromSite(sender: string, url: string) {
  const { origin } = new URL(url);
  return sender === origin || sender.startsWith(`${origin}/`);
}

export function WebPage({ url, onMessage, onFail }: WebPageProps) {
  return (
    <WebView
      source={{ uri: url }}
      domStorageEnabled
      setSupportMultipleWindows={false}
      // The library hands an address that it does not know to other apps; here the next line decides about each.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={(load) => load.url === url || load.isTopFrame === false}
      // Frames inside the page can post too.
      onMessage={({ nativeEvent }) => {
        if (isFromSite(nativeEvent.url, url)) onMessage(nativeEvent.data);
      }}
      onError={onFail}
      onHttpError={onFail}
    />
  );
}
