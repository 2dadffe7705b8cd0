import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CountdownRing } from './CountdownRing';
import type { CheckinSession } from './client';

const LARGEST = 208;
const SMALLEST = 48;
const THIN_BELOW = 100;

/** The time left of a check-in, as large as the page has room for. Each record is counted anew, by its own clock. */
export function CheckinRing({ checkin }: { checkin: CheckinSession }) {
  const [size, setSize] = useState(SMALLEST);
  return (
    <View
      style={styles.room}
      onLayout={({ nativeEvent: { layout } }) => setSize(Math.max(SMALLEST, Math.floor(layout.height)))}
    >
      <CountdownRing
        key={checkin.now}
        dueAt={checkin.due_at}
        serverNow={checkin.now}
        size={size}
        stroke={size < THIN_BELOW ? 5 : 10}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  room: {
    flexGrow: 1,
    flexBasis: SMALLEST,
    minHeight: SMALLEST,
    maxHeight: LARGEST,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
