import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { radius, themedStyles, typography } from '#/ui/theme';

const SHOWN_MS = 1400;

/** Says "Position saved" for a moment. It is mounted anew for each section. */
export function SavedNote() {
  const styles = useStyles();
  const [isVisible, setVisible] = useState(true);
  useEffect(() => {
    const hiding = setTimeout(() => setVisible(false), SHOWN_MS);
    return () => clearTimeout(hiding);
  }, []);
  if (!isVisible) return null;
  return (
    <View pointerEvents="none" style={styles.note}>
      <Text style={styles.text}>Position saved</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  note: {
    position: 'absolute',
    bottom: 12,
    alignSelf: 'center',
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderWidth: 1,
    borderRadius: radius.pill,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  text: { ...typography.caption, color: theme.textSecondary },
}));
