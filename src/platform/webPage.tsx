import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPage.types';

const originOf = (url: string) => new URL(url).origin;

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
        if (originOf(nativeEvent.url) === originOf(url)) onMessage(nativeEvent.data);
      }}
      onError={onFail}
      onHttpError={onFail}
    />
  );
}
