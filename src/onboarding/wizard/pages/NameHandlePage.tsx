import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { FieldLabel } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { Toggle } from '#/ui/parts/Toggle';
import { radius, themedStyles, typography } from '#/ui/theme';
import { FormField, Hint } from '../../parts/FormField';
import { FormPage } from '../../parts/FormPage';
import { faultOf, type PageProps } from '../page';
import { usernameFrom } from '../rules';
import { StepDots } from '../StepDots';

export function NameHandlePage({ state, signup }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const { useWorkingName } = state;
  const follow = (next: boolean) => signup.answer({ useWorkingName: next });
  const rules = <Hint>{t('signupV2.handle_rules')}</Hint>;
  return (
    <FormPage
      steps={<StepDots current={2} />}
      title={t('signupV2.how_you_appear')}
      text={t('signupV2.members_only_see')}
      actions={
        <>
          <ActionButton label={t('signupV2.continue')} busy={state.busy} onPress={signup.startSignup} />
          <TextLink label={t('signupV2.back')} onPress={signup.backToAboutYou} />
        </>
      }
    >
      <FormField
        label={t('signupV2.working_name')}
        icon="sparkles-outline"
        placeholder={t('signupV2.working_name_ph')}
        autoComplete="off"
        value={state.workingName}
        onChangeText={(workingName) => signup.answer({ workingName })}
        fault={faultOf(state, 'workingName')}
      />
      <View style={styles.switchRow}>
        {/* A tap beside the switch counts, too. A screen reader finds the switch alone. */}
        <Pressable
          accessible={false}
          aria-hidden
          tabIndex={-1}
          onPress={() => follow(!useWorkingName)}
          style={styles.beside}
        >
          <Text style={styles.switchLabel}>{t('signupV2.use_working_as_handle')}</Text>
        </Pressable>
        <Toggle label={t('signupV2.use_working_as_handle')} value={useWorkingName} onChange={follow} />
      </View>
      {useWorkingName ? (
        <View style={styles.question}>
          <FieldLabel>{t('signupV2.username')}</FieldLabel>
          <View style={styles.handle}>
            <Text style={styles.handleText}>@{usernameFrom(state) || '...'}</Text>
          </View>
          {rules}
        </View>
      ) : (
        <FormField
          label={t('signupV2.username')}
          icon="at-outline"
          placeholder={t('signupV2.username_ph')}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          value={state.handleText}
          onChangeText={(handleText) => signup.answer({ handleText })}
          fault={faultOf(state, 'handleText')}
          hint={rules}
        />
      )}
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  question: { gap: 6 },
  switchRow: { flexDirection: 'row', alignItems: 'center', paddingRight: 3 },
  beside: { flex: 1, minHeight: 48, justifyContent: 'center', paddingRight: 12 },
  switchLabel: { ...typography.body, color: theme.textPrimary },
  handle: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: radius.md,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.border,
  },
  handleText: { ...typography.bodyBold, color: theme.textSecondary },
}));
