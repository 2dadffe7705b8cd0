import { Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import type { ChatMessage } from '../chat/records';
import { Avatar } from '../ui/Avatar';
import { BottomSheet } from '../ui/BottomSheet';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useMember } from '../ui/useMember';

interface Props {
  message: ChatMessage;
  others: readonly string[];
  bottomInset: number;
  onClose: () => void;
}

/** Who in the group has a message, and who has read it. */
export function DeliverySheet({ message, others, bottomInset, onClose }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { readBy = [], deliveredTo = [] } = message;
  const read = others.filter((member) => readBy.includes(member));
  const delivered = others.filter((member) => deliveredTo.includes(member) && !read.includes(member));
  const waiting = others.filter((member) => !read.includes(member) && !delivered.includes(member));
  const sections = [
    { title: 'Read', color: theme.readTick, members: read },
    { title: 'Delivered', color: theme.ok, members: delivered },
    { title: 'Waiting', color: theme.muted, members: waiting },
  ];
  return (
    <BottomSheet title="Delivered to" onClose={onClose} bottomInset={bottomInset}>
      <Text role="heading" style={styles.title}>
        Delivered to
      </Text>
      {sections.map(
        ({ title, color, members }) =>
          members.length > 0 && (
            <View key={title}>
              <Text style={[styles.section, { color }]}>{title}</Text>
              {members.map((member) => (
                <Member key={member} user={member} />
              ))}
            </View>
          ),
      )}
    </BottomSheet>
  );
}

function Member({ user }: { user: string }) {
  const styles = useStyles();
  const { name, initial, color, photo } = useMember(user);
  return (
    <View style={styles.member}>
      <Avatar label={initial} color={color} photo={photo} size={30} radius={10} />
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 26, color: theme.text },
  section: { ...typography.small, fontWeight: '600', lineHeight: 19, marginTop: 12 },
  member: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, ...typography.body, lineHeight: 21, color: theme.text },
}));
