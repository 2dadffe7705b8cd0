import { View } from 'react-native';
import { themedStyles } from '#/ui/theme';
import { SETUP_STEPS } from '../listing/listing';

/** How many of the set-up steps are done. Screen readers skip it: the number stands beside it as text. */
export function ProgressBar({ done }: { done: number }) {
  const styles = useStyles();
  return (
    <View aria-hidden style={styles.track}>
      <View style={[styles.fill, { width: `${(done / SETUP_STEPS.length) * 100}%` }]} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  track: { height: 6, borderRadius: 3, backgroundColor: theme.ringTrack, overflow: 'hidden' },
  fill: { height: 6, borderRadius: 3, backgroundColor: theme.success },
}));
