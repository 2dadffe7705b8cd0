import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { CountdownRing, leastRoom } from './CountdownRing';
import type { CheckinSession } from './client';

const LARGEST = 208;

/**
 * The time left of a check-in, as large as the page has room for. Each record is counted anew, by its own clock.
 * The ring lies over its room: inside it, on a phone, it would keep the room from becoming smaller.
 */
export function CheckinRing({ checkin }: { checkin: CheckinSession }) {
  const least = leastRoom(useWindowDimensions().fontScale);
  const [height, setHeight] = useState(0);
  return (
    <View
      style={[styles.room, { flexBasis: least, minHeight: least }]}
      onLayout={({ nativeEvent: { layout } }) => setHeight(Math.floor(layout.height))}
    >
      <View style={styles.ring}>
        <CountdownRing key={checkin.now} dueAt={checkin.due_at} serverNow={checkin.now} size={height} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  room: { alignSelf: 'stretch', flexGrow: 1, maxHeight: LARGEST },
  ring: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
