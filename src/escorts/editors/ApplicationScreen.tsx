import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { useChange, useLoaded } from '#/ui/loading';
import { TextArea } from '#/ui/parts/TextArea';
import { Waiting } from '#/ui/parts/Waiting';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { type Application, type Area, getAreas, startApplication } from '../client';
import { Chips, Label, ListingScreen, PrimaryButton, Segments, Small } from '../kit';
import type { Category } from '../listing/listing';
import { useEdits } from '../useEdits';
import { useCategories } from './useCategories';

interface Form {
  workingName: string;
  category: Category | null;
  areaId: Area['id'] | null;
  bio: string;
  isEligible: boolean;
}

const EMPTY: Form = { workingName: '', category: null, areaId: null, bio: '', isEligible: false };

/** The body of the call. Empty fields are left out. */
const applicationOf = ({ workingName, category, areaId, bio }: Form): Application => ({
  workingName: workingName.trim(),
  ...(areaId !== null && { areaId }),
  ...(bio.trim() && { bio: bio.trim() }),
  ...(category && { category }),
});

/** The form with which a member applies for a listing. */
export function EscortsApplicationScreen() {
  const styles = useStyles();
  const t = useT();
  const { token } = useAuth();
  const { goBack, replace } = useStack();
  const categories = useCategories();
  const { value: areas = [], isFirstLoad: isLoadingAreas } = useLoaded(getAreas);
  const { isBusy: isSending, make } = useChange();
  const { edits, edit, taken } = useEdits<Form>('application');
  useSecureScreen(true);
  const form = { ...EMPTY, ...edits };
  const canSend = form.workingName.trim() !== '' && form.category !== null && form.isEligible;

  async function send() {
    if (!canSend) return;
    const outcome = await make(startApplication(token, applicationOf(form)));
    if (!outcome) return;
    if (outcome.end !== 'done') return showToast(outcome.error.message);
    taken(edits);
    replace('EscortsSetup');
  }

  return (
    <ListingScreen
      title={t('escortsApplication.list_yourself')}
      onBack={goBack}
      footer={
        <PrimaryButton
          label={t('escortsApplication.continue')}
          busy={isSending}
          disabled={!canSend}
          onPress={() => void send()}
        />
      }
    >
      <Label isFirst>{t('escortsApplication.working_name')}</Label>
      <AppTextInput
        aria-label={t('escortsApplication.working_name')}
        placeholder={t('escortsApplication.shown_on_your_listing')}
        value={form.workingName}
        onChangeText={(workingName) => edit({ workingName })}
        maxLength={40}
      />
      <Label>{t('escortsCategory.label')}</Label>
      <Segments
        label={t('escortsCategory.label')}
        options={categories}
        value={form.category}
        onChange={(category) => edit({ category })}
      />
      <Small>{t('escortsCategory.hint')}</Small>
      {(areas.length > 0 || isLoadingAreas) && (
        <>
          <Label>{t('escortsApplication.area_or_city')}</Label>
          {/* The room of two lines is kept while they load, so that nothing moves under the finger. */}
          <View style={isLoadingAreas && styles.areas}>
            {isLoadingAreas && <Waiting />}
            <Chips
              options={areas.map(({ id, label }) => ({ value: id, label }))}
              selected={form.areaId === null ? [] : [form.areaId]}
              onToggle={(areaId) => edit({ areaId: areaId === form.areaId ? null : areaId })}
            />
          </View>
          <Small>{t('escortsApplication.area_or_city_only_no')}</Small>
        </>
      )}
      <Label>{t('escortsApplication.short_bio')}</Label>
      <TextArea
        aria-label={t('escortsApplication.short_bio')}
        placeholder={t('escortsApplication.tell_members_about_you')}
        value={form.bio}
        onChangeText={(bio) => edit({ bio })}
        maxLength={500}
      />
      <Declaration isChecked={form.isEligible} onToggle={() => edit({ isEligible: !form.isEligible })} />
    </ListingScreen>
  );
}

function Declaration({ isChecked, onToggle }: { isChecked: boolean; onToggle(): void }) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="checkbox" aria-checked={isChecked} onPress={onToggle} style={styles.declaration}>
      <Ionicons
        name={isChecked ? 'checkbox' : 'square-outline'}
        size={24}
        color={isChecked ? theme.accent : theme.textSecondary}
      />
      <Text style={styles.words}>{t('escortsApplication.i_am_18_or_over')}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  areas: { minHeight: 104 },
  declaration: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  words: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));
