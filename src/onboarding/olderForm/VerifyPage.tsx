/*
 * Shows the page that gathers the two pieces of evidence, a photo of an identity document and a
 * liveness recording. It holds no state of its own: it draws what `state` contains and hands the
 * form's `keepPhoto` and `keepRecording` to the capture screens as callbacks. Whatever a capture
 * brings thus goes into the form and comes back here as new props. `Evidence` is the dashed frame
 * that both parts share.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { navigateRoot } from '#/navigation';
import type { IconName } from '#/ui/frame';
import { ActionButton } from '#/ui/parts/ActionButton';
import { ProgressDots } from '#/ui/parts/ProgressDots';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CaptureTile } from '../parts/CaptureTile';
import { FormPage } from '../parts/FormPage';
import type { PageProps } from './page';

/**
 * Continue does not look at the evidence. A user may go on without it, and `missing()` in
 * olderForm.ts then stops the submission with a message about the first thing lacking.
 */
export function VerifyPage({ state: { idPhoto, liveness }, form, goTo }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  // The method can be passed detached because the form's methods work on closed-over variables and
  // never use `this`. Both the tile and the retake link open the same route, and the earlier photo
  // is deleted only when `keepPhoto` receives another.
  const chooseIdPhotoSource = () => navigateRoot('DocumentCapture', { onCaptured: form.keepPhoto });
  // Used both as the visible text and as the accessible name, so the two cannot drift apart. It
  // changes once a recording exists, but the button stays active and allows another take.
  const recordLabel = t(
    liveness ? 'onboarding.liveness_check_recorded_tap_to' : 'onboarding.record_the_liveness_check',
  );
  const record = () => navigateRoot('LivenessCapture', { onCaptured: form.keepRecording });
  return (
    <FormPage
      steps={<ProgressDots total={4} current={2} />}
      title={t('onboarding.verify_your_identity')}
      text={t('onboarding.we_only_allow_verified_members')}
      actions={
        <>
          <ActionButton label={t('onboarding.continue_2')} onPress={() => goTo('locationTerms')} />
          <TextLink isBack label={t('onboarding.back_2')} onPress={() => goTo('nameEmail')} />
        </>
      }
    >
      <Evidence
        icon="card-outline"
        title={t('onboarding.upload_your_photo_id')}
        text={t('onboarding.a_passport_or_photo_id')}
      >
        <CaptureTile
          icon="camera-outline"
          label={t('onboarding.tap_to_take_or_choose')}
          height={160}
          photo={idPhoto?.uri}
          onPress={chooseIdPhotoSource}
        />
        {idPhoto && <TextLink label={t('onboarding.retake_the_photo')} onPress={chooseIdPhotoSource} />}
      </Evidence>
      <Evidence
        icon="videocam-outline"
        title={t('onboarding.liveness_check')}
        text={t('onboarding.a_few_silent_seconds_on')}
      >
        <Pressable role="button" aria-label={recordLabel} onPress={record} style={styles.record}>
          <Ionicons
            name={liveness ? 'checkmark-circle' : 'videocam-outline'}
            size={20}
            color={liveness ? theme.success : theme.accent}
          />
          <Text style={styles.recordLabel}>{recordLabel}</Text>
        </Pressable>
      </Evidence>
      <Text style={styles.note}>
        <Text style={styles.question}>{t('onboarding.why_do_we_need_this')}</Text>
        {'\n'}
        {t('onboarding.why_body')}
      </Text>
    </FormPage>
  );
}

/**
 * `children` is the control that collects the evidence; it is placed below the explanation.
 */
interface EvidenceProps {
  icon: IconName;
  title: string;
  text: string;
  children: ReactNode;
}

function Evidence({ icon, title, text, children }: EvidenceProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.evidence}>
      <View style={styles.titleLine}>
        <Ionicons name={icon} size={20} color={theme.accent} />
        <Text style={styles.title}>{title}</Text>
      </View>
      <Text style={styles.text}>{text}</Text>
      {children}
    </View>
  );
}

/**
 * Order matters where typography is spread: a later key wins, so `lineHeight: 19` has to follow
 * `typography.small` to take effect. The same holds for the colours set after a spread.
 */
const useStyles = themedStyles((theme) => ({
  evidence: {
    gap: 12,
    padding: spacing.md,
    borderRadius: radius.md,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.accent,
  },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { ...typography.bodyBold, flex: 1, color: theme.textPrimary },
  text: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  record: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    padding: 12,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
  },
  recordLabel: { ...typography.bodyBold, flexShrink: 1, color: theme.textPrimary },
  note: {
    paddingLeft: 14,
    ...typography.small,
    lineHeight: 19,
    color: theme.textSecondary,
    borderLeftWidth: 3,
    borderColor: theme.accent,
  },
  question: { fontWeight: '600', color: theme.textPrimary },
}));
