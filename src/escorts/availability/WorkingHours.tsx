import { Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import type { useChange } from '#/ui/loading';
import { Toggle } from '#/ui/parts/Toggle';
import { themedStyles, typography } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { saveWorkingHours } from '../client';
import { GhostButton, Label, Small } from '../kit';
import { useEdits } from '../useEdits';
import { DAYS, type DayHours, isTime, isWellFormed, OFF, typedTime, type WeekHours, windowsOf } from './hours';

/** By day of the week. */
interface Edits {
  times: Record<number, Partial<DayHours>>;
  isOn: Record<number, boolean>;
}

interface Props {
  stored: WeekHours;
  onSaved(week: WeekHours): void;
  saving: ReturnType<typeof useChange>;
  /** Another request of the page is under way. */
  disabled: boolean;
}

/** Edits the weekly working hours of the listing. */
export function WorkingHours({ stored, onSaved, saving: { isBusy: isSaving, make }, disabled }: Props) {
  const t = useT();
  const { token } = useAuth();
  const { edits, edit, choose, taken } = useEdits<Edits>('hours');
  const week: WeekHours = Object.fromEntries(
    DAYS.map(({ day }) => {
      const hours = { ...OFF, ...stored[day], ...edits.times?.[day] };
      return [day, { ...hours, on: edits.isOn?.[day] ?? hours.on }];
    }),
  );

  async function save() {
    if (!isWellFormed(week)) return showToast(t('escortsListing.time_format'));
    const windows = windowsOf(week);
    const outcome = await make(saveWorkingHours(token, windows), JSON.stringify(windows));
    if (!outcome) return;
    if (outcome.end !== 'done') return showToast(outcome.error.message);
    onSaved(week);
    taken(edits);
    showToast(t('escortsListing.hours_saved'));
  }

  return (
    <>
      <Label>{t('escortsListing.working_hours')}</Label>
      {DAYS.map(({ day, label }) => {
        return (
          <Day
            key={day}
            label={label}
            hours={week[day] ?? OFF}
            onType={(time) => edit({ times: { ...edits.times, [day]: { ...edits.times?.[day], ...time } } })}
            onSwitch={(on) => choose({ isOn: { ...edits.isOn, [day]: on } })}
          />
        );
      })}
      <Small>{t('escortsListing.hours_guide')}</Small>
      <GhostButton
        label={t('escortsListing.save_hours')}
        busy={isSaving}
        disabled={disabled}
        onPress={() => void save()}
      />
    </>
  );
}

interface DayProps {
  label: string;
  hours: DayHours;
  onType(time: Partial<DayHours>): void;
  onSwitch(on: boolean): void;
}

function Day({ label, hours, onType, onSwitch }: DayProps) {
  const t = useT();
  const styles = useStyles();
  const field = (name: 'start' | 'end', placeholder: string) => (
    <View style={styles.time}>
      <AppTextInput
        aria-label={`${label} ${name}`}
        placeholder={placeholder}
        value={hours[name]}
        onChangeText={(text) => onType({ [name]: typedTime(text) })}
        maxLength={5}
        inputMode="numeric"
        selectTextOnFocus
        style={[styles.field, !isTime(hours[name]) && styles.wrong]}
      />
    </View>
  );
  return (
    <View style={styles.day}>
      <Text style={styles.label}>{label}</Text>
      {hours.on ? (
        <>
          {field('start', '10:00')}
          <Text style={styles.quiet}>{t('escortsListing.to')}</Text>
          {field('end', '22:00')}
        </>
      ) : (
        <Text style={[styles.quiet, styles.notWorking]}>{t('escortsListing.not_working')}</Text>
      )}
      <Toggle tone="success" label={label} value={hours.on} onChange={onSwitch} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  day: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { width: 40, ...typography.bodyBold, color: theme.textPrimary },
  time: { flex: 1 },
  field: { paddingHorizontal: 2, textAlign: 'center', fontVariant: ['tabular-nums'] },
  wrong: { borderColor: theme.danger },
  quiet: { ...typography.body, color: theme.textSecondary },
  notWorking: { flex: 1 },
}));
