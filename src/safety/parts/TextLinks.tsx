import { Pressable, Text, View } from 'react-native';
import { type PlainRoute, useStack } from '#/navigation';
import { spacing, themedStyles, typography } from '#/ui/theme';

/** The quiet ways on at the foot of a page. */
export function TextLinks({ links }: { links: [label: string, route: PlainRoute][] }) {
  const styles = useStyles();
  const { navigate } = useStack();
  return (
    <View style={styles.row}>
      {links.map(([label, route]) => (
        <Pressable
          key={route}
          role="link"
          onPress={() => navigate(route)}
          style={({ pressed }) => [styles.link, pressed && styles.pressed]}
        >
          <Text style={styles.label}>{label}</Text>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: spacing.lg },
  link: { minHeight: 48, minWidth: 48, justifyContent: 'center', paddingHorizontal: spacing.sm },
  label: { ...typography.bodyBold, textAlign: 'center', color: theme.accent },
  pressed: { opacity: 0.5 },
}));
