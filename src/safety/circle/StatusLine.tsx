import { Text } from 'react-native';
import { SaidText } from '#/ui/reader';
import { typography, useTheme } from '#/ui/theme';

interface Props {
  tone: 'safe' | 'warn' | 'dangerText';
  text: string;
}

/** How things stand with one person, in the colour that says it at a glance. */
export function StatusLine({ tone, text }: Props) {
  const { theme } = useTheme();
  return <Text style={{ ...typography.body, lineHeight: 22, color: theme[tone] }}>{text}</Text>;
}

/** Why something that the user has just done did not go through. */
export function Complaint({ text, centred = false }: { text: string; centred?: boolean }) {
  const { theme } = useTheme();
  return (
    <SaidText
      style={{ ...typography.body, lineHeight: 22, textAlign: centred ? 'center' : undefined, color: theme.dangerText }}
    >
      {text}
    </SaidText>
  );
}
