import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { FormPage } from '../../parts/FormPage';
import { SmallText } from '../../parts/SmallText';
import { sentPercent } from '../evidence';
import type { PageProps } from '../page';

const TURNS = [1, 2, 3];

export function SendingPage({ state, signup }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const percent = sentPercent(state);
  return (
    <FormPage
      isStatus
      top={
        <>
          <View accessible role="img" aria-label={t('idCapture.all_turns_done')} style={styles.turns}>
            {TURNS.map((turn) => (
              <View key={turn} style={styles.turn} />
            ))}
          </View>
          <View style={styles.badge}>
            <Ionicons name="checkmark" size={48} color={theme.success} />
          </View>
        </>
      }
      title={t('idCapture.face_done_title')}
      text={t('idCapture.face_done_sub')}
      actions={
        <>
          <SmallText>{t('idCapture.signal_note')}</SmallText>
          <ActionButton label={t('signupV2.continue')} busy={state.busy} onPress={signup.submitEvidence} />
        </>
      }
    >
      <View style={styles.progress}>
        <View
          role="progressbar"
          accessible
          aria-label={t('idCapture.sending')}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={percent}
          style={styles.track}
        >
          <View style={[styles.sent, { width: `${percent}%` }]} />
        </View>
        <View style={styles.figures}>
          <Text style={styles.figure}>{t('idCapture.sending')}</Text>
          <Text style={styles.figure}>{percent}%</Text>
        </View>
      </View>
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  turns: { flexDirection: 'row', justifyContent: 'center', gap: spacing.sm },
  turn: { width: 36, height: 4, borderRadius: 2, backgroundColor: theme.success },
  badge: {
    width: 96,
    height: 96,
    borderRadius: 48,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: theme.success,
    backgroundColor: theme.successBg,
  },
  progress: { gap: spacing.sm },
  track: { height: 8, borderRadius: 4, backgroundColor: theme.ringTrack, overflow: 'hidden' },
  sent: { height: 8, borderRadius: 4, backgroundColor: theme.accent },
  figures: { flexDirection: 'row', justifyContent: 'space-between' },
  figure: { ...typography.body, color: theme.textSecondary, fontVariant: ['tabular-nums'] },
}));
