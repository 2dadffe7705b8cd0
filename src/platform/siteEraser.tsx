import { useEffect } from 'react';
import { View } from 'react-native';
import { WebView } from 'react-native-webview';
import type { SiteEraserProps } from './siteEraser.types';

const LONGEST_MS = 3000;

/** Old web views know neither `?.` nor `??`, and would run none of it. */
const page = `<script>
const all = (list, remove) => Promise.resolve(list).then((entries) => Promise.all((entries || []).map(remove)));
Promise.all([
  localStorage.clear(),
  all(indexedDB.databases && indexedDB.databases(), ({ name }) => indexedDB.deleteDatabase(name)),
  all(window.caches && caches.keys(), (key) => caches.delete(key)),
  all(navigator.serviceWorker && navigator.serviceWorker.getRegistrations(), (worker) => worker.unregister()),
]).then(() => ReactNativeWebView.postMessage('clean'), () => ReactNativeWebView.postMessage('failed'));
</script>`;

/** The library drops all cookies when a view is made with `incognito`. What a site has stored, only its own pages reach. */
export function SiteEraser({ url, onDone }: SiteEraserProps) {
  useEffect(() => {
    const timer = setTimeout(() => onDone(false), LONGEST_MS);
    return () => clearTimeout(timer);
  }, [onDone]);
  return (
    <View style={{ position: 'absolute', width: 1, height: 1, opacity: 0 }} aria-hidden>
      <WebView
        source={{ html: page, baseUrl: url }}
        incognito
        domStorageEnabled
        onMessage={({ nativeEvent }) => onDone(nativeEvent.data === 'clean')}
        onError={() => onDone(false)}
      />
    </View>
  );
}
