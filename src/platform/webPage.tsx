import { useEffect, useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import { onBackPress } from './backButton';
import type { WebPageProps, WebsiteProps } from './webPage.types';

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

export function Website({ ref, url, isPrivate = false, userAgent, takesBackButton, onLoadEnd, onFail }: WebsiteProps) {
  const view = useRef<WebView>(null);
  const canGoBack = useRef(false);

  const goBack = () => {
    if (!canGoBack.current || !view.current) return false;
    view.current.goBack();
    return true;
  };
  useImperativeHandle(ref, () => ({ goBack }));
  useEffect(() => (takesBackButton ? onBackPress(goBack) : undefined), [takesBackButton]);

  return (
    <WebView
      ref={view}
      source={{ uri: url }}
      applicationNameForUserAgent={userAgent}
      incognito={isPrivate}
      cacheEnabled={!isPrivate}
      sharedCookiesEnabled={!isPrivate}
      thirdPartyCookiesEnabled={!isPrivate}
      // A link that asks for a new window loads in this one.
      setSupportMultipleWindows={false}
      onNavigationStateChange={(state) => {
        canGoBack.current = state.canGoBack;
      }}
      onLoadEnd={onLoadEnd}
      onError={onFail}
      onHttpError={onFail}
    />
  );
}
