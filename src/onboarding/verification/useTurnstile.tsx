import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { config } from '#/base/config';
import { WebPage } from '#/platform/webPage';
import { createAttempts } from './attempts';

/** Proves to the back end that a person on a real device is asking. The screen keeps `host` in its tree meanwhile. */
export function useTurnstile() {
  const [attempts] = useState(createAttempts);
  const number = useSyncExternalStore(attempts.subscribe, attempts.get);
  useEffect(() => attempts.close, [attempts]);

  const host = number > 0 && (
    <View style={styles.host} pointerEvents="none" aria-hidden importantForAccessibility="no-hide-descendants">
      <WebPage
        key={number}
        url={config.verificationPageUrl}
        onMessage={(text) => attempts.hear(number, text)}
        onFail={() => attempts.fail(number)}
      />
    </View>
  );
  return {
    host,
    getResult: attempts.getResult,
    getToken: async () => (await attempts.getResult()).token,
  };
}

const styles = StyleSheet.create({
  // A page that cannot be seen at all would not be drawn, nor its check run.
  host: { position: 'absolute', top: 0, left: 0, width: 1, height: 1, opacity: 0.01, overflow: 'hidden' },
});
