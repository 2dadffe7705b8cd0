import Ionicons from '@expo/vector-icons/Ionicons';
import { useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { openAddress, PRIVACY_POLICY_URL, TERMS_URL } from '#/ui/links';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { FormPage } from '../../parts/FormPage';
import type { PageProps } from '../page';
import { fitsBox, isReadToEnd } from '../rules';
import { StepDots } from '../StepDots';

export function RulesPage({ state, signup }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const box = useRef<ScrollView>(null);
  const [termsViewHeight, setTermsViewHeight] = useState(0);
  const [termsContentHeight, setTermsContentHeight] = useState(0);
  const { agreed, busy } = state;
  const isRead = state.scrolledToEnd || fitsBox(termsViewHeight, termsContentHeight);
  return (
    <FormPage
      steps={<StepDots current={7} />}
      title={t('signupV2.rules_title')}
      actions={
        <>
          <Pressable
            role="checkbox"
            aria-label={t('signupV2.rules_agree')}
            aria-checked={agreed}
            disabled={!isRead}
            onPress={signup.toggleAgreed}
            style={[styles.agree, !isRead && styles.dim]}
          >
            <View style={[styles.tick, agreed && styles.ticked]}>
              {agreed && <Ionicons name="checkmark" size={18} color={theme.white} />}
            </View>
            <Text style={styles.agreeText}>{t('signupV2.rules_agree')}</Text>
          </Pressable>
          <ActionButton
            label={t('signupV2.send_for_review')}
            disabled={!agreed}
            busy={busy}
            onPress={signup.acceptRules}
          />
        </>
      }
    >
      <View>
        <View style={styles.box}>
          <ScrollView
            ref={box}
            nestedScrollEnabled
            persistentScrollbar
            scrollEventThrottle={32}
            contentContainerStyle={styles.terms}
            onLayout={({ nativeEvent }) => setTermsViewHeight(nativeEvent.layout.height)}
            onContentSizeChange={(_, height) => setTermsContentHeight(height)}
            onScroll={({ nativeEvent: { layoutMeasurement, contentOffset, contentSize } }) => {
              if (isReadToEnd(layoutMeasurement.height, contentOffset.y, contentSize.height)) signup.readToEnd();
            }}
          >
            <Text style={styles.body}>{t('signupV2.rules_body')}</Text>
            <TextLink label={t('account.terms_of_use')} align="flex-start" onPress={() => openAddress(TERMS_URL)} />
            <TextLink
              label={t('account.privacy_policy')}
              align="flex-start"
              onPress={() => openAddress(PRIVACY_POLICY_URL)}
            />
          </ScrollView>
        </View>
        {!isRead && (
          <TextLink label={t('signupV2.scroll_to_end')} onPress={() => box.current?.scrollToEnd({ animated: true })} />
        )}
      </View>
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  box: {
    maxHeight: 280,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    overflow: 'hidden',
  },
  terms: { padding: spacing.md },
  body: { ...typography.body, lineHeight: 23, color: theme.textPrimary },
  agree: { minHeight: 56, flexDirection: 'row', alignItems: 'center', gap: 12 },
  dim: { opacity: 0.5 },
  tick: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.sm,
    borderWidth: 1.5,
    borderColor: theme.textMuted,
  },
  ticked: { backgroundColor: theme.accent, borderColor: theme.accent },
  agreeText: { ...typography.body, flex: 1, lineHeight: 21, color: theme.textPrimary },
}));
