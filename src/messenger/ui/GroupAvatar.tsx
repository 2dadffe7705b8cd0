import { Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { themedStyles } from './ThemeProvider';
import { avatarRadius, avatarSize } from './tokens';
import { useMember } from './useMember';

interface Props {
  members: readonly string[];
  size?: number;
  radius?: number;
}

/** The first four of the others, a quarter of the square each. */
export function GroupAvatar({ members, size = avatarSize.list, radius = avatarRadius.list }: Props) {
  const styles = useStyles();
  return (
    <View aria-hidden style={[styles.cluster, { width: size, height: size, borderRadius: radius }]}>
      {members.slice(0, 4).map((member) => (
        <ClusterCell key={member} member={member} />
      ))}
    </View>
  );
}

function ClusterCell({ member }: { member: string }) {
  const styles = useStyles();
  const { initial, color } = useMember(member);
  return (
    <View style={[styles.cell, { backgroundColor: color }]}>
      <Text allowFontScaling={false} style={styles.cellLabel}>
        {initial}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  cluster: { flexDirection: 'row', flexWrap: 'wrap', backgroundColor: theme.surface, overflow: 'hidden' },
  cell: { width: '50%', height: '50%', alignItems: 'center', justifyContent: 'center' },
  cellLabel: { ...typography.tiny, fontWeight: '700', color: '#ffffff' },
}));
